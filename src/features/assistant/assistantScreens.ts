import type { Screens } from '@/foundation/platform'

export const assistantScreens = {
  'eventmenu.aiAssistant': { load: () => import('./aiAssistant/AiAssistant.vue') },
  'eventmenu.aiAssistantSetting': { load: () => import('./profile/AiAssistantSetting.vue') },
} satisfies Screens
