import { logBackPress } from '@/foundation/core/log'
import { currentState, fromHere, liveStates, showConfirm } from '@/foundation/platform'
import { pluginProxy } from '@/foundation/plugins'

/** The lock lies over other screens, but there is no way back past it. */
const isOnRootScreen = () => liveStates().length <= 1 || currentState() === 'gestureUnLock'

/** Acts when no screen, window or dialog has taken the press. */
export async function backButtonEvent(): Promise<void> {
  logBackPress('run_backButtonEvent')
  if (!isOnRootScreen()) {
    await fromHere().back()
  } else if (await showConfirm('您确定要退出TavrelCorvio吗？', { buttons: ['取消', '退出'] })) {
    await pluginProxy.app.exitApp()
  }
}
