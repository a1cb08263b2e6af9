import type { Loader } from './afterLogin'

declare module '@/foundation/platform/rooms' {
  interface Room {
    /** What the room loads with the configuration; see `onAfterLogin`. */
    afterLogin?: Loader[]
  }
}
