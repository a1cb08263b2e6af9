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
  ...{ businessType: COUPON_NOTICE, pushFlag: 1, clientRange: CHOSEN_CLIENTS, pushName: '优惠券' },
  activityList: coupons.map(({ id, couponName }) => ({ activityName: couponName, activityId: id })),
  clientRangeIdList: targets.map(({ clientId }) => clientId),
  ...{ nowSend: 1, pushTime: Date.now(), delayTime: 0, filterDate: notice?.filterDate ?? null },
})

/** Gives the name of an announcement that did not go out, and why it was refused. */
const unsent = (name: string, sending: Promise<unknown> | undefined) =>
  sending?.then(
    () => undefined,
    (error: unknown) => {
      if (!isRequestFailure(error)) throw error
      return isRefused(error) ? `${name}（${messageOf(error)}）` : name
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
  const missing = await Promise.all([
    unsent('短信', sms && sendSmBatchWithVariable({ ...sms, clientArr: [...targets] }, smsTicket)),
    unsent('公众号通知', notice && saveOrUpdatePushEvent(couponNotice(job), noticeTicket)),
  ])
  const names = missing.filter(Boolean).join('和')
  toastShow(names ? `优惠券已发放，但${names}没有发出` : content)
}
