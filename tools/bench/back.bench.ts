/*
 * Times the way back from a sale to the list it was opened from. Each round opens the order and
 * lets it settle first, so that just the tap on the back button is measured.
 */
import { expect, FRAME, medians, report, slowDown, tapToPainted, test } from './support'

test('back', async ({ app, page }) => {
  await app.signIn()
  await app.open('eventmenu.saleList', { queryState: 0 })
  // Drafts are passed over, as each round expects the detail screen to open.
  const order = app.screen.getByRole('listitem').filter({ hasNotText: '草稿' }).first()
  await expect(order).toBeVisible()
  await slowDown(page)

  const { back } = await medians({
    async back() {
      await order.click()
      await app.expectState('eventmenu.saleDetail')
      await app.settle()
      return tapToPainted(app.screen.getByRole('button', { name: '返回' }), {
        selector: '.screen--shown[data-state="eventmenu.saleList"]',
      })
    },
  })

  report({
    ratio: back / FRAME,
    atMost: 2,
    what: `${back.toFixed(0)} ms from an order back to the live list of orders, in frames`,
  })
})
