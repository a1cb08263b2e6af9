import { shallowRef } from 'vue'
import { userKey } from '@/foundation/core/accountStore'
import { onSessionEnd } from '@/foundation/core/appContext'
import { localStore } from '@/foundation/core/keyValueStore'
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

export function keepActivityFloat(float: object): void {
  localStore.setJson(userKey('jpushActivityFloat'), float)
  broadcast('jpushActivityFloat')
}
