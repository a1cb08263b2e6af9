/*
 * Maps the three chat screens to components behind dynamic imports; the chat window demands
 * parameters because it reads its conversation from them.
 */
import type { Screens } from '@/foundation/platform'

/** Where the micro-shop's customers are answered. */
export const chatScreens = {
  'eventmenu.timMessageList': { load: () => import('./conversations/ConversationList.vue') },
  'eventmenu.timChartList': {
    load: () => import('./window/ChatWindow.vue'),
    needsParams: true,
  },
  'eventmenu.timSetUp': { load: () => import('./settings/ChatSettings.vue') },
} satisfies Screens
