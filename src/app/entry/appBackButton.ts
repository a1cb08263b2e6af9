import { setAliLog } from '@/foundation/core/log'
import { dateFormat } from '@/foundation/core/time/dates'
import { back, currentState, liveStates, showConfirm } from '@/foundation/platform'
import { pluginProxy } from '@/foundation/plugins'

/** The lock lies over other screens, but there is no way back past it. */
const isOnRootScreen = () => liveStates().length <= 1 || currentState() === 'gestureUnLock'

/** Acts when no screen, window or dialog has taken the press. */
export async function backButtonEvent(): Promise<void> {
  const time = dateFormat(new Date(), 'yyyy-MM-dd hh:mm:ss')
  setAliLog(`register_back_btn_${time}`, 'run_backButtonEvent')
  if (!isOnRootScreen()) {
    await back()
  } else if (await showConfirm('您确定要退出TavrelCorvio吗？', { buttons: ['取消', '退出'] })) {
    await pluginProxy.app.exitApp()
  }
}
