import { go, useWindow } from '@/foundation/platform'
import { isGestureLockOn } from '@/foundation/session/gesture/lockStore'
import { aForAccResource } from '@/foundation/session/functionTaps'
import { askToSignOut } from '@/foundation/session/signOut'
import { onSwipe } from './swipe'

/** The menu stays open behind the screens that it leads to, and shows what they changed. */
export function useSideMenu() {
  const { dismiss } = useWindow()

  return {
    closeOnSwipe: onSwipe('left', dismiss),
    isGestureLockOn,
    switchGestureLock: () => go('gestureLock', { type: isGestureLockOn() ? 'clear' : 'set' }),
    changeGesture: () => go('gestureLock', { type: 'reset' }),
    openScanner: () => aForAccResource(undefined, 'eventmenu.scaner'),
    askToSignOut,
  }
}
