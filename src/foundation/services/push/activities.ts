import { shallowRef } from 'vue'
import { onSessionEnd } from '@/foundation/core/appContext'
import { remembered } from '@/foundation/core/remembered'
import { setLog } from '@/foundation/core/log'
import { broadcast, currentState } from '@/foundation/platform'
import { targetOfActivity, type ActivityLink } from '../links/targetRules'
import { openTarget } from '../links/targets'

interface PushedActivity extends ActivityLink {
  image?: string
  /** The title of its framed page. */
  msgTypeName?: string
  logClick?: string
}

/** The popup that waits for the home screen. */
export const jpushActivityItem = shallowRef<PushedActivity>()
onSessionEnd(() => (jpushActivityItem.value = undefined))

export function doJpushActivity(item: PushedActivity): Promise<void> {
  setLog(currentState(), item.logClick || 'JpushActivity_click', 'Corvio首页活动弹窗')
  return openTarget(targetOfActivity({ ...item, title: item.msgTypeName }))
}

/** The floating button that a push has brought home, in JSON. Empty once it has been closed. */
export const pushedFloat = remembered('jpushActivityFloat', { for: 'user' })

export function keepActivityFloat(float: object): void {
  pushedFloat.value = JSON.stringify(float)
  broadcast('jpushActivityFloat')
}
