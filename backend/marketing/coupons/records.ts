/*
 * Lists, reads, saves and ends coupons. A coupon's status is not stored but follows from isEnded
 * and its validity at the moment of asking, by the conditions in IN_STATUS. Saving checks the
 * draft, inserts the coupon and then links the client categories and goods it is limited to.
 * Giving and claiming build their lists on couponsInStatus and toCoupon as well.
 */
import {
  type CouponDraft,
  CouponStatus,
  CouponType,
  type Coupon,
} from '@/features/marketing/coupons/types'
import { type Call, endpoint } from '../../frame/area'
import { type Database, IN_LIST } from '../../frame/database'
import { ok, paging, refuse, rowsPage, sliceOf } from '../../frame/replies'
import type { Shape } from '../../frame/shapes'
import { type CouponRow, readCoupon, readCoupons } from '../../lines/coupons'

const VIEW = 'marketingManagementView'
const EDIT = 'marketingManagementEdit'

/**
 * BETWEEN includes both ends, so a coupon falls under exactly one condition. Valid from 100 to
 * 200, it has not started at 99, runs at 100 and at 200, and is expired at 201. isEnded outweighs
 * the dates.
 */
const IN_STATUS: Record<number, string> = {
  [CouponStatus.running]: 'NOT isEnded AND :now BETWEEN validBegin AND validEnd',
  [CouponStatus.notStarted]: 'NOT isEnded AND validBegin > :now',
  [CouponStatus.expired]: 'NOT isEnded AND validEnd < :now',
  [CouponStatus.ended]: 'isEnded',
}

/**
 * A missing status means running. The number sent just picks one of the fixed conditions, and one
 * without a condition is refused.
 */
export const couponsInStatus = (db: Database, status = CouponStatus.running as number) =>
  readCoupons(db, IN_STATUS[status] ?? refuse('优惠券状态有误'), { now: Date.now() })

/**
 * Leaves out isEnded and adds the title: 100 and 15 give 满100减15, 0 and 15 give 立减15.
 */
export function toCoupon({ isEnded, ...coupon }: CouponRow): Coupon {
  const { minConsume, benifitAmount } = coupon
  const shareTitle = minConsume > 0 ? `满${minConsume}减${benifitAmount}` : `立减${benifitAmount}`
  return { ...coupon, shareTitle }
}

const DRAFT_SHAPE: Shape<CouponDraft> = {
  couponName: 'text',
  type: 'number',
  minConsume: 'number',
  benifitAmount: 'number',
  validBegin: 'number',
  validEnd: 'number',
  grantCount: 'number',
  allMemberItem: 'number',
  defaultJoinState: 'number',
  isUseWechatShop: 'number',
  isUseOfflineStore: 'number',
  promotionMessage: 'text',
  clientItems: ['number'],
  goodsIds: ['number'],
}

/** One coupon at a time greets those who have bought nothing yet. */
const greetsNewClients = (db: Database) =>
  readCoupons(db, `type = ${CouponType.newClients} AND NOT isEnded AND validEnd >= :now`, {
    now: Date.now(),
  }).length > 0

/**
 * Refuses at the first problem found. Several comparisons are negated as a whole so that NaN fails
 * too: NaN <= 0 is false and would pass, but !(NaN > 0) refuses.
 */
function checkDraft(db: Database, draft: CouponDraft): void {
  const { couponName, type, minConsume, benifitAmount, validBegin, validEnd, grantCount } = draft
  if (!couponName.trim()) refuse('请输入优惠券名称')
  if (!(benifitAmount > 0)) refuse('优惠金额必须大于0')
  // The discount may equal the minimum but not exceed it: 100 off 100 passes, 101 does not. With a
  // minimum of 0 there is no upper limit.
  if (!(minConsume >= 0) || (minConsume > 0 && benifitAmount > minConsume)) {
    refuse('优惠金额不能大于最低消费')
  }
  if (!(validEnd > validBegin) || validEnd < Date.now()) refuse('有效期有误')
  if (!Number.isInteger(Number(grantCount)) || grantCount < 1) refuse('发放数量有误')
  // A new-client coupon that has not started yet blocks another one too, since greetsNewClients
  // looks at the end of validity and not at the beginning.
  if (type === CouponType.newClients && greetsNewClients(db)) refuse('已有进行中的新用户专享优惠券')
}

function saveCoupon({ db, input }: Call) {
  // The fields named here are required. The others may be missing and get their defaults at the
  // insert.
  const { clientItems, goodsIds, ...sent } = input.jsonWith<CouponDraft>(
    DRAFT_SHAPE,
    ...([
      'couponName',
      'minConsume',
      'benifitAmount',
      'validBegin',
      'validEnd',
      'grantCount',
    ] as const),
  )
  checkDraft(db, { ...sent, clientItems, goodsIds })
  // Everything but 1 is stored as 0, a missing value included, as Number makes it NaN.
  const flag = (value: number) => (Number(value) === 1 ? 1 : 0)
  // Comes before the limits because their rows need couponId. The refusals further down therefore
  // count on this insert being undone.
  const couponId = db.insert('coupons', {
    couponName: sent.couponName.trim(),
    type: sent.type ?? 1,
    grantCount: sent.grantCount,
    minConsume: sent.minConsume,
    benifitAmount: sent.benifitAmount,
    validBegin: sent.validBegin,
    validEnd: sent.validEnd,
    allMemberItem: flag(sent.allMemberItem),
    defaultJoinState: flag(sent.defaultJoinState),
    isUseWechatShop: flag(sent.isUseWechatShop),
    isUseOfflineStore: flag(sent.isUseOfflineStore),
    promotionMessage: sent.promotionMessage ?? '',
  })
  // Selecting from clientItems drops ids that don't exist. If no row is left, nobody could receive
  // the coupon, so it is refused.
  if (!flag(sent.allMemberItem)) {
    const isLimited = db.run(
      `INSERT INTO couponClientItems SELECT ?, id FROM clientItems WHERE id ${IN_LIST}`,
      couponId,
      JSON.stringify(clientItems ?? []),
    )
    if (!isLimited) refuse('请选择可领取的客户分类')
  }
  const goodsCount = db.run(
    `INSERT INTO couponGoods SELECT ?, id FROM skus WHERE id ${IN_LIST}`,
    couponId,
    JSON.stringify(goodsIds ?? []),
  )
  // Sending no goods is allowed. Of those sent, missing ones are left out, and the save is refused
  // if none exists any more.
  if (goodsIds?.length && !goodsCount) refuse('所选商品已不存在，请重新选择')
  return ok({ id: couponId }, '保存成功')
}

export const recordEndpoints = [
  endpoint('/admin/coupon/couponListJSON.ac', VIEW, ({ db, input }) => {
    const coupons = couponsInStatus(db, input.number('status'))
    const asked = paging(input.number('page'))
    return rowsPage(sliceOf(coupons, asked).map(toCoupon), coupons.length, asked)
  }),
  endpoint('/admin/coupon/couponGet.ac', VIEW, ({ db, input }) =>
    ok(toCoupon(readCoupon(db, input.requiredNumber('couponId')))),
  ),
  endpoint('/admin/coupon/saveCoupon.ac', EDIT, saveCoupon),
  endpoint('/admin/coupon/cancelCoupon.ac', EDIT, ({ db, input }) => {
    const { id, isEnded } = readCoupon(db, input.requiredNumber('couponId'))
    if (isEnded) refuse('该优惠券已经结束')
    // Ending sets a flag, so the record remains and appears under the ended coupons.
    db.update('coupons', id, { isEnded: 1 })
    return ok(undefined, '优惠券已结束')
  }),
  endpoint('/admin/coupon/isCreateNewUserCoupon.ac', ({ db }) =>
    ok({ isCreateNewUserCoupon: !greetsNewClients(db) }),
  ),
]
