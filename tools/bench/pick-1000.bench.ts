/*
 * Times one quantity step in a picking task of 1,000 lines. Sales are booked in the database and
 * their lines copied into the task, which is then opened and ticked as a whole.
 */
import { bookSale, type Priced, seedLine } from '../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../backend/session/accounts'
import { chunkArray } from '../../src/foundation/core/collections/collections'
import { FRAME, medians, report, slowDown, tapToPainted, test } from './support'

const LINES = 1000

test.use({ shopSize: { goods: 1300 } })

test('pick-1000', async ({ app, page }) => {
  const db = app.shops.web
  const goods = db.all<Priced>(
    'SELECT id, unitId, tradePrice AS price FROM goods WHERE NOT batchEnable LIMIT ?',
    LINES,
  )
  const taskId = db.insert('pickingTasks', { userId: ACCOUNTS.owner.id })
  // 1,000 goods in groups of 25 make 40 sales.
  for (const ofOrder of chunkArray(goods, 25)) {
    const lines = ofOrder.map((one) => seedLine(one, 100))
    // `bookSale` runs while the arguments are put together, so the sale's lines exist by the time
    // the query copies them. What it returns fills the second placeholder, the document's id.
    db.run(
      `INSERT INTO pickingTaskLines (taskId, documentId, lineId, quantity)
      SELECT ?, documentId, id, unitQuantity FROM documentLines WHERE documentId = ?`,
      ...[taskId, bookSale(db, { lines }, ACCOUNTS.owner)],
    )
  }
  await app.signIn()
  await app.open('eventmenu.pickGoodsMain', { pickingTaskId: taskId })
  await app.settle()
  // With every line ticked, a step has the most to add up.
  await app.screen.getByRole('checkbox', { name: '全选' }).click()
  await slowDown(page)

  const minus = app.screen.getByRole('button', { name: '减少' }).first()
  const { step } = await medians({
    // The total starts at 1,000 × 100 = 100,000, so round 0 waits for 99999 and round 1 for 99998.
    step: (round) =>
      tapToPainted(minus, { selector: '.chosen', text: `数量 ${LINES * 100 - 1 - round}` }),
  })

  report({
    ratio: step / FRAME,
    atMost: 2,
    what: `${step.toFixed(0)} ms for one step in a picking task of 1,000 lines, in frames`,
  })
})
