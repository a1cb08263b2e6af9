/*
 * Declares the parameters of the three chat screens; just the chat window needs one.
 */
import type { Conversation } from './types'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.timMessageList': object
    'eventmenu.timChartList': { item: Conversation }
    'eventmenu.timSetUp': object
  }
}
