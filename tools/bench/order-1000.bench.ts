/*
 * Times one quantity change in a draft of 1,000 lines. The order limit is set to 2,000 before the
 * draft is opened.
 */
import { writeSetting } from '../../backend/frame/settings'
import { openLongDraft } from '../../e2e/support/sale'
import { FRAME, medians, report, slowDown, tapToPainted, test } from './support'

test.use({ shopSize: { goods: 1300 } })

test('order-1000', async ({ app, page }) => {
  writeSetting(app.shops.web, 'orderLimitNum', 2000)
  await app.signIn()
  await openLongDraft(app, 1000)
  await app.settle()
  await slowDown(page)

  const plus = app.screen.getByRole('button', { name: '增加' }).first()
  const { change } = await medians({
    // Each tap adds one to the total, so round 0 waits for 2001 and round 1 for 2002.
    change: (round) => tapToPainted(plus, { selector: '.counts', text: `数量 ${2001 + round}` }),
  })

  report({
    ratio: change / FRAME,
    atMost: 2,
    what: `${change.toFixed(0)} ms to change one quantity among 1,000 lines, in frames`,
  })
})
