/*
 * Times a change to one discount in a promotion that covers 2,000 goods. The promotion is written
 * straight into the database, and a matching row is handed to the edit screen. Each round types a
 * new percentage on the keypad, but the clock covers just the confirming tap until the figure is
 * painted.
 */
import type { Database } from '../../backend/frame/database'
import type { DiscountRow } from '../../src/features/marketing/discounts/types'
import { FRAME, medians, report, slowDown, tapToPainted, test } from './support'

const GOODS = 2000

test.use({ shopSize: { goods: GOODS } })

/** A running discount on every goods item of the shop, in all its units. */
function insertLargeDiscount(db: Database): DiscountRow {
  // Began a second ago and ends in a day, so it is running during the test.
  const [validBegin, validEnd] = [Date.now() - 1000, Date.now() + 86_400_000]
  const id = db.insert('activities', { activityName: '全场九折', validBegin, validEnd })
  // `DISTINCT` leaves one row for each pair of goods item and unit, even if several SKUs share it.
  db.run(
    `INSERT INTO activityGoods (activityId, spuId, unitId, activityDiscount)
     SELECT DISTINCT ?, spuId, unitId, 90 FROM goodsUnits JOIN skus ON skus.id = goodsId`,
    id,
  )
  return {
    id,
    activityName: '全场九折',
    validBegin,
    validEnd,
    status: 3,
    updaterName: '',
    synWechatShop: 0,
    synOfflineStore: 1,
    optimisticLockVersion: 0,
  }
}

test('discount-edit', async ({ app, page }) => {
  const item = insertLargeDiscount(app.shops.web)
  await app.signIn()
  await app.open('eventmenu.promotionEdit', { item })
  const discount = app.screen.getByRole('button', { name: /折扣：/ }).first()
  await discount.waitFor()
  await slowDown(page)

  let percent = 10
  async function change(): Promise<number> {
    await discount.click()
    // Goes 11, 12, 13 and so on, typed digit by digit. A new figure each round keeps the wait from
    // being met by the previous one.
    const typed = String(++percent)
    for (const key of typed) {
      await app.window.getByRole('button', { name: key, exact: true }).click()
    }
    const confirm = app.window.getByRole('button', { name: '确定' })
    return tapToPainted(confirm, { selector: '.discount-goods .figure', text: `${typed}%` })
  }
  const { typing } = await medians({ typing: change })

  report({
    ratio: typing / FRAME,
    atMost: 2,
    what: `${typing.toFixed(0)} ms from a confirmed discount to painted among ${GOODS} goods, in frames`,
  })
})
