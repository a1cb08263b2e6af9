import type { Screens } from '@/foundation/platform'

/** One tab of the assistant writes to clients. */
export const CLIENT_CARE_RIGHT = 'clientView'

export const assistantScreens = {
  'eventmenu.aiAssistant': { load: () => import('./aiAssistant/AiAssistant.vue') },
  'eventmenu.aiAssistantSetting': { load: () => import('./profile/AiAssistantSetting.vue') },
} satisfies Screens
