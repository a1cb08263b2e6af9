/*
 * Tests discounts through the endpoints, as the owner, from saving and changing to revoking them.
 * The helpers of shop() share one test shop: save sends a discount, and atCounter looks up the
 * running one and asks for its prices as the counter does. The first test is a chain in which each
 * save needs the lock version that the last successful one returned.
 */
import { expect, test } from 'vitest'
import type { DiscountRow, SavedDiscount } from '@/features/marketing/discounts/types'
import type { Envelope } from '@/foundation/core/http/replies'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { DAY } from '../../books/seed/fixed'
import { testShop } from '../../testShop'

const PATH = '/admin/inner/marketing'
const { water, stopped } = GOODS

/** The bottle at its full price, the case at 85. */
const waterWeek = (): SavedDiscount => ({
  activityName: '整箱水八五折',
  validBegin: Date.now() - DAY,
  validEnd: Date.now() + DAY,
  synWechatShop: 1,
  synOfflineStore: 1,
  goodsList: [
    { spuId: water.spuId, unitId: water.unitId, activityDiscount: 100 },
    { spuId: water.spuId, unitId: water.box.unitId, activityDiscount: 85 },
  ],
})

function shop() {
  const { asOwner } = testShop()
  const save = (sent: SavedDiscount) =>
    asOwner<Envelope<DiscountRow>>(`${PATH}/saveActivityRecord.ac`, sent)
  /** What the counter does: it takes the first running discount, and asks for the goods' prices. */
  async function atCounter() {
    const { rows } = await asOwner<{ rows: DiscountRow[] }>(
      `${PATH}/activityRecordListJSON.ac?status=3&synOfflineStore=1`,
    )
    // When nothing runs at the counter the id is undefined, and the price request is still sent;
    // the tests expect an empty list for it.
    return pricesOf(rows[0]?.id)
  }
  async function pricesOf(activityId?: number) {
    const sent = { activityId, goodIds: [water.id] }
    return (await asOwner(`${PATH}/getGoodsActivityPriceList.ac`, sent)).object
  }
  return { asOwner, save, atCounter, pricesOf }
}

test('a discount holds for one unit, at the counter only while it runs there', async () => {
  const { asOwner, save, atCounter, pricesOf } = shop()
  const { object: saved } = await save(waterWeek())
  // Only the case is expected: the bottle, at 100, has no price to change.
  const caseOnly = [{ goodsId: water.id, unitId: water.box.unitId, activityDiscount: 85 }]
  expect(await atCounter()).toEqual(caseOnly)

  const { id, optimisticLockVersion } = saved
  const shopOnly = { ...waterWeek(), id, optimisticLockVersion, synOfflineStore: 0 }
  const changed = await save(shopOnly)
  expect(await atCounter()).toEqual([])
  // The same body again still carries the version that the save above has used up, so it is
  // refused.
  expect(await save(shopOnly)).toMatchObject({ content: '数据已被其他账号修改' })

  // The version must come from the save that succeeded, as the refused one changed nothing.
  const { optimisticLockVersion: latest } = changed.object
  await save({ ...waterWeek(), id, optimisticLockVersion: latest })
  expect(await atCounter()).toEqual(caseOnly)
  await asOwner(`${PATH}/destroyActivityRecord.ac?activityId=${id}`)
  expect(await atCounter()).toEqual([])
  // An order that was begun before still asks for it.
  expect(await pricesOf(id)).toEqual([])
  // Sent without a lock version, yet the answer is that the discount is revoked, because that
  // check comes first.
  expect(await save({ ...waterWeek(), id })).toMatchObject({ content: '活动已撤销' })
})

test('stopped goods are named when they are refused', async () => {
  const { save } = shop()
  const goodsList = [{ spuId: stopped.spuId, unitId: stopped.unitId, activityDiscount: 90 }]
  const reply = await save({ ...waterWeek(), goodsList })
  // The reply's `object` lists the goods numbers, so the page can say which goods are in the way.
  expect(reply).toMatchObject({ statusCode: 0, object: [stopped.goodsSn] })
})
