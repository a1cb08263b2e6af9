import { DATE_MINUTE, dateFormat, getDayBegin, toDayjs } from '@/foundation/core/time/dates'
import type { Notice, NoticeActivity } from '../notices/types'
import { kindOf, type NoticeType } from './noticeKinds'

/** By the number that a record holds for them. */
const CLIENT_RANGES = { allClient: 1, clienType: 2, batchClient: 3 } as const
const FANS_RANGES = { allFans: 1, batchFans: 2 } as const

export type ClientAudience = keyof typeof CLIENT_RANGES
export type FansAudience = keyof typeof FANS_RANGES

const nameOf = <Name extends string>(ranges: Record<Name, number>, range?: number) =>
  (Object.keys(ranges) as Name[]).find((name) => ranges[name] === range)

/** A coupon says whether all clients may have it. */
export type ChosenActivity = NoticeActivity & { allMemberItem?: number }

/** What is set in the editor. */
export interface NoticeConfig {
  isOpenNotice: boolean
  pushName: string
  pushTime: number
  nowSend: boolean
  /** The empty text stands for nobody. */
  selectClientType: ClientAudience | ''
  selectClientTypeIds: number[]
  selectClientIds: number[]
  selectFansType: FansAudience | ''
  selectFansIds: string[]
  selectGoodsSns: string[]
  /** The flash sales, discounts, coupons or live rooms. */
  activities: ChosenActivity[]
  isDelayedNotice: boolean
  delayTime: number
  balance: number
  timeInterval: number
  /** The hour as "07:00". */
  sendTime: string
  receiptStartTime?: number
  receiptEndTime?: number
}

export const hourText = (hour: number) => `${String(hour).padStart(2, '0')}:00`

export const newNotice = (type: NoticeType, now: number): NoticeConfig => ({
  isOpenNotice: !!kindOf(type).isContainNowSendType,
  pushName: defaultName(type, []),
  pushTime: toDayjs(now).startOf('hour').add(1, 'hour').valueOf(),
  nowSend: true,
  selectClientType: '',
  selectFansType: '',
  selectClientTypeIds: [],
  selectClientIds: [],
  selectFansIds: [],
  selectGoodsSns: [],
  activities: [],
  isDelayedNotice: false,
  delayTime: 0,
  balance: 0,
  timeInterval: 1,
  sendTime: hourText(9),
})

/** A notice of one activity is called after it. */
export function defaultName(type: NoticeType, activities: readonly NoticeActivity[]): string {
  const [first] = activities
  if (first && activities.length === 1) return first.activityName
  const names: Partial<Record<NoticeType, string>> = {
    flashSale: '商品秒杀',
    discount: '限时折扣',
    coupon: '优惠券',
  }
  return names[type] ?? kindOf(type).title
}

function takeAudience(form: NoticeConfig, notice: Partial<Notice>): void {
  const { clientRange, fansRange } = notice
  form.selectClientType = nameOf(CLIENT_RANGES, clientRange) ?? form.selectClientType
  form.selectFansType = nameOf(FANS_RANGES, fansRange) ?? form.selectFansType
  const clientIds = notice.clientRangeIdList?.map(Number) ?? []
  if (clientIds.length > 0) {
    if (clientRange === CLIENT_RANGES.clienType) form.selectClientTypeIds = clientIds
    if (clientRange === CLIENT_RANGES.batchClient) form.selectClientIds = clientIds
  }
  if (notice.fansRangeIdList?.length) form.selectFansIds = [...notice.fansRangeIdList]
}

/** A notice of one activity may name it without a list. */
function activitiesOf({ activityList, activityId, activityName }: Partial<Notice>) {
  const named = activityId ? [{ activityId, activityName }] : []
  return (activityList?.length ? activityList : named).map((activity) => ({
    activityId: activity.activityId,
    activityName: activity.activityName ?? '',
  }))
}

/** What a stored notice sets in the form. Whatever it lacks stays as it was. */
export function setPushEventInfo(form: NoticeConfig, notice: Partial<Notice>): void {
  form.isOpenNotice = notice.pushFlag === 1
  form.pushTime = notice.pushTime ?? form.pushTime
  form.nowSend = notice.nowSend === 1
  form.pushName = notice.pushName || form.pushName

  takeAudience(form, notice)
  if (notice.goodsSnList?.length) form.selectGoodsSns = notice.goodsSnList.map(String)
  const activities = activitiesOf(notice)
  if (activities.length > 0) form.activities = activities

  if (notice.delayTime) Object.assign(form, { isDelayedNotice: true, delayTime: notice.delayTime })
  form.balance = notice.balance || form.balance
  form.timeInterval = notice.timeInterval || form.timeInterval
  if (notice.cronTime) form.sendTime = hourText(notice.cronTime)
  form.receiptStartTime = notice.createTimeBegin ?? form.receiptStartTime
  form.receiptEndTime = notice.createTimeEnd ?? form.receiptEndTime
}

/** It names nobody, too: what is left out could pass for unchanged. */
function audienceOf({ selectClientType, selectFansType, ...form }: NoticeConfig): Partial<Notice> {
  const clients = {
    '': [],
    allClient: [],
    clienType: form.selectClientTypeIds,
    batchClient: form.selectClientIds,
  }
  return {
    clientRange: selectClientType ? CLIENT_RANGES[selectClientType] : 0,
    clientRangeIdList: [...clients[selectClientType]],
    fansRange: selectFansType ? FANS_RANGES[selectFansType] : 0,
    fansRangeIdList: selectFansType === 'batchFans' ? [...form.selectFansIds] : [],
  }
}

/** What the form does not show of a stored notice, and a save leaves as it is. */
function hiddenOf(type: NoticeType, form: NoticeConfig, stored: Partial<Notice>): Partial<Notice> {
  if (!kindOf(type).isContainNowSendType) {
    // An automatic notice keeps its audience, which can only be set elsewhere. Only clients who were
    // stopped since leave it.
    const namesClients =
      stored.clientRange === CLIENT_RANGES.batchClient && stored.clientRangeIdList
    return { ...stored, ...(namesClients && { clientRangeIdList: [...form.selectClientIds] }) }
  }
  const { activityList, activityId, activityName, ...hidden } = stored
  return hidden
}

/** The record to save, which loads back into the same form. */
export function saveParams(
  type: NoticeType,
  form: NoticeConfig,
  stored: Partial<Notice> = {},
): Notice {
  const { fields = [], isShowSelectGoodsModal, isContainNowSendType } = kindOf(type)
  const isStatement = type === 'account_statement'
  return {
    ...hiddenOf(type, form, stored),
    businessType: stored.businessType ?? kindOf(type).businessType,
    pushFlag: form.isOpenNotice ? 1 : 0,
    pushName: form.pushName.trim(),
    pushTime: form.pushTime,
    nowSend: isContainNowSendType ? (form.nowSend ? 1 : 0) : (stored.nowSend ?? 0),
    delayTime: form.isDelayedNotice ? form.delayTime : 0,
    ...(isContainNowSendType && audienceOf(form)),
    ...(isShowSelectGoodsModal && { goodsSnList: [...form.selectGoodsSns] }),
    ...(isContainNowSendType &&
      form.activities.length > 0 && {
        activityList: form.activities.map(({ activityId, activityName }) => ({
          activityId,
          activityName,
        })),
      }),
    ...(isStatement && {
      createTimeBegin: form.receiptStartTime,
      createTimeEnd: form.receiptEndTime,
    }),
    ...(fields.includes('debt') && { balance: form.balance }),
    ...(fields.includes('interval') && { timeInterval: form.timeInterval }),
    ...(fields.includes('hour') && { cronTime: Number.parseInt(form.sendTime, 10) }),
  }
}

interface Moment {
  now: number
  /** When the activity ends that a notice tells of. */
  endTime?: number
}

/** A choice of none reaches nobody. It never stands for all. */
const reaches = (range: number | undefined, ids: readonly unknown[] | undefined) =>
  !!range && (range === 1 || !!ids?.length)

/** What keeps a notice from being sent, if anything does. */
export function noticeProblem(
  type: NoticeType,
  notice: Notice,
  { now, endTime }: Moment,
): string | undefined {
  const { isContainNowSendType, isShowSelectGoodsModal, isShowClient, label } = kindOf(type)
  if (!isContainNowSendType) return undefined
  if (isShowSelectGoodsModal && !notice.goodsSnList?.length) return '请选择商品'
  const needsActivity = isShowClient && !isShowSelectGoodsModal
  if (needsActivity && !notice.activityList?.length) return `请选择${label}`
  if (!notice.pushName) return '请输入通知名称'
  const { clientRange, clientRangeIdList, fansRange, fansRangeIdList } = notice
  const isChosen = reaches(clientRange, clientRangeIdList) || reaches(fansRange, fansRangeIdList)
  if (!isChosen) return '请选择客户或粉丝'
  if (clientRange && !reaches(clientRange, clientRangeIdList)) return '请选择客户'
  if (fansRange && !reaches(fansRange, fansRangeIdList)) return '请选择粉丝'
  if (notice.nowSend) return undefined
  // The minute on show has not passed before it ends.
  return pushTimeProblem(notice.pushTime, { now: new Date(now).setSeconds(0, 0), endTime })
}

/** Why a notice cannot go out then. */
export function pushTimeProblem(time: number, { now, endTime }: Moment): string | undefined {
  const day = getDayBegin(time)
  if (day < getDayBegin(now)) return '通知时间不能是历史日期！'
  if (endTime && getDayBegin(endTime) < day) return '通知时间不能超过活动结束日期！'
  if (time < now) return '通知时间不能是历史时间！'
  return endTime && endTime < time ? '通知时间不能超过活动结束时间！' : undefined
}

/** Everything that is wrong with a delay, in minutes. */
export function delayProblems(delay: number, longest: number): string[] {
  return [
    (delay < 0 || !Number.isInteger(delay)) && '延迟时间有误，请输入正确的延迟时间，仅支持输入整数',
    delay > longest && '延迟时间有误，请输入正确的延迟时间',
  ].filter((problem) => problem !== false)
}

function clientsText(type: NoticeType, { clientRange, clientRangeIdList }: Notice): string {
  const isCoupon = type === 'coupon'
  const count = clientRangeIdList?.length ?? 0
  if (clientRange === 1) return isCoupon ? '全部客户分类' : '全部客户'
  if (clientRange === 2) return isCoupon ? '指定客户分类' : `${count}个分类`
  return clientRange === 3 ? `${count}个客户` : ''
}

function fansText({ fansRange, fansRangeIdList }: Notice): string {
  if (fansRange === 1) return '全部粉丝'
  return fansRange === 2 ? `${fansRangeIdList?.length ?? 0}个粉丝` : ''
}

/** The question before a notice is saved. */
export function setSaveText(type: NoticeType, notice: Notice): string {
  if (!kindOf(type).isContainNowSendType) return '确认保存通知？'
  const start = notice.nowSend ? '即将向' : `将于 ${dateFormat(notice.pushTime, DATE_MINUTE)}向`
  const audience = [fansText(notice), clientsText(type, notice)].filter(Boolean).join('、')
  return `${start}${audience}发送通知，确认是否发送？`
}

/** The question before a planned notice is deleted. */
export function deleteText(form: NoticeConfig): string {
  const countOf = (ids: readonly unknown[]) => (ids.length > 0 ? `${ids.length}个` : '全部')
  const time = dateFormat(form.pushTime, DATE_MINUTE)
  const fans = countOf(form.selectFansIds)
  const clients = countOf(form.selectClientIds)
  return `将于${time}向${fans}粉丝、${clients}客户发送通知，删除通知将无法发送通知，是否确认删除通知`
}
