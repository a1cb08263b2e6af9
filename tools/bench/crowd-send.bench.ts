/*
 * Times a tick in the client window while 10,000 clients are chosen. The clients are inserted
 * straight into the database and handed to the coupon list as a parameter, from where sharing a
 * coupon brings them along as the selection.
 */
import { COUPONS } from '../../backend/sales/seed/coupons'
import { tap } from '../../e2e/support/controls'
import { expect, FRAME, medians, report, slowDown, tapToPainted, test } from './support'

const MEMBERS = 10_000

test('crowd-send', async ({ app, page }) => {
  const db = app.shops.web
  const { id, couponName } = COUPONS.thanks
  // Grants twice as many coupons as there are clients to send to.
  db.update('coupons', id, { grantCount: 2 * MEMBERS })
  for (let count = 0; count < MEMBERS; count++) {
    db.insert('clients', { clientName: `客户${count}`, cellphone: '', createTime: Date.now() })
  }
  // Newest ids first, so the limit takes the clients just inserted and not older ones.
  const onClientList = db.all<{ clientId: number; clientName: string; cellphone: string }>(
    'SELECT id AS clientId, clientName, cellphone FROM clients ORDER BY id DESC LIMIT ?',
    MEMBERS,
  )
  await app.signIn()
  await app.open('eventmenu.brdCouponList', { onClientList })
  await tap(app.window, '我知道了')
  const coupon = app.screen.locator('.coupon', { hasText: couponName })
  await coupon.getByRole('button', { name: '分享' }).click()
  await tap(app.window, '发给客户')
  await expect(app.window).toContainText(`已选 ${MEMBERS}`)
  // The digit keeps out checkboxes whose names merely begin with 客户.
  const ticks = app.window.getByRole('checkbox', { name: /^客户\d/ })
  await expect(ticks.first()).toBeVisible()
  await app.settle()
  await slowDown(page)

  const { tick } = await medians({ tick: () => tapToPainted(ticks.nth(2)) })
  report({
    ratio: tick / FRAME,
    atMost: 2,
    what: `${tick.toFixed(0)} ms from a tick to painted with ${MEMBERS} clients chosen, in frames`,
  })
})
