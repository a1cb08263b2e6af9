import type { Screens } from '@/foundation/platform'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.aiAssistant': {
      /** 1 to 5: marketing texts, short videos, marketing plans, client care, selling points. */
      tabId?: number
      /** Asked on that tab as soon as its history has been read. */
      inputContent?: string
      /** The JSON text of `clientId` and `clientName`, for client care. */
      client?: string
      /** The JSON text of `goodsId`, `goodsName` and `goodsSn`, for selling points. */
      goods?: string
    }
    'eventmenu.aiAssistantSetting': object
  }
}

export const assistantScreens = {
  'eventmenu.aiAssistant': { load: () => import('./aiAssistant/AiAssistant.vue') },
  'eventmenu.aiAssistantSetting': { load: () => import('./profile/AiAssistantSetting.vue') },
} satisfies Screens
