import { endpoint } from '../../frame/area'
import { ok } from '../../frame/replies'

/** Whether the client hears of her store-out through the official account. */
export const noticeEndpoints = [
  endpoint('/push/wechat/zel/componentPushEventConfig/config/isOpenPushByEvent.ac', () =>
    ok({ subscribe: false, openPushEvent: false }),
  ),
]
