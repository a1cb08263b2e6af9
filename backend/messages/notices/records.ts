/*
 * Handles saving, listing, reading and deleting notices. A notice is stored as JSON in record,
 * with the fields needed for searching and sorting repeated as columns, and reading puts the two
 * together again. Saving checks the notice, then either replaces the standing notice of its kind
 * or writes a planned row, which is sent straight away if asked. Changes and deletions go through
 * findPlanned, so a sent notice stays as it was.
 */
import type {
  Notice,
  NoticeGoods,
  NoticeRecipient,
  NoticeRow,
} from '@/features/messages/notices/types'
import { type Call, endpoint, requireRight } from '../../frame/area'
import type { Database } from '../../frame/database'
import { readPage } from '../../frame/pages'
import { ok, paging, refuse, rowsPage, sliceOf } from '../../frame/replies'
import type { Shape } from '../../frame/shapes'
import { isAccountAuthorized } from '../../session/officialAccount'
import { AUTOMATIC, KIND, PUSH_STATE } from './schema'
import { goodsOf, recipientsOf, send } from './sending'

const VIEW = 'marketingManagementView'
const EDIT = 'marketingManagementEdit'

/**
 * filterDate and goodsSnList are taken as plain values here and turned into numbers where they are
 * used in sending.
 */
const SHAPE: Shape<Notice> = {
  id: 'number',
  businessType: 'number',
  pushFlag: 'number',
  pushName: 'text',
  pushTime: 'number',
  nowSend: 'number',
  delayTime: 'number',
  filterDate: 'value',
  clientRange: 'number',
  clientRangeIdList: ['number'],
  fansRange: 'number',
  fansRangeIdList: ['text'],
  goodsSnList: ['value'],
  activityList: [{ activityId: 'number', activityName: 'text' }],
  createTimeBegin: 'number',
  createTimeEnd: 'number',
  balance: 'number',
  timeInterval: 'number',
  cronTime: 'number',
}

/**
 * A row of notices. record is the JSON of the notice without its id, and ordersSn is null unless
 * the notice was sent for a document.
 */
interface StoredNotice {
  id: number
  businessType: number
  pushTime: number
  pushState: number
  record: string
  ordersSn: string | null
}

/**
 * Lifts the fields of the first activity to the top level: an activityList of [{ activityId: 7 }]
 * also yields activityId 7. Without activities nothing is added. The id comes last, so the row's
 * own id wins.
 */
function recordOf({ id, record }: StoredNotice): Notice {
  const notice = JSON.parse(record) as Notice
  const [activity] = notice.activityList ?? []
  return { ...notice, ...activity, id }
}

const find = (db: Database, id?: number) =>
  db.get<StoredNotice>('SELECT * FROM notices WHERE id = ?', id) ?? refuse('通知不存在')

/**
 * Guards edits and deletions. Once sent, a notice is a record of what fans were told, so it is
 * refused here.
 */
function findPlanned(db: Database, id?: number): StoredNotice {
  const stored = find(db, id)
  return stored.pushState === PUSH_STATE.planned ? stored : refuse('该通知已发送')
}

/** An empty list stands for nobody, never for everybody. */
function reachesAnybody({ clientRange, clientRangeIdList, fansRange, fansRangeIdList }: Notice) {
  // Range 1 means everybody and needs no list, while other ranges need a list that is not empty.
  // One side is enough: clientRange 3 with no ids still passes if fansRange 2 names one fan.
  return (
    clientRange === 1 ||
    (!!clientRange && !!clientRangeIdList?.length) ||
    fansRange === 1 ||
    (!!fansRange && !!fansRangeIdList?.length)
  )
}

function checkOneOff(notice: Notice): void {
  const { businessType, goodsSnList, activityList } = notice
  if (!reachesAnybody(notice)) refuse('请选择通知对象')
  if (businessType === KIND.goods && !goodsSnList?.length) refuse('请选择商品')
  // Among the kinds that get this far, flash sale, coupon, live and discount need an activity.
  // Goods notices need goods instead, and a statement needs neither.
  const needsActivity = businessType !== KIND.goods && businessType !== KIND.statement
  if (needsActivity && !activityList?.length) refuse('请选择活动')
}

function saveNotice({ db, input, user }: Call) {
  // The id is split off so that it never enters the stored JSON. The row's id is the one that
  // counts.
  const { id: sentId, ...notice } = input.jsonWith<Notice>(SHAPE, 'businessType')
  const businessType = Number(notice.businessType)
  // Whoever gives out coupons tells of them too.
  const isCouponGiven = businessType === KIND.coupon && !!notice.nowSend && !sentId
  // The exception covers a new coupon notice sent at once. Planning one or changing a stored one
  // still needs the edit right.
  if (!isCouponGiven) requireRight(user, EDIT)
  if (!isAccountAuthorized(db)) refuse('公众号尚未授权')
  const record = JSON.stringify(notice)
  // A standing notice has one row per kind, so saving again replaces the earlier settings. It
  // returns before checkOneOff because no audience is chosen for it.
  if (AUTOMATIC.includes(businessType)) {
    db.run('INSERT OR REPLACE INTO noticeConfigs VALUES (?, ?)', businessType, record)
    return ok(undefined, '保存成功')
  }
  checkOneOff(notice)
  // A notice sent at once takes the server's time, whatever pushTime the request carries.
  const pushTime = notice.nowSend ? Date.now() : Number(notice.pushTime ?? Date.now())
  // The row starts as planned even when it goes out at once; send marks it as sent when it has
  // finished.
  const row = { businessType, pushTime, pushState: PUSH_STATE.planned, record }
  // findPlanned runs before the update, so an unknown or already sent id is refused with nothing
  // changed.
  if (sentId) db.update('notices', findPlanned(db, Number(sentId)).id, row)
  const id = sentId ? Number(sentId) : db.insert('notices', row)
  if (!notice.nowSend) return ok(undefined, '保存成功')
  send(db, id, notice)
  return ok(undefined, '通知已发送')
}

/**
 * Matches any activity in the list, not just the first. A record without activityList gives no
 * rows and so does not match.
 */
const OF_ACTIVITY = `EXISTS (SELECT 1 FROM json_each(record, '$.activityList')
  WHERE json_extract(value, '$.activityId') = :activityId)`

/**
 * A condition bound to null lets all rows through, so one statement serves any mix of filters.
 */
function listNotices(call: Call) {
  const { db, input } = call
  const sql = `
    SELECT * FROM notices
    WHERE (:businessType IS NULL OR businessType = :businessType)
      AND (:pushState IS NULL OR pushState = :pushState)
      AND (:activityId IS NULL OR ${OF_ACTIVITY})
    ORDER BY pushTime DESC, id DESC`
  const conditions = {
    businessType: input.number('businessType'),
    pushState: input.number('pushState'),
    activityId: input.number('activityId'),
  }
  const records = db.value<number>(`SELECT count(*) FROM (${sql})`, conditions) ?? 0
  const page = readPage<StoredNotice>(call, sql, conditions, { count: records })
  const toRow = (stored: StoredNotice): NoticeRow => {
    const notice = recordOf(stored)
    // For a planned notice this is the number of fans it would reach now, which can change until
    // it is sent. For a sent one it counts the stored recipients, including those whom nothing
    // reached.
    const recipientCount =
      stored.pushState === PUSH_STATE.planned
        ? recipientsOf(db, notice).length
        : db.value<number>('SELECT count(*) FROM noticeRecipients WHERE noticeId = ?', stored.id)
    const { id, pushTime, ordersSn } = stored
    // The row's pushTime goes after the record's, because for a notice sent at once the record may
    // hold a different time from the form.
    return { ...notice, id, pushTime, ordersSn, recipientCount: recipientCount ?? 0 }
  }
  return ok({ ...page, rows: page.rows.map(toRow), records })
}

/**
 * Several planned notices may name the same activity; the one with the highest id is returned, and
 * null when there is none.
 */
function activityNotice({ db, input }: Call) {
  const stored = db.get<StoredNotice>(
    `SELECT * FROM notices WHERE businessType = :businessType AND pushState = :planned
       AND ${OF_ACTIVITY} ORDER BY id DESC`,
    {
      businessType: input.number('businessType'),
      activityId: input.number('activityId'),
      planned: PUSH_STATE.planned,
    },
  )
  return ok(stored ? recordOf(stored) : null)
}

/**
 * Goods are read as they are now and cut into pages in memory. The total therefore counts the
 * goods found, not the numbers stored in the notice.
 */
function listGoods({ db, input }: Call) {
  const { goodsSnList = [] } = recordOf(find(db, input.number('eventRecordId')))
  const asked = paging(input.number('page'))
  const rows = goodsOf(db, goodsSnList).map(({ spuId, goodsName, defaultPic }): NoticeGoods => ({
    spuId,
    goodsName,
    defaultPic,
  }))
  return ok(rowsPage(sliceOf(rows, asked), rows.length, asked))
}

const PATH = '/push/wechat/zel/componentPushEventRecord'

/**
 * Saving names no right here because saveNotice decides for itself, depending on the kind of
 * notice.
 */
export const recordEndpoints = [
  endpoint(`${PATH}/saveOrUpdatePushEvent.ac`, saveNotice),
  endpoint(`${PATH}/getPushEventList.ac`, VIEW, listNotices),
  endpoint(`${PATH}/getOnePushEvent.ac`, VIEW, ({ db, input }) =>
    ok(recordOf(find(db, input.number('id')))),
  ),
  endpoint(`${PATH}/getActivityPushEvent.ac`, VIEW, activityNotice),
  endpoint(`${PATH}/deletePushEvent.ac`, EDIT, ({ db, input }) => {
    db.run('DELETE FROM notices WHERE id = ?', findPlanned(db, input.number('id')).id)
    return ok(undefined, '删除成功')
  }),
  endpoint(`${PATH}/getPushEventClientList.ac`, VIEW, (call) => {
    // The names were copied when the notice was sent, so later changes to a fan or client do not
    // show here.
    const sql = `SELECT id, nickname, clientName, sendTime, state FROM noticeRecipients
      WHERE noticeId = :id ORDER BY id`
    return ok(readPage<NoticeRecipient>(call, sql, { id: call.input.number('eventRecordId') }))
  }),
  endpoint(`${PATH}/getPushEventGoodsList.ac`, VIEW, listGoods),
]
