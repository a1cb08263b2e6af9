/*
 * Works out who a notice is for, words it and delivers it. send is the common path: it writes one
 * message per fan, keeps a recipient row for each and then marks the notice as sent. sendPlanned
 * feeds it the notices whose time has come. Audience and goods are looked up at the moment of
 * sending, so a planned notice follows changes made after it was saved.
 */
import type { Notice, StoppedGoods } from '@/features/messages/notices/types'
import { dateFormat } from '@/foundation/core/time/dates'
import { lastPurchaseSql } from '../../clients/records/read'
import { tellFan } from '../../clients/fans'
import { type Database, IN_LIST } from '../../frame/database'
import { isAccountAuthorized } from '../../session/officialAccount'
import { KIND, PUSH_STATE } from './schema'

/**
 * Starts from fans and joins at most one client to each, so a fan who fits several conditions
 * still gives one row. A fan without a client has no clients.status and can match just the fan
 * conditions. The purchase date narrows the client side alone: a client with no last purchase
 * counts as 0 and fails any later date.
 */
const AUDIENCE = `
  SELECT fans.id AS fanId, nickname, coalesce(clientName, '') AS clientName
  FROM fans LEFT JOIN clients ON clients.id = clientId
  WHERE :fansRange = 1
    OR (:fansRange = 2 AND openid IN (SELECT value FROM json_each(:openids)))
    OR (clients.status = 1
      AND (:clientRange = 1
        OR (:clientRange = 2 AND clientItem IN (SELECT value FROM json_each(:ids)))
        OR (:clientRange = 3 AND clientId IN (SELECT value FROM json_each(:ids))))
      AND (:since = 0 OR coalesce((${lastPurchaseSql('clients.id')}), 0) >= :since))`

/**
 * clientName is empty, not null, for a fan without a client, as noticeRecipients demands a value.
 */
interface Recipient {
  fanId: number
  nickname: string
  clientName: string
}

/** Fans only, each once: a client hears of the shop in WeChat when one of them is linked to her. */
export function recipientsOf(db: Database, notice: Notice): Recipient[] {
  // A missing range becomes 0, which matches no branch of the query, so an incomplete notice
  // reaches nobody.
  const { clientRange, clientRangeIdList, fansRange, fansRangeIdList, filterDate } = notice
  return db.all<Recipient>(AUDIENCE, {
    fansRange: fansRange ?? 0,
    openids: JSON.stringify(fansRangeIdList ?? []),
    clientRange: clientRange ?? 0,
    ids: JSON.stringify((clientRangeIdList ?? []).map(Number)),
    since: Number(filterDate ?? 0),
  })
}

const TITLES: Record<number, string> = {
  [KIND.goods]: '商品通知',
  [KIND.flashSale]: '秒杀通知',
  [KIND.coupon]: '优惠券通知',
  [KIND.live]: '直播通知',
  [KIND.discount]: '限时折扣',
  [KIND.statement]: '对账单',
  [KIND.saleOrder]: '开单通知',
  [KIND.storeOut]: '发货通知',
  [KIND.balance]: '余额通知',
}

export type AdvertisedGoods = Omit<StoppedGoods, 'goodsIsOnSale'> & {
  defaultPic: string
  isInUse: number
  isInShop: number
}

/**
 * Gives one row per spuId, in spuId order and not in the order asked. max makes goods count as in
 * use, or in the shop, when at least one of their rows is. Unknown ids are simply absent.
 */
export const goodsOf = (db: Database, spuIds: readonly unknown[]) =>
  db.all<AdvertisedGoods>(
    `SELECT spuId, max(originalName) AS goodsName, max(imgUrl) AS defaultPic,
       max(isOnSale) AS isInUse, max(wechatShopOnsaleStatus) AS isInShop
     FROM goods WHERE spuId ${IN_LIST} GROUP BY spuId ORDER BY spuId`,
    JSON.stringify(spuIds.map(Number)),
  )

/**
 * A goods notice named 新品 with goods A and B reads 【商品通知】新品：A、B. Kinds without a title of their
 * own use 通知.
 */
function textOf(db: Database, notice: Notice, ordersSn?: string): string {
  const { businessType, pushName, activityList, goodsSnList, createTimeBegin } = notice
  const day = (time?: number) => dateFormat(time, 'yyyy-MM-dd')
  const details = [
    ordersSn,
    ...(activityList ?? []).map(({ activityName }) => activityName),
    ...(goodsSnList?.length ? goodsOf(db, goodsSnList).map(({ goodsName }) => goodsName) : []),
    createTimeBegin && `${day(createTimeBegin)} 至 ${day(notice.createTimeEnd)}`,
  ]
  // The set drops the details when they equal the name, so a notice called 新品 for one activity
  // called 新品 says it once.
  const words = [...new Set([pushName, details.filter(Boolean).join('、')])].filter(Boolean)
  return `【${TITLES[businessType] ?? '通知'}】${words.join('：')}`
}

/** Delivers to whoever the notice is for now. WeChat takes nothing for an account that left. */
export function send(db: Database, id: number, notice: Notice, ordersSn?: string): void {
  // Read once, so all recipients of this sending get the same state.
  const state = isAccountAuthorized(db) ? 1 : 0
  const text = textOf(db, notice, ordersSn)
  for (const { fanId, nickname, clientName } of recipientsOf(db, notice)) {
    // With no authorized account nobody is told, but recipients are still stored with state 0 and
    // the notice still ends as sent, so it is not tried again.
    if (state) tellFan(db, fanId, text)
    db.insert('noticeRecipients', {
      noticeId: id,
      nickname,
      clientName,
      sendTime: Date.now(),
      state,
    })
  }
  db.update('notices', id, { pushState: PUSH_STATE.sent })
}

/** Sends what was planned for a time that has come, and tells how many there were. */
export function sendPlanned(db: Database, until = Date.now()): number {
  // The due rows are collected before the first is sent, earliest first, and id settles equal
  // times. A pushTime equal to the limit is included.
  const due = db.all<{ id: number; record: string }>(
    'SELECT id, record FROM notices WHERE pushState = ? AND pushTime <= ? ORDER BY pushTime, id',
    PUSH_STATE.planned,
    until,
  )
  for (const { id, record } of due) send(db, id, JSON.parse(record) as Notice)
  return due.length
}
