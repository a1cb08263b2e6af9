/*
 * Times adding a goods item from the picker to a draft of 500 lines. The row is searched out
 * before the page is slowed down, so the search is not part of the measurement.
 */
import { writeSetting } from '../../backend/frame/settings'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { tap } from '../../e2e/support/controls'
import { findInPicker, openLongDraft } from '../../e2e/support/sale'
import { FRAME, medians, report, slowDown, tapToPainted, test } from './support'

test.use({ shopSize: { goods: 1300 } })

test('order-add', async ({ app, page }) => {
  writeSetting(app.shops.web, 'orderLimitNum', 2000)
  await app.signIn()
  await openLongDraft(app, 500)
  await tap(app.screen, '添加商品')
  const row = await findInPicker(app, GOODS.chips.name)
  await app.settle()
  await slowDown(page)

  const { add } = await medians({
    async add() {
      const outcome = { selector: '.cart', text: '501种' }
      const time = await tapToPainted(row.getByRole('button', { name: '增加' }), outcome)
      // Takes the item out again, off the clock. Otherwise the cart would already show 501 kinds
      // and the next wait would be met at once.
      await tap(row, '减少')
      return time
    },
  })

  report({
    ratio: add / FRAME,
    atMost: 2,
    what: `${add.toFixed(0)} ms to add a goods item to an order of 500 lines, in frames`,
  })
})
