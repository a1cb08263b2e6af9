/*
 * Times a tap on the plus button of one row in a sale where all 200 SKUs of the same goods have
 * been picked. Everything up to the picking runs at full speed, and only the taps run on the
 * slowed page.
 */
import type { Database } from '../../backend/frame/database'
import { insertGoods } from '../../backend/books/catalogue/seed/insertGoods'
import { FRAME, medians, report, slowDown, tapToPainted, test } from './support'

/** 200 colours in one group, so that every SKU is a row of the same list. */
function insertThread(db: Database): void {
  const propertyId = db.insert('specs', { name: '色号' })
  const groupId = db.insert('specGroups', { propertyId, name: '默认分组' })
  const names = Array.from({ length: 200 }, (_, index) => `色${index + 1}`)
  for (const name of names) db.insert('specValues', { propertyId, groupId, name })
  // One value each, as there is only one spec.
  const variants = names.map((name) => [name])
  insertGoods(
    db,
    { name: '缝纫线', cost: 1, units: [{ unit: '个', price: 2 }], variants },
    Date.now(),
  )
}

test('spec-lines', async ({ app, page }) => {
  insertThread(app.shops.web)
  await app.signIn()
  await app.open('eventmenu.saleEdit', {})
  await app.screen.getByRole('button', { name: '添加商品' }).click()
  await app.window.getByRole('button', { name: '按商品' }).click()
  await app.window.getByRole('searchbox').fill('缝纫线')
  await app.window.getByRole('listitem').getByText('缝纫线').click()
  await app.window.getByRole('button', { name: '全部 +1' }).click()
  await slowDown(page)

  // Without the exact match, 色20 to 色29 and 色200 would fit as well.
  const row = app.window.getByRole('region', { name: '色2', exact: true })
  const plus = row.getByRole('button', { name: '增加' })
  // What the button for all has picked: 200 SKUs, one of each. Each sample raises it before its
  // tap, so the first waits for a total of 201, which cannot be there yet.
  let quantity = 200
  const { tap } = await medians({
    tap: () => tapToPainted(plus, { selector: '.lines-total', text: `合计数量 ${++quantity}` }),
  })

  report({
    ratio: tap / FRAME,
    atMost: 2,
    what: `${tap.toFixed(0)} ms from a tap on plus to painted among 200 picked SKUs, in frames`,
  })
})
