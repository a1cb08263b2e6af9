/*
 * Picks waiting orders in the browser and holds the outcome against the stock in the shop's own
 * database. The orders are seeded before signing in, then taken through the list and the picking
 * screen, where the sums on the screen tell whether quantities were kept. `pickByGoods` and
 * `expectOneLeft` serve both shops: in the web shop the stock stays as it was, in the warehouse
 * shop it falls by what was picked. A lost request or answer is arranged before the tap that sends
 * it.
 */
import type { Locator } from '@playwright/test'
import { installFakePhone } from '@/foundation/plugins/phone/fakePhone'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { readDocument, revokeDocument } from '../../backend/books/documents'
import { CLIENTS, DAY, MILK_BATCHES } from '../../backend/books/seed/fixed'
import { readStock } from '../../backend/books/stock'
import type { Database } from '../../backend/frame/database'
import { bookSale, seedLine } from '../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../backend/session/accounts'
import { waitingOrder } from '../../backend/stock/storeDocuments/seed'
import type { App } from '../support/app'
import { button, choose, field, flip, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { choosePrinter, takePaper } from '../support/printer'
import { enterOnKeypad } from '../support/sale'
import { expect, test } from '../support/test'

const { chips, tissue, milk, speaker } = GOODS
const { plain, member, debtor } = CLIENTS
const FOR_THE_VAN = '上午装车'

const tick = (place: Locator, name: string) => place.getByRole('checkbox', { name }).first().click()
const rowOf = (place: Locator, name: string) => place.getByRole('group', { name })
const stockOf = (db: Database) => [chips, tissue].map(({ id }) => readStock(db, [id])(id).number)

/**
 * Sends raw touches through Chromium's DevTools protocol, which other browsers don't offer. The
 * finger goes down at 300 and moves in three steps to 500, so the page sees a downward drag of 200
 * pixels. The end of a touch must carry an empty list of points, hence no `y`.
 */
async function pullToRefresh({ page }: App) {
  const devTools = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    devTools.send('Input.dispatchTouchEvent', { type, touchPoints: y ? [{ x: 200, y }] : [] })
  await touch('touchStart', 300)
  for (const y of [340, 420, 500]) await touch('touchMove', y)
  await touch('touchEnd')
}

/** 10 chips for three clients, and 2 tissues for the last. */
function bookThree(db: Database, isDeferred: 0 | 1) {
  // The sums expected in `pickByGoods` come from these lines: 2 + 3 + 5 chips and 2 tissues make
  // 12 in three orders.
  const orders = [
    { clientId: plain.id, lines: [seedLine(chips, 2)] },
    { clientId: member.id, lines: [seedLine(chips, 3)] },
    { clientId: debtor.id, lines: [seedLine(chips, 5), seedLine(tissue, 2)] },
  ]
  for (const order of orders) {
    bookSale(db, { ...order, isDeferred, remark: FOR_THE_VAN }, ACCOUNTS.owner)
  }
}

/** Picks everything for the van, but only 4 of the debtor's 5 chips. */
async function pickByGoods(app: App) {
  await tap(app.screen, '筛选')
  await field(app.window, '备注').fill(FOR_THE_VAN)
  await tap(app.window, '确定')
  await expect(app.screen.getByRole('region')).toHaveCount(3)
  await tick(app.screen, '全选')
  await choose(app, '当前单据(3)')
  await expect(app.screen).toContainText('已选 3单 2种 数量 12')
  await tap(app.screen, '去拣货')

  await app.expectState('eventmenu.pickGoodsMain')
  await tap(app.screen, '按单拣货')
  await app.page.getByText('按商品拣货').click()
  await tick(app.screen, '全选')
  // The chips belong to three clients, so lowering their sum opens a window that asks whose share
  // shrinks. The debtor goes from 5 to 4, and the total from 12 to 11.
  await tap(rowOf(app.screen, chips.name), '减少')
  await tap(app.window.getByRole('region', { name: debtor.clientName }), '减少')
  await tap(app.window, '确定')
  await expect(app.screen).toContainText(`${debtor.clientName} 4/5`)
  await expect(app.screen).toContainText('已选 3单 2种 数量 11')
}

/**
 * Expects 2 + 3 + 4 = 9 chips picked, then leaves the picking screen, which asks first because one
 * bag is still unpicked. The list of one pattern also demands that exactly one order remains, the
 * debtor's with its last bag.
 */
async function expectOneLeft(app: App) {
  await expect(rowOf(app.screen, chips.name)).toContainText('已拣 9袋')
  await app.pressBack()
  await app.answer('返回后将取消对本次未拣商品的拣货', '确认')
  await expect(app.screen.getByRole('region')).toHaveText([/好邻居便利店.*待拣 1/])
}

test('three sales are picked by goods, one in part, and printed; no stock moves', async ({
  app,
}) => {
  const db = app.shops.web
  bookThree(db, 0)
  // Read after the sales are booked, so that a difference could come from the picking alone.
  const before = stockOf(db)
  await app.signIn()
  await app.open('eventmenu.storeOutSaleList')
  await pickByGoods(app)
  await app.loseNextRequest('/queryDtListByPickingTaskId.ac')
  await tap(app.screen, '完成拣货')
  await expectOneLeft(app)
  expect(stockOf(db)).toEqual(before)

  await app.screen.getByRole('tab', { name: '已拣货' }).click()
  await expect(app.screen.getByRole('region').first()).toContainText(`备注：${FOR_THE_VAN}`)
  await tick(app.screen, debtor.clientName)
  await expect(app.screen).toContainText('已选 1单 2种 数量 6')
  await tap(app.screen, '打印')
  await app.answer('已选择单据数：1', '确定打印')
  await choosePrinter(app)
  expect((await takePaper(app))[0]).toMatch(/拣货单[^]*4袋[^]*2提/)
})

test('with store documents the picks leave the warehouse once, though the answer is lost', async ({
  app,
  page,
}) => {
  const db = app.shops.warehouse
  bookThree(db, 1)
  const [hadChips = 0, hadTissues = 0] = stockOf(db)
  await app.signIn('dispatcher')
  await app.open('eventmenu.storeOutListNew')
  await pickByGoods(app)
  // Here the request arrives and its answer is lost, so a second attempt could take the goods
  // twice: the stock would then fall by 18 and 4 instead of 9 and 2.
  await app.loseNextAnswer('/savePickingOrderAndOut.ac')
  await tap(app.screen, '拣货并出库')
  await expectOneLeft(app)
  expect(stockOf(db)).toEqual([hadChips - 9, hadTissues - 2])

  await tick(app.screen, debtor.clientName)
  await expect(app.screen).toContainText('已选 1单 1种 数量 1')
  await tap(app.screen, '批量出库')
  await app.answer('确定批量出库已勾选的单据？')
  await expect(app.screen).toContainText('没有待出库的单据')
  expect(stockOf(db)).toEqual([hadChips - 10, hadTissues - 2])

  // Makes the documents 40 days older, so that the scan has to find them among old ones. The
  // debtor's sale left in two goes, hence two store-outs.
  db.run('UPDATE documents SET createTime = createTime - ?', 40 * DAY)
  const sql = "SELECT ordersSn FROM documents WHERE kind = 'sale' AND remark = ? AND clientId = ?"
  await scanWithGun(page, db.value<string>(sql, FOR_THE_VAN, debtor.id) ?? '')
  await expect(app.screen.getByRole('region')).toHaveText([/CK\d/, /CK\d/])
})

test('who has refused the location is not asked again with each return to the list', async ({
  app,
  page,
}) => {
  // An init script runs before the page's own scripts on later loads, so it must be added before
  // signing in. The fake phone says that the permission is missing and that asking for it is
  // blocked.
  await page.addInitScript(installFakePhone, {
    services: ['Permissions'],
    answers: { 'Permissions.has': { result: false }, 'Permissions.request': { result: 'blocked' } },
  })
  await app.signIn('dispatcher')
  await app.open('eventmenu.storeOutListNew')
  await app.answer('此功能需要位置权限', '取消')
  await app.screen.getByRole('region').first().getByText(/^DCK/).click()
  await app.expectState('eventmenu.storeOutOrderEdit')
  await app.pressBack()
  await app.expectState('eventmenu.storeOutListNew')
  // `toBeHidden` passes at once while a dialog is still on its way, so the app has to come to rest
  // first.
  await app.settle()
  await expect(app.dialog).toBeHidden()
})

test('a row that names only a phone can be called, and opens by its own number', async ({
  app,
  page,
}) => {
  const { orderSn, pendingSn: woutSn } = waitingOrder(app.shops.warehouse, 'sale')
  // The row has no client name, and its `businessSn` differs from its `woutSn`. Just the list is
  // faked; the order itself comes from the server, so the chips appear if the screen was opened by
  // `woutSn`.
  const row = { businessSn: 'ROW-1', woutSn, orderSn, status: 0, cellphone: '13900000003' }
  await page.route(/storeWoutOrdersListJSON/, (route) =>
    route.fulfill({ json: { rows: [row], page: 1, total: 1 } }),
  )
  await app.signIn('dispatcher')
  await app.open('eventmenu.storeOutListNew')
  await expect(button(app.screen, '打电话')).toBeVisible()
  await app.screen.getByText(woutSn).click()
  await app.expectState('eventmenu.storeOutOrderEdit')
  await expect(app.screen).toContainText(chips.name)
})

test('two batches keep their own quantities, also the one that a search hides', async ({ app }) => {
  const { old, fresh } = MILK_BATCHES
  const lines = [old, fresh].map(({ id }) => ({ ...seedLine(milk, 6), batchId: id }))
  bookSale(app.shops.web, { clientId: plain.id, lines, remark: '旧批次先发' }, ACCOUNTS.owner)
  await app.signIn()
  await app.open('eventmenu.storeOutSaleList', { clientObj: plain })
  await tap(app.screen, '显示设置')
  await flip(app.window, '单据备注')
  await tap(app.window, '保存')
  await expect(app.screen).toContainText('旧批次先发')

  await tap(app.screen, '商品')
  await tap(rowOf(app.screen, old.batchSn), '数量')
  // 99 is more than the 6 that wait in this batch, so the quantity is held to 6. The other batch
  // is still at nothing, which leaves the client's checkbox half ticked.
  await enterOnKeypad(app, '99')
  await expect(app.screen.getByRole('checkbox', { name: plain.clientName })).toBeChecked({
    indeterminate: true,
  })
  await expect(app.screen).toContainText('已选 1单 1种 数量 6')
  await tick(app.screen, milk.name)
  await tap(app.screen, '去拣货')

  await app.expectState('eventmenu.pickGoodsMain')
  // One for each batch, and one more for the fresh one: 1 and 2. The picking is then completed
  // while the search hides both rows, and both numbers must still be there once it is cleared.
  await tap(app.screen, '各加1')
  await tap(rowOf(app.screen, fresh.batchSn), '增加')
  await app.screen.getByRole('searchbox').fill('别的商品')
  await expect(app.screen).toContainText('没有符合条件的商品')
  await tap(app.screen, '完成拣货')
  await tap(app.screen, '清除')
  await expect(rowOf(app.screen, old.batchSn)).toContainText('已拣 1盒')
  await expect(rowOf(app.screen, fresh.batchSn)).toContainText('已拣 2盒')
})

test('an order without its tick keeps its quantities, and a search that finds nothing keeps the ticks', async ({
  app,
}) => {
  const { pendingSn } = waitingOrder(app.shops.warehouse, 'sale')
  await app.signIn('dispatcher')
  await app.open('eventmenu.storeOutListNew')
  const order = app.screen.getByRole('region', { name: pendingSn })
  await tap(order, '商品')
  await tap(rowOf(app.screen, speaker.name), '增加')
  await tap(rowOf(app.screen, speaker.name), '减少')
  await expect(button(rowOf(app.screen, speaker.name), '数量')).toHaveText('0')
  for (const total of [24, 0]) {
    await order.getByRole('checkbox').click()
    await expect(app.screen).toContainText(`数量 ${total}`)
  }
  // Without the tick the chips still stand at their full 10, so one less makes 9. Touching that
  // row alone brings the order back among the chosen, with one kind of goods.
  await tap(rowOf(app.screen, chips.name), '减少')
  await expect(app.screen).toContainText('已选 1单 1种 数量 9')

  await app.screen.getByRole('searchbox').fill('没有这样的单')
  await expect(app.screen).toContainText('没有待出库的单据')
  await expect(app.screen.getByRole('checkbox', { name: '全选' })).toBeDisabled()
  await expect(app.screen).toContainText('已选 1单 1种 数量 9')
})

test('goods for a supplier or another warehouse are picked under the number of their order', async ({
  app,
}) => {
  const db = app.shops.warehouse
  const orders = (['transfer', 'purchaseReturn'] as const).map((name) => waitingOrder(db, name))
  await app.signIn('dispatcher')
  await app.open('eventmenu.storeOutListNew')
  for (const { pendingSn } of orders) {
    await app.screen.getByRole('region', { name: pendingSn }).getByRole('checkbox').click()
  }
  await expect(app.screen).toContainText('已选 2单')
  await tap(app.screen, '去拣货')
  const numbers = orders.map(({ orderSn }) => orderSn)
  await expect(app.screen.getByRole('heading', { name: /^(DB|CT)/ })).toHaveText(numbers)
  await tap(app.screen, '按单拣货')
  await app.page.getByText('按商品拣货').click()
  // Both orders hold chips, so one more bag could belong to either: the window offers a region for
  // each.
  await tap(rowOf(app.screen, chips.name), '增加')
  await expect(app.window.getByRole('region')).toHaveCount(2)
})

test('a part of an order stays a part when it is printed or searched for', async ({ app }) => {
  const db = app.shops.warehouse
  const { pendingSn, orderSn } = waitingOrder(db, 'sale')
  // This sale has no client and holds nothing but tissues, so a search for chips hides it.
  // `bookSale` gives back the id by which it is revoked later.
  const dropped = bookSale(db, { lines: [seedLine(tissue, 7)], isDeferred: 1 }, ACCOUNTS.owner)
  await app.signIn('dispatcher')
  await app.open('eventmenu.storeOutListNew')
  await tap(app.screen.getByRole('region', { name: pendingSn }), '商品')
  await tap(rowOf(app.screen, chips.name), '增加')
  await tap(app.screen, '打印')
  await app.answer('已选择单据数：1', '确定打印')
  await choosePrinter(app)
  await app.answer('打印数据发送完成')
  const [paper] = await takePaper(app)
  expect(paper).toMatch(/待出库单[^]*薯片/)
  expect(paper).not.toContain('矿泉水')
  await expect(rowOf(app.screen, chips.name)).toBeVisible()
  await expect(app.screen).toContainText('已选 1单 1种 数量 1')

  await tick(app.screen, '匿名客户')
  // The 1 bag of chips and the 7 tissues; the scan below hides the second order without taking it
  // out of this sum.
  await expect(app.screen).toContainText('已选 2单 2种 数量 8')
  await scanWithGun(app.page, chips.barCode)
  await expect(app.screen).not.toContainText('匿名客户')
  await expect(rowOf(app.screen, chips.name)).toBeVisible()
  await expect(app.screen).toContainText('已选 2单 2种 数量 8')

  // A pull starts over: the listed order whole, and none that a colleague has taken meanwhile.
  revokeDocument(db, readDocument(db, dropped), { id: ACCOUNTS.owner.id, time: Date.now() })
  // After the pull the 7 tissues are gone with their revoked sale and the single bag has become
  // the full order again, so the sum goes from 8 to 24 rather than down to 1.
  await pullToRefresh(app)
  await expect(app.screen).toContainText('已选 1单 4种 数量 24')

  await scanWithGun(app.page, orderSn)
  await app.expectState('eventmenu.storeOutOrderEdit')
})
