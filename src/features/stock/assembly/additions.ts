/*
 * Gives the two assembly screens their parameter types; both of the editor's are optional.
 */
import type { AssemblyOrder } from './types'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.assemblyList': object
    'eventmenu.assemblyEdit': { ordersSn?: string; copyOrder?: AssemblyOrder }
  }
}
