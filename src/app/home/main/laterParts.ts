// What home shows once its shortcuts are painted.
export { unread } from '@/foundation/services/chat/unread'
export { default as HomeFigures } from '../figures/HomeFigures.vue'
export { default as HomePanels } from '../panels/HomePanels.vue'
export { default as MessageLine } from '../panels/MessageLine.vue'
export { default as SlotBanner } from '@/foundation/services/slots/SlotBanner.vue'
