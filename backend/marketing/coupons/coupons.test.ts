/*
 * Checks the coupon endpoints on a seeded shop: giving within the issued number, what a client is
 * offered, a coupon's way from draft to ended, and goods that are gone. Every test opens a
 * testShop of its own, sends requests as owner or salesperson, and looks into the database where
 * the reply alone would not prove the effect.
 */
import { expect, it } from 'vitest'
import type { Coupon, CouponDraft, ListedCoupon } from '@/features/marketing/coupons/types'
import type { RowsPage } from '@/foundation/core/http'
import { CLIENT_ITEMS, CLIENTS, DAY } from '../../books/seed/fixed'
import { COUPONS } from '../../sales/seed/coupons'
import { testShop } from '../../testShop'

/**
 * Active clients other than the seeded member; fewer than count if the shop has fewer.
 */
const clientIds = (db: ReturnType<typeof testShop>['db'], count: number) =>
  db
    .all<{ id: number }>(
      'SELECT id FROM clients WHERE status = 1 AND id != ? LIMIT ?',
      CLIENTS.member.id,
      count,
    )
    .map(({ id }) => id)

it('gives no more coupons than are issued, and each client only one', async () => {
  const { db, asOwner } = testShop()
  const { id } = COUPONS.thanks
  // Five are issued, so the six clients below are one too many.
  db.update('coupons', id, { grantCount: 5 })
  const give = (clientIdList: number[]) =>
    asOwner('/admin/coupon/sendCouponToClient.ac', { couponIdList: [id], clientIdList })
  const clients = clientIds(db, 6)
  const holders = () => db.value('SELECT count(*) FROM clientCoupons WHERE couponId = ?', id)

  expect((await give(clients)).content).toContain('仅剩5张')
  // The refusal leaves nobody with a coupon, not even the first five.
  expect(holders()).toBe(0)
  expect((await give(clients.slice(0, 3))).statusCode).toBe(1)
  // A list made up of holders alone has nobody left to give to and is refused, not passed over.
  expect((await give(clients.slice(0, 1))).content).toContain('已领取')
  // A second phone sends to the same clients and two more.
  expect((await give(clients.slice(0, 5))).statusCode).toBe(1)
  // Three of the five held one already, so the two new takers used up exactly the two that were
  // left.
  expect(holders()).toBe(5)
})

it('offers a client what she lacks, and says what her category may not have', async () => {
  const { asOwner } = testShop()
  const offered = async (clientId: number) => {
    const path = `/admin/coupon/getNotReceivedCouponList.ac?clientId=${clientId}&page=1&status=1`
    const { rows } = await asOwner<RowsPage<ListedCoupon>>(path)
    // Keyed by coupon id, so the order of the list does not matter.
    return Object.fromEntries(rows.map(({ id, canReceive }) => [id, canReceive]))
  }
  const { thanks, wholesale, small } = COUPONS
  // toEqual also proves that she is offered nothing else, while toMatchObject below allows further
  // coupons.
  expect(await offered(CLIENTS.member.id)).toEqual({ [thanks.id]: true, [wholesale.id]: false })
  expect(await offered(CLIENTS.debtor.id)).toMatchObject({ [wholesale.id]: true, [small.id]: true })
})

it('keeps a new coupon, lists it first, and ends it', async () => {
  const { asOwner, asSalesperson } = testShop()
  // The validity spans the present, so the coupon is running as soon as it is saved. 100 and 15
  // also make the shareTitle expected below.
  const draft: CouponDraft = {
    couponName: '周末满减',
    type: 1,
    minConsume: 100,
    benifitAmount: 15,
    grantCount: 10,
    validBegin: Date.now() - DAY,
    validEnd: Date.now() + DAY,
    promotionMessage: '',
    allMemberItem: 0,
    clientItems: [CLIENT_ITEMS.vip.id],
    goodsIds: [],
    defaultJoinState: 0,
    isUseWechatShop: 1,
    isUseOfflineStore: 1,
  }
  const save = (more: Partial<CouponDraft> = {}) =>
    asOwner('/admin/coupon/saveCoupon.ac', { ...draft, ...more })
  const list = async (status: number) =>
    (await asOwner<RowsPage<Coupon>>('/admin/coupon/couponListJSON.ac', { page: 1, status })).rows

  // With allMemberItem 0 the coupon is limited to client categories, so an empty list is refused.
  expect((await save({ clientItems: [] })).content).toContain('客户分类')
  // 101 off a purchase of 100 is just past the limit.
  expect((await save({ benifitAmount: 101 })).content).toContain('优惠金额')
  expect((await asSalesperson('/admin/coupon/saveCoupon.ac', draft)).statusCode).toBe(0)
  expect((await save()).statusCode).toBe(1)
  // Taking the first row is what checks that the new coupon leads the list.
  const [coupon] = await list(1)
  expect(coupon).toMatchObject({ couponName: '周末满减', shareTitle: '满100减15', receiveCount: 0 })

  await asOwner('/admin/coupon/cancelCoupon.ac', { couponId: coupon?.id })
  // Ending moves the coupon to the list of status 5 without deleting it.
  expect((await list(5))[0]?.id).toBe(coupon?.id)
})

it('stays limited when its goods are gone, and takes none that are', async () => {
  const { db, asOwner } = testShop()
  const couponId = COUPONS.thanks.id
  const gone = 999_999
  // No SKU has this id, as after a deletion. The coupon must still list it, with an empty goodsSn.
  db.insert('couponGoods', { couponId, goodsId: gone })
  const path = `/admin/coupon/getApplyCouponGoods.ac?pageSize=500&couponId=${couponId}&page=1`
  expect((await asOwner<RowsPage<object>>(path)).rows).toEqual([{ goodsId: gone, goodsSn: '' }])

  const reply = await asOwner('/admin/coupon/saveCoupon.ac', {
    ...COUPONS.thanks,
    validBegin: Date.now(),
    validEnd: Date.now() + DAY,
    grantCount: 1,
    allMemberItem: 1,
    goodsIds: [gone],
  })
  expect(reply.content).toContain('商品已不存在')
  // saveCoupon inserts the coupon before it looks at the goods, so an unchanged highest id shows
  // that the refusal undid the insert.
  expect(db.value('SELECT max(id) FROM coupons')).toBe(COUPONS.ended.id)
})
