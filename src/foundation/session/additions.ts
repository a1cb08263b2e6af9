import type { Loader } from './afterLogin'
import type { AppFunction } from './menu'

declare module '@/foundation/platform/rooms' {
  interface Room {
    /** What the room loads with the configuration; see `onAfterLogin`. */
    afterLogin?: Loader[]
    functions?: AppFunction[]
  }
}
