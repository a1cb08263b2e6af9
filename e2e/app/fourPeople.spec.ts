/*
 * Plays one trading day on five devices that share one set of books, then compares the evening's
 * reports with sums worked out by hand. prepareShop sets up stock, staff and rights in the
 * database, and three rounds of Promise.all let people work side by side. A round starts when the
 * one before has ended, because the van's load and the neighbour's order are made in one and used
 * in the next. Within the afternoon, the promises from afternoonCalls fix who acts first. workOut
 * repeats the day's quantities as numbers, so a step and its sum must change together.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { accountBalance } from '../../backend/books/money'
import { CLIENTS, DAY, SETTLEMENT_ACCOUNTS, STOREHOUSES } from '../../backend/books/seed/fixed'
import { bookCount } from '../../backend/books/stock'
import type { Database } from '../../backend/frame/database'
import { writeSetting } from '../../backend/frame/settings'
import { ACCOUNTS } from '../../backend/session/accounts'
import { grantOnly } from '../../backend/session/rights'
import type { App } from '../support/app'
import { button, choose, field, tap } from '../support/controls'
import { asHandheld, countRow, finishCount, goOffline } from '../support/counts'
import { scanWithGun } from '../support/devices'
import { expectShown, goHome, openFunction } from '../support/home'
import { chooseIn, expectFigure, moneyField, startReceipt } from '../support/money'
import { orderHead } from '../support/orders'
import {
  chooseClient,
  enterOnKeypad,
  expectDue,
  expectSold,
  lineOf,
  openNewSale,
} from '../support/sale'
import { expect, test } from '../support/test'

const { chips, tissue, apples } = GOODS
const { plain: neighbour, debtor: corner } = CLIENTS
const { cash, wechat } = SETTLEMENT_ACCOUNTS
const VAN = '送货车'
/**
 * The password is the owner's, while prepareShop copies the keeper's hash into the new row. The
 * driver can sign in only as long as those two accounts have the same password.
 */
const DRIVER = { userName: 'driver', password: ACCOUNTS.owner.password }

const SELLING = `sale wholesaleOrderView wholesaleOrderEdit wholesaleRejectOrderView
  wholesaleRejectOrderEdit goods commodityManView client clientView clientFinanceManView
  clientFinanceManReceipt`.split(/\s+/)
const KEEPING_STOCK =
  `storehouse goodsStoredView storeOrderEdit storeOrderConfirm storeTransferOrder
  storeTransferOrderView storeTransferOrderEdit storeTransferOrderConfirm goods commodityManView
  wholesaleOrderView`.split(/\s+/)

/** In the main warehouse, when the day begins. */
const FOUND = { chips: 12, tissue: 20, apples: 50 }

/** Old books, little left of three goods, an empty van, and nothing sold that is not there. */
function prepareShop(db: Database) {
  grantOnly(db, ACCOUNTS.salesperson.id, SELLING)
  grantOnly(db, ACCOUNTS.keeper.id, KEEPING_STOCK)
  const hire = `INSERT INTO staff (userName, name, passwordHash, homeStoreId)
    SELECT ?, '孙师傅', passwordHash, homeStoreId FROM staff WHERE id = ?`
  db.run(hire, DRIVER.userName, ACCOUNTS.keeper.id)
  // The new row is found by the highest id, so no other staff may be added between the two
  // statements.
  const driverId = Number(db.value('SELECT max(id) FROM staff'))
  grantOnly(db, driverId, SELLING)
  db.run('INSERT INTO welcomedStaff (userId) VALUES (?)', driverId)

  const { id: storehouseId, storeId } = STOREHOUSES.main
  db.insert('storehouses', { name: VAN, storeId })
  const left = [
    { goodsId: chips.id, storehouseId, number: FOUND.chips },
    { goodsId: tissue.id, storehouseId, number: FOUND.tissue },
    { goodsId: apples.id, storehouseId, number: FOUND.apples },
  ]
  bookCount(db, left, ACCOUNTS.owner)
  // Moves every document back by three days, the count just booked included, so this has to come
  // after bookCount. The opening count then lies before the day that the reports are read for.
  db.run('UPDATE documents SET businessTime = businessTime - ?', 3 * DAY)
  writeSetting(db, 'saleNegativeStore', 2)
}

/** What one calls across the shop, and others wait to hear. */
function call() {
  // A promise runs its executor at once, so `say` is already the resolver when call returns. A
  // promise also stays resolved, so the others may begin to wait before or after the word is
  // given.
  let say = () => {}
  const heard = new Promise<void>((resolve) => (say = resolve))
  return { say: () => say(), heard }
}

/** The cloud carries out the request to this path, but the line breaks before its answer comes. */
async function tapOverBrokenLine(app: App, path: string, name: string) {
  const line = app.page.context()
  // The line stays down until the app has said that it does not know the outcome. The second tap
  // then repeats the submission, which must be recognised as already done. Were it booked twice,
  // the figures from workOut would no longer match, by 240 in the case of the receipt.
  await app.loseNextAnswer(path, () => line.setOffline(true))
  await tap(app.window, name)
  await app.answer('还不能确认是否已成功')
  await line.setOffline(false)
  await tap(app.window, name)
  await app.answer('上一次提交已经成功，这次没有重复提交')
}

const scan = (app: App, count: number, { barCode }: { barCode: string }) =>
  scanWithGun(app.page, ...Array<string>(count).fill(barCode))

async function receiveFrom(app: App, { clientName }: { clientName: string }) {
  await openFunction(app, '客户对账')
  await app.screen.getByText(clientName).click()
  await app.expectState('eventmenu.clientDebtDetail')
  await startReceipt(app)
}

async function openOrderOf(app: App, { clientName }: { clientName: string }) {
  await openFunction(app, '销售历史')
  // A Playwright click fails when several rows match, so the client may have just one order in
  // this list. The steps for the neighbour keep to that by changing her order and not ringing up a
  // second one.
  await app.screen.getByRole('listitem').filter({ hasText: clientName }).click()
  await expectSold(app)
}

interface CreditSale {
  client: { clientName: string }
  number: { chips: number; tissue: number }
  due: string
}

/** All but the tap that sells. */
async function ringUpOnCredit(phone: App, { client, number, due }: CreditSale) {
  await openNewSale(phone)
  await chooseClient(phone, client.clientName)
  await scan(phone, number.chips, chips)
  await scan(phone, number.tissue, tissue)
  await expectDue(phone, due)
  await tap(phone.screen, /优惠\/收款/)
  await tap(phone.window, '未收')
}

async function saveChange(app: App) {
  await tap(app.screen, '保存修改')
  await expectSold(app)
  await expect(orderHead(app)).toBeVisible()
}

// In the morning, the owner sells on her phone while two receive money of one client.

async function ownerSellsOnCredit(phone: App) {
  const number = { chips: 2, tissue: 3 }
  await ringUpOnCredit(phone, { client: neighbour, number, due: '69.70' })
  await tap(phone.window, '出售')
  await expectSold(phone)
}

async function ownerReceives(tablet: App) {
  await receiveFrom(tablet, corner)
  await moneyField(tablet, '本次收款').fill('300')
  await chooseIn(tablet, '结算账户', wechat.name)
  await tap(tablet.window, '确认收款')
  await expect(tablet.screen).toContainText('- ¥300.00')
}

async function driverReceivesForAnOrder(phone: App) {
  await receiveFrom(phone, corner)
  await tap(phone.window, /^核销单据/)
  const order = phone.window.getByRole('listitem').filter({ hasText: '¥240.00' })
  await order.getByRole('checkbox').click()
  await tap(phone.window, /^确定/)
  await tapOverBrokenLine(phone, '/receipt.ac', '确认收款')
  await expect(phone.screen).toContainText('- ¥240.00')
}

/**
 * The returned tissue goes back into stock and 18.90 is paid out, which is why workOut subtracts
 * one from the tissues sold and the refund from the cash.
 */
async function cashierTakesOneBack(till: App) {
  await openFunction(till, '销售退货')
  await scan(till, 1, tissue)
  await expect(lineOf(till, tissue.name)).toBeVisible()
  await till.screen.getByRole('button', { name: '退 货' }).click()
  await till.expectState('eventmenu.saleReturnDetail')
}

async function keeperCountsOffline(terminal: App) {
  await openFunction(terminal, '库存盘点')
  await tap(terminal.screen, '开盘点单')
  await goOffline(terminal)
  await terminal.page.context().setOffline(true)
  await tap(terminal.screen, '开始盘点')
  await scan(terminal, 1, apples)
  await tap(countRow(terminal, apples.name), '数量')
  // With 添加 the 47.5 is added to the one apple already scanned, which makes 48.5. Without it, as
  // in weighApples, the number typed replaces the one scanned.
  await enterOnKeypad(terminal, '47.5', '添加')
  await expect(button(countRow(terminal, apples.name), '数量')).toHaveText('48.5')
  await terminal.page.context().setOffline(false)
  await finishCount(terminal)
}

/**
 * Carrying 5 chips and 4 tissues to the van changes where they lie, not how many the shop has, so
 * the stock figures in workOut need no entry for it.
 */
async function keeperLoadsVan(terminal: App) {
  await openFunction(terminal, '库存调拨')
  await tap(terminal.screen, '开调拨单')
  await tap(terminal.screen, /调入仓库/)
  await choose(terminal, VAN)
  await scan(terminal, 5, chips)
  await scan(terminal, 4, tissue)
  await expect(terminal.screen).toContainText('2种，数量9')
  await tap(terminal.screen, '调拨')
  await terminal.expectState('eventmenu.storeTransferDetail')
}

// In the afternoon, the neighbour calls: less of this, more of that. Three have her order in hand.

function afternoonCalls() {
  // The cashier and the keeper say the first two, and the owner waits for both before she says the
  // third. They speak before they wait for her, so nobody is left waiting in a circle.
  const [isOpenAtTill, isBeingPicked, isChanged] = [call(), call(), call()]
  return { isOpenAtTill, isBeingPicked, isChanged }
}
type Calls = ReturnType<typeof afternoonCalls>

async function ownerTakesChipsOff(tablet: App, calls: Calls) {
  await openOrderOf(tablet, neighbour)
  // Both others must have the old order on their screens first. Otherwise they would load the
  // changed one, and there would be no clash to test.
  await Promise.all([calls.isOpenAtTill.heard, calls.isBeingPicked.heard])
  await tap(tablet.screen, '改单')
  await tap(lineOf(tablet, chips.name), '减少')
  await saveChange(tablet)
  calls.isChanged.say()
}

async function cashierAddsTissue(till: App, calls: Calls) {
  await openOrderOf(till, neighbour)
  await tap(till.screen, '改单')
  await tap(lineOf(till, tissue.name), '增加')
  // Her copy still has 2 chips, so a fourth tissue makes 13.00 + 75.60 = 88.60. Her save is
  // refused because the owner has saved in between. The fresh copy holds 1 chips and 3 tissues,
  // 63.20, and one more tissue brings the order to 82.10, the sum that the driver collects later.
  await expectDue(till, '88.60')
  calls.isOpenAtTill.say()
  await calls.isChanged.heard
  await tap(till.screen, '保存修改')
  await till.answer('刚被其他人处理过，这里的改动没有保存', '查看最新单据')
  await tap(till.screen, '改单')
  await expectDue(till, '63.20')
  await tap(lineOf(till, tissue.name), '增加')
  await saveChange(till)

  // What she had entered first is still there.
  await till.pressBack()
  await expectDue(till, '88.60')
  await till.pressBack()
  await till.answer('单据还未保存', '不保存')
  await till.expectState('eventmenu.saleList')
}

async function keeperPicks(terminal: App, calls: Calls) {
  await openFunction(terminal, '销售出库')
  await terminal.screen.getByRole('checkbox', { name: neighbour.clientName }).first().click()
  await tap(terminal.screen, '去拣货')
  await terminal.expectState('eventmenu.pickGoodsMain')
  await terminal.screen.getByRole('checkbox', { name: '全选' }).click()
  // The 5 are 2 chips and 3 tissues as first ordered. After the owner's change the terminal still
  // holds 5, so the first 完成拣货 is refused, the number falls to 4, and the second tap goes through.
  await expect(terminal.screen).toContainText('已选 1单 2种 数量 5')
  calls.isBeingPicked.say()
  await calls.isChanged.heard
  await tap(terminal.screen, '完成拣货')
  await expect(terminal.toast).toContainText('拣货数量不能大于待拣数量')
  await expect(terminal.screen).toContainText('已选 1单 2种 数量 4')
  await tap(terminal.screen, '完成拣货')
  await expect(terminal.screen).toContainText('已拣 1袋')
}

async function driverSellsFromVan(phone: App) {
  await openFunction(phone, '交接班')
  await tap(phone.screen, '接班')
  await tap(phone.screen, /^仓库/)
  await choose(phone, VAN)
  await expect(phone.screen).toContainText(/数量\s*9/)
  await tap(phone.screen, '确定接班')
  await expect(phone.screen).toContainText('已接班')
  await goHome(phone)
  const number = { chips: 2, tissue: 1 }
  await ringUpOnCredit(phone, { client: corner, number, due: '31.90' })
  await tapOverBrokenLine(phone, '/wholesaleOrdersSave.ac', '出售')
  await expectSold(phone)
}

// Before closing, the last goods go, and the neighbour's order is delivered.

/** Two want four each of the last six. Whoever comes second is told, and takes what is left. */
async function sellLastChips(app: App, addMore?: () => Promise<unknown>) {
  await goHome(app)
  await openNewSale(app)
  // Six are left in the main warehouse: 12, less 2 sold and 5 put on the van, plus 1 taken off the
  // neighbour's order. The first to sell gets 4, and the other goes from 4 down to 2 with two taps
  // on 减少. Either device may come first, as the totals are the same.
  await scan(app, 4, chips)
  await expectDue(app, '26.00')
  await addMore?.()
  await tap(app.screen, '出售')
  const refusal = app.dialog.filter({ hasText: '库存不足' })
  const detail = app.page.locator('.screen--shown[data-state="eventmenu.saleDetail"]')
  await expect(refusal.or(detail)).toBeVisible()
  // isVisible answers at once without waiting, so the expect above must first see either the
  // refusal or the finished sale. Without it, a refusal that comes late would be taken for a
  // success.
  if (await refusal.isVisible()) {
    await app.answer('库存不足')
    await tap(lineOf(app, chips.name), '减少')
    await tap(lineOf(app, chips.name), '减少')
    await tap(app.screen, '出售')
  }
  await expectSold(app)
}

async function weighApples(till: App) {
  await scan(till, 1, apples)
  await tap(lineOf(till, apples.name), '数量')
  await enterOnKeypad(till, '2.5')
  await expectDue(till, '40.50')
}

async function driverDeliversAndCollects(phone: App) {
  await openOrderOf(phone, neighbour)
  await tap(phone.screen, /^发货方式/)
  await tap(phone.window, '送车')
  await field(phone.window, '司机').fill('孙师傅')
  await tap(phone.window, '保存')
  await expect(button(phone.screen, /^发货方式/)).toContainText('送车')
  await tap(phone.screen, '收款')
  await expect(moneyField(phone, '本次收款')).toHaveValue('¥82.10')
  await tap(phone.window, '确认收款')
  await expectFigure(phone, '期末欠款', '¥0.00')
}

async function driverHandsOver(phone: App) {
  await openFunction(phone, '交接班')
  await tap(phone.screen, '去交班')
  await tap(phone.screen, '确定交班')
  await expect(phone.screen).toContainText('已交班')
}

/**
 * Rounding to two places also hides the tiny errors of floating-point sums. Thousands get a comma,
 * so 1234.5 becomes ¥1,234.50.
 */
const yuan = (amount: number) =>
  `¥${amount.toLocaleString('en', { minimumFractionDigits: 2, maximumFractionDigits: 2 })}`

/** What the day comes to, by hand. `had` is what lay in the accounts in the morning. */
function workOut(had: { cash: number; wechat: number }) {
  // To the neighbour, the last six, and from the van. One tissue came back.
  const sold = { chips: 1 + 6 + 2, tissue: 4 + 1 - 1, apples: 2.5 }
  // The pieces are 9 + 4 + 2.5 = 15.5. Sales come to 58.50 + 75.60 + 14.50 = 148.60 and costs to
  // 94.80, which leaves a profit of 53.80 and a rate of 36.20%.
  const number = sold.chips + sold.tissue + sold.apples
  const sales = { chips: sold.chips * 6.5, tissue: sold.tissue * 18.9, apples: sold.apples * 5.8 }
  const costs = sold.chips * 4.2 + sold.tissue * 12 + sold.apples * 3.6
  const total = sales.chips + sales.tissue + sales.apples
  const profit = total - costs
  const rate = `${((profit / total) * 100).toFixed(2)}%`

  // Cash taken is 240.00 + 82.10 + 53.50 = 375.60. Less the refund of 18.90 and with 300 by
  // WeChat, 656.70 is received. This is not the same as `total`, since it includes old debts paid
  // and leaves out the van's sale on credit.
  const [forAnOrder, onDelivery, overTheCounter] = [240, 6.5 + 4 * 18.9, 6 * 6.5 + 2.5 * 5.8]
  const takenInCash = forAnOrder + onDelivery + overTheCounter
  const [refunded, byWeChat] = [18.9, 300]
  const inCash = takenInCash - refunded
  const received = inCash + byWeChat
  // The van's sale was not paid for, so it joins the old debt: 800 - 300 - 240 + 31.90 = 291.90.
  const owed = 800 - byWeChat - forAnOrder + (2 * 6.5 + 18.9)

  // The keys of `screens` are the names by which the test opens each function. `home` is compared
  // item by item, so its order must be that of the home screen. The 4 sales are the neighbour's
  // order, two over the counter and one from the van; the return is not among them.
  return {
    home: [yuan(total), yuan(received), yuan(profit), `${number}`],
    screens: {
      库存查询: `原味薯片 | ${FOUND.chips - sold.chips}袋 | 抽纸 | ${FOUND.tissue - sold.tissue}提
        | 红富士苹果 | ${48.5 - sold.apples}斤`,
      客户对账: `${corner.clientName} | ${yuan(owed)}`,
      资金流水: `收入 ${yuan(takenInCash + byWeChat)} | 支出 ${yuan(refunded)} | 结余 + ${yuan(received)}
        | 现金 | + ${yuan(inCash)} | 当前余额 ${yuan(had.cash + inCash)}
        | 微信收款 | + ${yuan(byWeChat)} | 当前余额 ${yuan(had.wechat + byWeChat)}`,
      车次对账: `接班金额 ${yuan(5 * 6.5 + 4 * 18.9)} | 销售金额 ${yuan(2 * 6.5 + 18.9)}
        | 交班金额 ${yuan(3 * 6.5 + 3 * 18.9)} | 抽纸 | 接班 4 | 销售 1 | 交班 3
        | 原味薯片 | 接班 5 | 销售 2 | 交班 3`,
      经营概况: `销售额 ${yuan(total)} | 销售单数 4 | 销量 ${number}`,
      经营统计: `净收入 ${yuan(received)} | 销售额 ${yuan(total)} | 成本 ${yuan(costs)}
        | 毛利 ${yuan(profit)} | 毛利率 ${rate} | 售出金额 ${yuan(total + refunded)}
        | 退货金额 ${yuan(refunded)}`,
      销售报表: `销售额 ${yuan(total)} | 数量 ${number} | 毛利 ${yuan(profit)} | 抽纸
        | ${yuan(sales.tissue)} | 原味薯片 | ${yuan(sales.chips)} | 红富士苹果 | ${yuan(sales.apples)}`,
    },
  }
}

test('four people share a shop for a day, and at night every figure is as worked out by hand', async ({
  app: phone,
  addDevice,
}) => {
  test.setTimeout(180_000)
  const db = phone.shops.web
  prepareShop(db)
  // Read after prepareShop and before anyone signs in, so the balances hold nothing of the day
  // itself.
  const had = { cash: accountBalance(db, cash.id), wechat: accountBalance(db, wechat.id) }
  const tablet = await addDevice({ width: 820, height: 1180 })
  const till = await addDevice()
  const terminal = await addDevice({ width: 360, height: 640 })
  const van = await addDevice()
  await asHandheld(terminal)
  await Promise.all([
    phone.signIn('owner'),
    tablet.signIn('owner'),
    till.signIn('salesperson'),
    terminal.signIn('keeper'),
    van.signIn(DRIVER),
  ])

  await Promise.all([
    ownerSellsOnCredit(phone).then(() => ownerReceives(tablet)),
    cashierTakesOneBack(till),
    keeperCountsOffline(terminal).then(() => keeperLoadsVan(terminal)),
    driverReceivesForAnOrder(van),
  ])

  const calls = afternoonCalls()
  await Promise.all([
    ownerTakesChipsOff(tablet, calls),
    cashierAddsTissue(till, calls),
    keeperPicks(terminal, calls),
    driverSellsFromVan(van),
  ])

  await Promise.all([
    sellLastChips(phone),
    sellLastChips(till, () => weighApples(till)),
    driverDeliversAndCollects(van).then(() => driverHandsOver(van)),
  ])

  const { home, screens } = workOut(had)
  await openOrderOf(tablet, neighbour)
  await expectShown(tablet, '¥82.10 | 1袋 | 4提 | 发货方式 送车')
  for (const [name, figures] of Object.entries(screens)) {
    await openFunction(tablet, name)
    await expectShown(tablet, figures, name)
  }
  await goHome(phone)
  const figures = phone.screen.getByRole('region', { name: '经营数据' }).getByRole('definition')
  await expect(figures).toHaveText(home)
})
