import { go, showConfirm, useWindow } from '@/foundation/platform'
import { isGestureLockOn } from '@/foundation/session/gesture/lockStore'
import { aForAccResource } from '@/foundation/session/functionTaps'
import { signOut } from '@/foundation/session/signOut'
import { onSwipe } from './swipe'

/** The menu stays open behind the screens that it leads to, and shows what they changed. */
export function useSideMenu() {
  const { dismiss } = useWindow()

  async function askToSignOut() {
    const buttons = ['取消', '退出登录'] as const
    if (await showConfirm('确定要退出当前帐号吗？', { buttons })) await signOut()
  }

  return {
    closeOnSwipe: onSwipe('left', dismiss),
    isGestureLockOn,
    switchGestureLock: () => go('gestureLock', { type: isGestureLockOn() ? 'clear' : 'set' }),
    changeGesture: () => go('gestureLock', { type: 'reset' }),
    openScanner: () => aForAccResource(undefined, 'eventmenu.scaner'),
    askToSignOut,
  }
}
