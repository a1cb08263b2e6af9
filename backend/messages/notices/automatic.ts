/*
 * Turns waiting events about clients into notices, and answers what each kind of automatic notice
 * is set to. `sendAutomatic` takes the events from `noticeEvents` in order of id and weighs each
 * against its config; the endpoints read the same configs through `configOf`.
 */
import type { Notice } from '@/features/messages/notices/types'
import { fanOfClient } from '../../clients/fans'
import { endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok } from '../../frame/replies'
import { KIND, PUSH_STATE } from './schema'
import { send } from './sending'

const MINUTE = 60_000
const CHOSEN_CLIENTS = 3

/** Every shop has each of them from the start, switched off. */
export function configOf(db: Database, businessType: number): Notice {
  const record = db.value<string>(
    'SELECT record FROM noticeConfigs WHERE businessType = ?',
    businessType,
  )
  if (record) return JSON.parse(record) as Notice
  // Stands in for a kind that was never saved, so callers needn't deal with a missing config.
  return { businessType, pushFlag: 0, pushName: '', pushTime: 0, nowSend: 0, delayTime: 0 }
}

interface Event {
  id: number
  businessType: number
  clientId: number
  ordersSn: string
  createTime: number
}

/** Tells the clients of their sales, parcels and payments, where the company wants it. */
export function sendAutomatic(db: Database): void {
  for (const event of db.all<Event>('SELECT * FROM noticeEvents ORDER BY id')) {
    const { businessType, clientId, ordersSn } = event
    const config = configOf(db, businessType)
    const pushTime = event.createTime + config.delayTime * MINUTE
    // An event that isn't due yet stays for a later run: with a delay of 5 minutes, one from 10:00
    // waits at 10:03 and goes out at 10:05.
    if (config.pushFlag && pushTime > Date.now()) continue
    // The event goes before the switch and the fan are checked, so it is dropped if either fails,
    // and switching a kind on later brings no old events back.
    db.run('DELETE FROM noticeEvents WHERE id = ?', event.id)
    if (!config.pushFlag || !fanOfClient(db, clientId)) continue
    const notice: Notice = {
      ...config,
      pushName: '',
      pushTime,
      clientRange: CHOSEN_CLIENTS,
      clientRangeIdList: [clientId],
    }
    const id = db.insert('notices', {
      businessType,
      pushTime,
      pushState: PUSH_STATE.planned,
      ordersSn,
      record: JSON.stringify(notice),
    })
    send(db, id, notice, ordersSn)
  }
}

const PATH = '/push/wechat/zel/componentPushEventConfig/config'

/**
 * Maps each config path, still without its `.ac`, to the kind it answers for.
 */
const CONFIG_PATHS: Record<string, number> = {
  '/push/wechat/zel/componentPushEventRecord/config/getCouponExpireEvent': KIND.couponExpiry,
  [`${PATH}/getSalePushEvent`]: KIND.saleOrder,
  [`${PATH}/getClientPoinPushEvent`]: KIND.integral,
  [`${PATH}/getStoreWoutPushEvent`]: KIND.storeOut,
  [`${PATH}/getBanlancePushEvent`]: KIND.balance,
  [`${PATH}/getClientDebtPushEvent`]: KIND.debt,
  [`${PATH}/getDistributionPushEvent`]: KIND.distribution,
}

export const automaticEndpoints = [
  ...Object.entries(CONFIG_PATHS).map(([path, businessType]) =>
    endpoint(`${path}.ac`, 'marketingManagementView', ({ db }) => {
      const config = configOf(db, businessType)
      const isForResellers = businessType === KIND.distribution
      // Spreading `false` adds nothing, so the extra field appears for the distribution kind
      // alone.
      return ok({ ...config, ...(isForResellers && { openPushEvent: config.pushFlag === 1 }) })
    }),
  ),
  endpoint(`${PATH}/isOpenPushByEvent.ac`, ({ db, input }) => {
    // A missing client or kind is looked up as 0. The reply says open only if the client is a fan
    // and the kind is switched on.
    const subscribe = fanOfClient(db, input.number('clientId') ?? 0) !== undefined
    const { pushFlag } = configOf(db, input.number('businessType') ?? 0)
    return ok({ subscribe, openPushEvent: subscribe && pushFlag === 1 })
  }),
]
