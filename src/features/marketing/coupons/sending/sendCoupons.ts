import { isRefused, isRequestFailure, type SaveTicket } from '@/foundation/core/http'
import { messageOf, toastShow, useSave } from '@/foundation/platform'
import { saveOrUpdatePushEvent, sendSmBatchWithVariable, type SmsJob } from './announcementApi'
import { sendCouponToClient } from '../api'
import type { Coupon, PushEvent, SendTarget } from '../types'

const COUPON_NOTICE = 4
const CHOSEN_CLIENTS = 3

interface CouponJob {
  coupons: readonly Coupon[]
  targets: readonly SendTarget[]
  /** Tells them by a text message. */
  sms?: Omit<SmsJob, 'clientArr'>
  /** Tells them through the official account. */
  notice?: Pick<PushEvent, 'filterDate'>
}

const couponNotice = ({ coupons, targets, notice }: CouponJob): PushEvent => ({
  businessType: COUPON_NOTICE,
  pushFlag: 1,
  clientRange: CHOSEN_CLIENTS,
  pushName: '优惠券',
  activityList: coupons.map(({ id, couponName }) => ({ activityName: couponName, activityId: id })),
  clientRangeIdList: targets.map(({ clientId }) => clientId),
  nowSend: 1,
  pushTime: Date.now(),
  delayTime: 0,
  filterDate: notice?.filterDate ?? null,
})

/** Tells of an announcement that did not go out, or may not have. */
const problemOf = (name: string, sending: Promise<unknown> | undefined) =>
  sending?.then(
    () => undefined,
    (error: unknown) => {
      if (!isRequestFailure(error)) throw error
      if (error.kind === 'unknownOutcome') return `还不能确认${name}是否发出，请先查看发送记录`
      return isRefused(error) ? `${name}没有发出：${messageOf(error)}` : `${name}没有发出`
    },
  )

/**
 * Gives the coupons, and only then tells the clients: nobody hears of a coupon that was refused.
 * Coupons that were given count as sent, whatever becomes of the messages.
 */
export async function sendCoupons(job: CouponJob, ticket: SaveTicket): Promise<void> {
  const { coupons, targets, sms, notice } = job
  const content = await sendCouponToClient(
    coupons.map(({ id }) => id),
    targets.map(({ clientId }) => clientId),
    ticket,
  )
  const [smsTicket, noticeTicket] = [useSave().ticket, useSave().ticket]
  const problems = await Promise.all([
    problemOf(
      '短信',
      sms && sendSmBatchWithVariable({ ...sms, clientArr: [...targets] }, smsTicket),
    ),
    problemOf('公众号通知', notice && saveOrUpdatePushEvent(couponNotice(job), noticeTicket)),
  ])
  const told = problems.filter(Boolean).join('；')
  toastShow(told ? `优惠券已发放，但${told}` : content)
}
