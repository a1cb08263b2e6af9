/*
 * Takes notices about marketing activities, such as coupons, and records for which activity one
 * was sent. `saveEvent` refuses while the official account is not authorized, has `deliver` write
 * the messages for chosen clients, and then adds a `pushEvents` row per activity, which the list
 * endpoint reads back.
 */
import type { PushEvent } from '@/features/marketing/couponTypes'
import { lastPurchaseSql } from '../clients/read'
import { type Area, type Call, endpoint } from '../frame/area'
import { type Database, IN_LIST } from '../frame/database'
import { ok, refuse } from '../frame/replies'
import type { Shape } from '../frame/shapes'
import { isAccountAuthorized } from '../session/officialAccount'

const PATH = '/push/wechat/zel/componentPushEventRecord'

const EVENT_SHAPE: Shape<PushEvent> = {
  ...{ businessType: 'number', pushFlag: 'number', clientRange: 'number', pushName: 'text' },
  activityList: [{ activityName: 'text', activityId: 'number' }],
  ...{ clientRangeIdList: ['number'], nowSend: 'number', pushTime: 'number', delayTime: 'number' },
  filterDate: 'value',
}

const CHOSEN_CLIENTS = 3

/** WeChat delivers at once, so what was sent stands among the messages of those outside. */
function deliver(db: Database, event: PushEvent): void {
  const { activityList, clientRangeIdList, pushName, filterDate } = event
  const names = (activityList ?? []).map(({ activityName }) => activityName).join('、')
  // The ids travel as one JSON array in a single parameter. A client who never bought counts as 0,
  // so without `filterDate` everyone chosen passes, while any positive date leaves such clients
  // out.
  const clients = db.all<{ clientName: string }>(
    `SELECT clientName FROM clients WHERE id ${IN_LIST}
       AND coalesce((${lastPurchaseSql('clients.id')}), 0) >= ?`,
    JSON.stringify(clientRangeIdList ?? []),
    Number(filterDate ?? 0),
  )
  for (const { clientName } of clients) {
    const text = `【公众号通知】${pushName}：${names}`
    db.insert('smsOutbox', { phone: clientName, text, createTime: Date.now() })
  }
}

function saveEvent({ db, input }: Call) {
  const event = input.jsonWith<PushEvent>(EVENT_SHAPE, 'businessType')
  if (!isAccountAuthorized(db)) refuse('公众号尚未授权')
  // Messages are written just for chosen clients and immediate sending; the rows below are
  // recorded in either case.
  if (event.clientRange === CHOSEN_CLIENTS && event.nowSend) deliver(db, event)
  for (const { activityId } of event.activityList ?? []) {
    db.insert('pushEvents', {
      businessType: event.businessType,
      activityId,
      createTime: Date.now(),
    })
  }
  return ok(undefined, '通知已发送')
}

/** Notices through the company's official account. */
export const pushEventArea: Area = {
  schema: `CREATE TABLE pushEvents (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    businessType INTEGER NOT NULL,
    activityId INTEGER NOT NULL,
    createTime INTEGER NOT NULL
  );`,
  resets: [{ businessRecord: ['pushEvents'] }],
  endpoints: [
    endpoint(`${PATH}/saveOrUpdatePushEvent.ac`, saveEvent),
    endpoint(`${PATH}/getPushEventList.ac`, ({ db, input }) => {
      // Newest first and unpaged, so `records` is simply the number of rows returned.
      const sql =
        'SELECT * FROM pushEvents WHERE businessType = ? AND activityId = ? ORDER BY id DESC'
      const rows = db.all<object>(sql, input.number('businessType'), input.number('activityId'))
      return ok({ rows, records: rows.length })
    }),
  ],
}
