/*
 * Walks one shift through the screens, from taking over to handing over and reconciling, in a
 * single test whose steps build on each other. The browser drives the app, while the shop's
 * database is read to pick the goods and to count stored rows, and one sale is booked there
 * directly. Requests and answers are dropped along the way, to show that the flow recovers and
 * that a report and a takeover are each stored once.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { CLIENTS, STOREHOUSES } from '../../backend/books/seed/fixed'
import { writeSetting } from '../../backend/frame/settings'
import { bookSale, seedLine } from '../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../backend/session/accounts'
import type { App } from '../support/app'
import { button, choose, field, tap } from '../support/controls'
import { expect, test } from '../support/test'

const row = (app: App, text: string) => app.screen.locator('.list-row', { hasText: text })
const count = (app: App, table: string) =>
  app.shops.web.value<number>(`SELECT count(*) FROM ${table}`)
/**
 * Sorting by number and then by id keeps the pick the same when two goods have equal stock.
 * Without a stock row in the main storehouse, chips are used instead.
 */
const largestStock = ({ shops }: App) =>
  shops.web.get<{ id: number; name: string }>(`
    SELECT goods.id, name FROM stock JOIN goods ON goods.id = goodsId
    WHERE storehouseId = ${STOREHOUSES.main.id} ORDER BY number DESC, goods.id LIMIT 1`) ??
  GOODS.chips

test('a shift counts its goods, reports one, sells, hands over and is reconciled', async ({
  app,
}) => {
  const top = largestStock(app)
  // This pays off in the last step, where a new sale opens with this shift's client already filled
  // in.
  writeSetting(app.shops.web, 'salesDefaultCustomer', 'lastClient')
  await app.signIn()
  await app.open('eventmenu.changeShifts')
  await expect(app.screen).toContainText('待接班')
  await tap(app.screen, '接班')
  await tap(app.screen, '确定接班')
  await expect(app.toast).toHaveText('请选择仓库')
  await tap(app.screen, /^仓库/)
  await choose(app, STOREHOUSES.main.name)
  // The list opens with what there is most of.
  const counted = row(app, top.name).first()
  await expect(counted).toBeVisible()
  await tap(app.screen, /^客户/)
  await app.window.getByRole('searchbox').fill(CLIENTS.plain.clientName)
  await choose(app, CLIENTS.plain.clientName)
  await expect(app.screen).toContainText(CLIENTS.plain.clientName)

  await tap(counted, '报异常')
  await tap(app.window, '提报')
  await expect(app.toast).toHaveText('请选择异常类型')
  await tap(app.window, /^异常类型/)
  await choose(app, '实物比系统少')
  // 1000 is one above the accepted range, so the report is refused and the form stays open for the
  // 5 that follows.
  await field(app.window, '实际数量').fill('1000')
  await tap(app.window, '提报')
  await expect(app.toast).toHaveText('实际数量可输入范围为1~999')
  await field(app.window, '实际数量').fill('5')
  await app.loseNextAnswer('/saveOrUpdateReportException.ac')
  await tap(app.window, '提报')
  await expect(counted).toContainText('实物比系统少：5')
  // The answer to the report was lost, yet there is one row, neither none nor two.
  expect(count(app, 'shiftExceptions')).toBe(1)

  await app.loseNextAnswer('/takeOverShift.ac')
  await tap(app.screen, '确定接班')
  await expect(app.screen).toContainText('已接班')
  expect(count(app, 'shifts')).toBe(1)

  // A client who could not be looked up is not exchanged for nobody.
  await tap(app.screen, '调整接班')
  await app.loseNextRequest('/clientGet.ac')
  await tap(app.screen, '取消')
  await expect(button(app.screen, /^客户/)).toContainText('—')
  await tap(app.screen, '调整接班')
  await tap(app.screen, '确定接班')
  await expect(button(app.screen, /^客户/)).toContainText(CLIENTS.plain.clientName)

  // The order of the spreads matters: id and name of the top goods replace those of chips, and the
  // price is then fixed at 12. Three pieces give the ¥36.00 expected below, whatever goods were
  // picked.
  bookSale(
    app.shops.web,
    {
      kind: 'sale',
      lines: [seedLine({ ...GOODS.chips, ...top, price: 12 }, 3)],
      clientId: CLIENTS.plain.id,
      businessTime: Date.now(),
    },
    ACCOUNTS.owner,
  )
  await tap(app.screen, '去交班')
  await expect(counted).toContainText('/3')
  await expect(app.screen).toContainText('¥36.00')
  await app.loseNextRequest('/getLastHandOverShiftInfo.ac')
  await tap(app.screen, '确定交班')
  await tap(app.screen, '重试')
  await expect(app.screen).toContainText('已交班')

  await app.open('eventmenu.trainReconciliation')
  await expect(row(app, top.name).first()).toContainText('销售 3')
  await expect(app.screen).toContainText('¥36.00')

  await app.open('eventmenu.saleEdit')
  await expect(app.screen.getByLabel('客户名称')).toHaveValue(CLIENTS.plain.clientName)
})
