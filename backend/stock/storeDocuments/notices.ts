import { fanOfClient } from '../../clients/fans'
import { endpoint } from '../../frame/area'
import { ok } from '../../frame/replies'

/** Whether the client hears of her store-out through the official account. */
export const noticeEndpoints = [
  endpoint(
    '/push/wechat/zel/componentPushEventConfig/config/isOpenPushByEvent.ac',
    ({ db, input }) => {
      const fan = fanOfClient(db, input.number('clientId') ?? 0)
      return ok({ subscribe: fan !== undefined, openPushEvent: false })
    },
  ),
]
