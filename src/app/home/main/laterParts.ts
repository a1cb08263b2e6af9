// What home shows once its shortcuts are painted.
export { unread } from '@/foundation/services/chat/unread'
export { default as HomeFigures } from '../figures/HomeFigures.vue'
export { default as HomeFloat } from '../panels/HomeFloat.vue'
export { default as HomePanels } from '../panels/HomePanels.vue'
export { default as MessageLine } from '../panels/MessageLine.vue'
