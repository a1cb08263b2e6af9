/*
 * Declares the parameters of the three chat screens and maps each name to a component behind a
 * dynamic import. `satisfies` checks the map against `Screens` yet keeps its exact keys.
 */
import type { Screens } from '@/foundation/platform'
import type { Conversation } from './chatTypes'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.timMessageList': object
    'eventmenu.timChartList': { item: Conversation }
    'eventmenu.timSetUp': object
  }
}

/** Where the micro-shop's customers are answered. */
export const chatScreens = {
  'eventmenu.timMessageList': { load: () => import('./chat/conversations/ConversationList.vue') },
  'eventmenu.timChartList': {
    // The window has no customer to show without the `item` declared above.
    load: () => import('./chat/window/ChatWindow.vue'),
    needsParams: true,
  },
  'eventmenu.timSetUp': { load: () => import('./chat/settings/ChatSettings.vue') },
} satisfies Screens
