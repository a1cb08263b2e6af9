/*
 * Follows money through the app: charges, transfers between accounts, payments to suppliers,
 * receipts from clients and opening amounts. Each test enters amounts as a user does and then
 * compares the screens, often together with balances or row counts read straight from the shop's
 * database. Where an answer is lost or a colleague interferes, the database figure shows whether
 * an amount was booked twice or put back. The small helpers at the top find list rows by their
 * text, count rows and handle pictures.
 */
import { readFile } from 'node:fs/promises'
import { accountBalance } from '../../backend/books/money'
import { CLIENTS, DAY, SETTLEMENT_ACCOUNTS } from '../../backend/books/seed/fixed'
import { readSupplier } from '../../backend/books/suppliers'
import { writeSetting } from '../../backend/frame/settings'
import { SUPPLIERS } from '../../backend/suppliers/seed'
import { readSpreadsheet } from '../../tools/readFiles'
import type { App } from '../support/app'
import { button, choose, field, tap } from '../support/controls'
import { choosePictures } from '../support/devices'
import { DAY_FORMAT, shopDay } from '../support/days'
import { expectFigure, moneyField, openLedger, startReceipt } from '../support/money'
import { enterOnKeypad } from '../support/sale'
import { expect, test } from '../support/test'

const { cash, bank, southCash } = SETTLEMENT_ACCOUNTS

const row = (app: App, text: string) => app.screen.locator('.list-row', { hasText: text })
/**
 * `sql` is the rest of the statement after FROM, so it may be a table name alone or carry a WHERE
 * clause of its own.
 */
const count = (app: App, sql: string) => app.shops.web.value<number>(`SELECT count(*) FROM ${sql}`)

/**
 * `label` is what the button must show once the picture has arrived, such as `1/2` for the first
 * of two allowed. Waiting for it keeps the next step from overtaking the upload.
 */
async function addPicture(app: App, label: string) {
  await tap(app.screen, /^添加图片/)
  await choosePictures(app.page, () => tap(app.window, '从相册中选择'))
  await expect(button(app.screen, `添加图片（${label}）`)).toBeVisible()
}

/**
 * Removes the first picture shown. `label` is the count that remains, so going from two pictures
 * to one expects `1/2`.
 */
async function removePicture(app: App, label: string) {
  await button(app.screen, '删除图片').first().click()
  await app.answer('确定删除这张图片吗？', '删除')
  await expect(button(app.screen, `添加图片（${label}）`)).toBeVisible()
}

test('a charge with a picture is booked once though its answer is lost, and corrected', async ({
  app,
}) => {
  await app.signIn()
  await tap(app.screen, /^资金流水/)
  await app.expectState('eventmenu.accountFinanceList')
  await row(app, southCash.name).click()
  await app.expectState('eventmenu.accountFinanceRecord')
  await tap(app.screen, '记账')
  await enterOnKeypad(app, '0')
  await tap(app.window, '保存')
  await app.answer('金额不允许小于等于0')

  await app.window.getByRole('tab', { name: '支出' }).click()
  await tap(app.window, /^支出金额/)
  // The keys are tapped one by one, so that the amount is left unconfirmed when the window is
  // closed with the back button.
  for (const key of '86.5') await tap(app.window, key)
  // It counts without "确定", too.
  await app.pressBack()
  await tap(app.window, /^账目类型/)
  await choose(app, '房租水电')
  await field(app.window, '备注').fill('十月水费')
  await tap(app.window, /^图片/)
  await addPicture(app, '1/2')
  await app.pressBack()
  // The charge is booked but its answer is lost. The toast must report success all the same,
  // without a second tap on "保存".
  await app.loseNextAnswer('/charge.ac')
  await tap(app.window, '保存')
  await expect(app.toast).toHaveText('记账成功')
  await expect(row(app, '十月水费')).toHaveText(/支出记账.*房租水电.*- ¥86\.50/)
  // A new charge starts with the account type of the last one, which shows once its keypad is
  // cancelled.
  await tap(app.screen, '记账')
  await tap(app.window, '取消')
  await expect(button(app.window, /^账目类型/)).toContainText('房租水电')
  await app.pressBack()

  await row(app, '十月水费').click()
  await expect(button(app.screen, /^图片/)).toContainText('1张')
  // The second correction needs the version that the first has left.
  for (const amount of ['90', '96']) {
    await tap(app.screen, /^支出金额/)
    await enterOnKeypad(app, amount)
    await tap(app.screen, '更新记账单')
    // The account's balance follows the corrected amount: −90, then −96. Were a correction added
    // instead of replacing the charge, the second round would show a larger sum.
    await expect(app.screen).toContainText(`当前余额 ¥- ${amount}.00`)
    await app.settle()
  }
  await tap(app.screen, /^图片/)
  await addPicture(app, '2/2')
  // With both places taken, a further tap must bring the message instead of the choice of a
  // picture.
  await tap(app.screen, /^添加图片/)
  await expect(app.toast).toHaveText('上传图片数量已达到2张')
  await removePicture(app, '1/2')
  expect(count(app, 'documentImages')).toBe(1)

  await app.pressBack()
  await app.expectState('eventmenu.financeRecordDetail')
  await app.pressBack()
  await expectFigure(app, '支出', '¥96.00')
  await app.pressBack()
  await expect(row(app, southCash.name)).toContainText('支出 ¥96.00')
})

test('a transfer shows on both accounts, and is corrected from either row', async ({ app }) => {
  const before = accountBalance(app.shops.web, bank.id)
  await app.signIn()
  await app.open('eventmenu.accountList')
  await tap(app.screen, '转账')
  await tap(app.screen, /^转账金额/)
  await enterOnKeypad(app, '500')
  await tap(app.screen, /^转入账户/)
  await choose(app, cash.name)
  await tap(app.screen, '确认转账')
  // The form already has the cash account as the one that pays, so choosing it as the receiver too
  // is refused and the transfer stays unbooked.
  await app.answer('相同账户不可转账')
  await tap(app.screen, /^转入账户/)
  await choose(app, bank.name)
  await tap(app.screen, /^图片/)
  await addPicture(app, '1/9')
  await app.pressBack()
  await app.loseNextAnswer('/accountTransfer.ac')
  await tap(app.screen, '确认转账')
  await expect(app.toast).toHaveText('转账成功')
  await expect(button(app.screen, /^转账金额/)).toContainText('¥0.00')
  // The answer was lost, yet the bank has gained 500 once and not 1000. `toBeCloseTo` allows for
  // the rounding of floating-point sums.
  expect(accountBalance(app.shops.web, bank.id)).toBeCloseTo(before + 500)

  await app.open('eventmenu.accountFinanceRecord')
  await expect(row(app, '账户转出')).toHaveText(/- ¥500\.00\s*现金/)
  // The charge out was checked in its own row, and the correction starts from the row of the
  // receiving account, so both lead to the same transfer.
  await row(app, '账户转入').click()
  await expect(button(app.screen, /^转出账户/)).toContainText(cash.name)
  await tap(app.screen, /^图片/)
  await addPicture(app, '2/9')
  await removePicture(app, '1/9')
  await app.pressBack()
  await tap(app.screen, /^转入账户/)
  await choose(app, southCash.name)
  await tap(app.screen, '更新转账单')
  await expect(row(app, '账户转入')).toContainText(southCash.name)
  // With the receiver changed to another account, the bank must be back at its first balance, so
  // the 500 has moved and was not booked a second time.
  expect(accountBalance(app.shops.web, bank.id)).toBe(before)
  expect(count(app, 'documentImages')).toBe(1)
})

test('money that is entered in the morning counts today, though its form was open over night', async ({
  app,
  page,
}) => {
  // `open` brings up a form and waits where its fields could still be missing, and `enter` types
  // the amount. They are kept apart because the night passes between them.
  const forms = [
    {
      open: () => app.open('eventmenu.accountTransfer'),
      async enter() {
        await tap(app.screen, /^转账金额/)
        await enterOnKeypad(app, '500')
      },
    },
    {
      async open() {
        await app.open('eventmenu.accountFinanceRecord')
        await tap(app.screen, '记账')
        await expect(button(app.window, '5')).toBeVisible()
      },
      enter: () => enterOnKeypad(app, '8'),
    },
    {
      async open() {
        await openLedger(app, CLIENTS.debtor)
        await startReceipt(app)
        await expect(moneyField(app, '本次收款')).toBeVisible()
      },
      enter: () => moneyField(app, '本次收款').fill('50'),
    },
  ]
  const date = page.locator('.screen--shown').getByRole('button', { name: /^业务日期/ })
  // The page starts a day in the past, so one day forward brings it to the real today. The test
  // itself runs on the real clock, which is why `shopDay()` can serve as the expected date.
  await page.clock.install({ time: Date.now() - DAY })
  await app.signIn()
  for (const { open, enter } of forms) {
    // The previous form has left the page's clock two days further on, so it is set back to
    // yesterday before the next one opens.
    await page.clock.setSystemTime(Date.now() - DAY)
    await open()
    await page.clock.fastForward('24:00:00')
    await enter()
    await expect(date).toContainText(shopDay().format(DAY_FORMAT))
    // A second night passes after the amount was entered. The date must now stay where it is,
    // although the page's clock already shows tomorrow.
    await page.clock.fastForward('24:00:00')
    await expect(date).toContainText(shopDay().format(DAY_FORMAT))
  }
})

test('where prices have no places, money still has its cents, down to the last debt', async ({
  app,
}) => {
  const { id, supplierName } = SUPPLIERS.creditor
  writeSetting(app.shops.web, 'pricePrecision', 0)
  await app.signIn()
  await app.open('eventmenu.accountFinanceRecord')
  await tap(app.screen, '记账')
  await enterOnKeypad(app, '64.5')
  await expect(button(app.window, /^收入金额/)).toContainText('¥64.50')
  await tap(app.window, '保存')
  await row(app, '+ ¥64.50').click()
  await tap(app.screen, /^收入金额/)
  await enterOnKeypad(app, '65.25')
  await tap(app.screen, '更新记账单')
  await app.settle()
  await app.pressBack()
  await expect(row(app, '+ ¥65.25')).toBeVisible()

  await app.open('eventmenu.supplierList')
  await tap(row(app, supplierName), '付款')
  await field(app.window, '本次付款').fill('197.5')
  await tap(app.window, '确认付款')
  // A debt of 200 less 197.5 leaves 2.50, which would be lost if money were rounded to the price's
  // places.
  await expect(row(app, supplierName)).toContainText('¥2.50')

  await app.open('eventmenu.supplierAcc')
  await tap(app.screen, '导出')
  // The wait starts before the tap that sets off the download and is awaited afterwards, so the
  // event cannot slip by in between.
  const downloading = app.page.waitForEvent('download')
  await tap(app.window, /^确定/)
  const { rows } = await readSpreadsheet(await readFile(await (await downloading).path()))
  // The row is found by the supplier's name in its first column, and one of its cells must be
  // exactly `2.50`.
  expect(rows.find(([name]) => name === supplierName)).toContain('2.50')
  await app.pressBack()

  await tap(row(app, supplierName), '付款')
  await tap(app.window, '全部结清')
  await tap(app.window, '确认付款')
  await expect(row(app, supplierName)).not.toContainText('欠供应商款')
  // Read from the database, because a screen that no longer mentions a debt could still hide a
  // remainder of some cents.
  expect(readSupplier(app.shops.web, id).balance).toBe(0)

  const { debtor } = CLIENTS
  await app.open('eventmenu.clientDebtDetail', {
    oppositeSideId: debtor.id,
    clientName: debtor.clientName,
  })
  await tap(app.screen, '收款')
  await tap(app.window, /^核销单据/)
  // Ticks the first open document, so the receipt is set against it. Its 240.00 less 100.50 leaves
  // the 139.50 checked at the end.
  await app.window.getByRole('listitem').first().click()
  await tap(app.window, /^确定/)
  await field(app.window, '本次收款').fill('100.5')
  await tap(app.window, '确认收款')
  await expect(row(app, '- ¥100.50')).toBeVisible()
  await row(app, '应收 ¥240.00').click()
  await expect(app.screen).toContainText('欠款 ¥139.50')
})

test('a remark on a transfer leaves the amount that a colleague has corrected', async ({
  app,
  addDevice,
}) => {
  const before = accountBalance(app.shops.web, bank.id)
  await app.signIn()
  await app.open('eventmenu.accountTransfer')
  await tap(app.screen, /^转账金额/)
  await enterOnKeypad(app, '5000')
  await tap(app.screen, /^转入账户/)
  await choose(app, bank.name)
  await tap(app.screen, '确认转账')
  await expect(app.toast).toHaveText('转账成功')
  const other = await addDevice()
  await other.signIn()
  // Both devices open the transfer while it still stands at 5000, so the second one holds an
  // outdated amount when it saves its remark.
  for (const phone of [app, other]) {
    await phone.open('eventmenu.accountFinanceRecord')
    await row(phone, '账户转出').click()
  }
  await tap(app.screen, /^转账金额/)
  await enterOnKeypad(app, '500')
  await tap(app.screen, '更新转账单')
  await expect(app.toast).toHaveText('更新转账单成功')
  await field(other.screen, '备注').fill('存银行')
  await tap(other.screen, '更新转账单')
  await expect(other.toast).toHaveText('更新转账单成功')
  // 500 and not 5000: saving the remark must not send the old amount back over the correction.
  expect(accountBalance(app.shops.web, bank.id)).toBeCloseTo(before + 500)
})

test('an opening amount keeps its sign, and its row opens nothing', async ({ app }) => {
  const { id: accountId, name: accountName } = southCash
  await app.signIn()
  await app.open('eventmenu.accountFinanceList', {
    toAccountFinanceRecord: { accountId, accountName },
  })
  await tap(app.screen, '期初金额')
  await field(app.window, '期初金额').fill('-12.5')
  await tap(app.window, '保存')
  await expect(app.toast).toHaveText('账户期初金额修改成功')
  // If this tap opened a screen, the back button would lead to the list of entries and not to the
  // accounts, and the last check would not find the balance.
  await row(app, '期初调整').click()
  await app.settle()
  await app.pressBack()
  await expect(row(app, southCash.name)).toContainText('当前余额 - ¥12.50')
})

test("a charge on another shop's account is not corrected", async ({ app }) => {
  // Gives the staff the home shop of `southCash` and takes away the right to edit in other shops.
  // The charge used below belongs to an account elsewhere, so its correction is refused.
  app.shops.web.run('UPDATE staff SET homeStoreId = ?, editOtherComStore = 0', southCash.storeId)
  await app.signIn()
  // The charge is older than the usual range may show, so the list is opened from 20 days back.
  await app.open('eventmenu.accountFinanceRecord', { beginTime: Date.now() - 20 * DAY })
  await app.screen.getByRole('searchbox').fill('上月电费')
  await row(app, '上月电费').click()
  await field(app.screen, '备注').fill('电费')
  await tap(app.screen, '更新记账单')
  await app.answer('不允许修改或更新其他门店结算账户的流水记录')
  // The old remark is still in the database, so the refused correction has changed nothing.
  expect(count(app, `documents WHERE remark = '上月电费'`)).toBe(1)
})

test('a payment by QR code is linked to a client, and counts in her balance', async ({ app }) => {
  const { clientName, id } = CLIENTS.plain
  await app.signIn()
  await app.open('eventmenu.accountFinanceRecord', {
    businessItem: 2,
    businessItemName: '销售收入',
  })
  await tap(app.screen, '今天')
  await choose(app, '昨天')
  await row(app, '[微信在线收款]').click()
  await tap(app.window, '关联客户')
  await app.answer('从而实现客户对账', '知道了')
  await app.window.getByRole('searchbox').fill(clientName)
  await choose(app, clientName)
  await app.answer(`成功关联客户 【${clientName}】`, '查看流水')
  await expectFigure(app, '收入', '¥168.00')
  // The payment has no sale to set it against, so it stands to her credit as a negative balance.
  // The count is 1 only if her balance is exactly −168.
  expect(count(app, `clientBooks WHERE id = ${id} AND balance = -168`)).toBe(1)

  // A payment that is already linked offers to change the client, which leads back to the same
  // search.
  await row(app, clientName).click()
  await tap(app.window, '修改客户')
  await expect(app.window.getByRole('searchbox')).toBeVisible()
})
