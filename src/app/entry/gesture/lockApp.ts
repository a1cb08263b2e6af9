import { AppContext, onSessionEnd } from '@/foundation/core/appContext'
import { go } from '@/foundation/platform'
import { signOut } from '@/foundation/session/signOut'

let unlocked: Promise<void> | undefined
onSessionEnd(() => (unlocked = undefined))

async function showLock(onUnlocked: () => void) {
  const isShown = await go('gestureUnLock', { onUnlocked }).catch(() => false)
  // A lock that cannot be shown must not leave the screens behind it open.
  if (!isShown && AppContext.isLocked) await signOut()
}

/** Asks for the pattern. Settles once the user is back on her screen, and never if she signs out. */
export function lockApp(): Promise<void> {
  if (unlocked && AppContext.isLocked) return unlocked
  AppContext.isLocked = true
  unlocked = new Promise((resolve) => void showLock(resolve))
  return unlocked
}
