/*
 * Checks the windows in which an order line is edited: its figures and remark, units, specs,
 * batches and serial numbers. Tests reach such a window through the picker, by scanning a code
 * that several goods share, or from a line on the order, and type figures on the on-screen keypad.
 * Results are read from the window's total, from the order beneath and, for a completed sale, from
 * the shop's database. Prices, stock and serial numbers come from the fixed seed data, so the
 * expected sums depend on it.
 */
import type { Locator } from '@playwright/test'
import { CLIENTS, MILK_BATCHES, SPEAKER_SERIAL_NOS } from '../../backend/books/seed/fixed'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { fixedOrderSn } from '../../backend/sales/seed/fixedSales'
import type { ScreenParams } from '../../src/foundation/platform/screens'
import type { App } from '../support/app'
import { button, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { textsCutThrough, useLargeText } from '../support/largeText'
import { expect, test } from '../support/test'

const { candle, chips, giftBox, milk, shirt, speaker, tissue, water } = GOODS

const line = (app: App, name: string | RegExp) => app.window.getByRole('region', { name })
const total = (app: App) => app.window.getByRole('status', { name: '合计' })

/**
 * Only the field is looked up inside the given part; the keys are searched in the whole window,
 * where the keypad appears. A string is walked character by character, so '50' taps 5 and then 0,
 * while a named key such as 清除 must come in an array.
 */
async function type(app: App, within: Locator, field: string | RegExp, digits: Iterable<string>) {
  await tap(within, field)
  for (const key of digits) await tap(app.window, key)
  await tap(app.window, '确定')
}

async function openOrder(app: App, params: ScreenParams['eventmenu.saleEdit'] = {}) {
  await app.signIn()
  await app.open('eventmenu.saleEdit', params)
  await expect(button(app.screen, '添加商品')).toBeVisible()
}

/**
 * Expects the picker to be open already. It clicks the name and not a button of the row, because
 * that opens the goods' own window.
 */
async function openFromPicker(app: App, name: string) {
  await app.window.getByRole('searchbox').fill(name)
  await app.window.getByRole('listitem').filter({ hasText: name }).getByText(name).click()
}

async function openGoods(app: App, { name }: { name: string }) {
  await tap(app.screen, '添加商品')
  await openFromPicker(app, name)
}

test('the four figures of a line follow each other, and a gift has none', async ({ app }) => {
  await openOrder(app)
  await openGoods(app, tissue)
  const only = line(app, '数量')
  await type(app, only, '数量', '3')
  await type(app, only, '折扣', '50')
  // Tissue costs 18.90, so 50% gives 9.45, which is under the lowest price of 15.00 and brings up
  // the warning.
  await expect(button(only, '折后价')).toContainText('¥9.45')
  await expect(only).toContainText('折后价低于最低限价')
  await type(app, only, '折后金额', '100')
  // 100 over 3 pieces is 33.33 each after rounding, and 3 × 33.33 is 99.99. The typed amount is
  // therefore not the one that stands.
  await expect(total(app)).toHaveText(/¥99\.99\s*合计数量 3/)
  await tap(only, '选择折后价')
  await tap(app.window, /最低售价/)
  // Choosing the lowest price sets 15.00 a piece, and three of them make 45.00.
  await expect(total(app)).toContainText('¥45.00')

  await tap(only, /^备注/)
  await tap(app.window, '带入商品备注')
  await expect(app.toast).toHaveText('此商品暂无备注')
  await app.window.getByRole('textbox').fill('要无香的')
  await tap(app.window, '确定')
  await expect(only).toContainText('要无香的')
  await tap(only, '设为赠品')
  await tap(only, '销售价')
  await expect(app.toast).toHaveText('商品已标记为赠品，不支持编辑价格')
  await expect(total(app)).toContainText('¥0.00')
})

test('an emptied figure counts as 0, and an emptied discount as none', async ({ app }) => {
  await openOrder(app)
  await openGoods(app, tissue)
  const only = line(app, '数量')
  await type(app, only, '数量', '3')
  await type(app, only, '折扣', '50')
  await tap(only, '折扣')
  await tap(app.window, '清除')
  // The keypad is worked by hand here to see that clearing shows 100, meaning no discount, before
  // anything is confirmed. Price and quantity fall to 0 instead.
  await expect(app.window.locator('output')).toHaveText('100')
  await tap(app.window, '确定')
  await expect(button(only, '折扣')).toContainText('100%')
  await type(app, only, '销售价', ['清除'])
  await expect(button(only, '销售价')).toContainText('¥0.00')
  await type(app, only, '数量', ['清除'])
  await expect(button(only, '数量')).toHaveText('0')
})

test('with large text on a narrow phone, a keypad still tells goods and figure, and can be confirmed', async ({
  app,
  page,
}) => {
  await page.setViewportSize({ width: 360, height: 640 })
  await useLargeText(app)
  await openOrder(app)
  await openGoods(app, giftBox)
  await tap(line(app, '数量'), '数量')
  // The long name loses its middle and not its end, so that the unit and the figure being typed
  // stay readable.
  await expect(app.window).toContainText('好味来 …享送礼盒装（盒）数量')
  expect(await textsCutThrough(app.window)).toEqual([])
  // A ratio of 1 demands that the whole button is in view; by default a sliver would be enough.
  await expect(button(app.window, '确定')).toBeInViewport({ ratio: 1 })
})

test("a total is spread over the units, each with the client's prices to choose", async ({
  app,
}) => {
  const { id, clientName } = CLIENTS.debtor
  await openOrder(app, { saleClient: { val: id, text: clientName } })
  await openGoods(app, water)
  await type(app, app.window, /^总数量/, '50')
  await expect(button(line(app, '箱'), '数量')).toHaveText('2')
  // 50 is split into 2 boxes of 24 and 2 single pieces, which is why the quantity reads 4.
  await expect(total(app)).toHaveText(/¥83\.60\s*合计数量 4/)
  await tap(line(app, '箱'), /^箱/)
  await tap(line(app, '箱'), '选择销售价')
  await expect(button(app.window, /上次售价/)).toContainText('¥40.00')
  await tap(app.window, /客户分类价/)
  // The total rises from 83.60 to 85.60, which is 1.00 more for each of the two boxes.
  await expect(total(app)).toContainText('¥85.60')
})

test('without the right, a salesperson sees the figures but changes none', async ({ app }) => {
  // Signs in directly because openOrder takes no role.
  await app.signIn('salesperson')
  await app.open('eventmenu.saleEdit', {})
  await openGoods(app, tissue)
  for (const figure of ['销售价', '折扣', '折后价', '折后金额']) {
    await expect(button(line(app, '数量'), figure)).toBeDisabled()
  }
  await expect(button(app.window, /^选择(销售|折后)价/)).toHaveCount(0)
})

test('nothing takes a line below what is stored out', async ({ app }) => {
  await openOrder(app, { ordersSn: fixedOrderSn(app.shops.web, 'partlyOut'), isOrderEdit: true })
  await openGoods(app, candle)
  await type(app, line(app, '盒（'), '数量', '3')
  await app.answer('该商品已出库，修改后的数量不能小于已出库数量')
  // A total is spread over the units again, so even a large one like 100 can leave the box line
  // under what was stored out. Both refusals must leave the 10 boxes as they were.
  await type(app, app.window, /^总数量/, '100')
  await app.answer('该商品已出库，修改后的数量不能小于已出库数量')
  await expect(button(line(app, '盒（'), '数量')).toHaveText('10')
})

test('specs are picked size by size or all at once, and are there on return', async ({ app }) => {
  await openOrder(app)
  await tap(app.screen, '添加商品')
  await tap(app.window, '按商品')
  await app.window.getByRole('searchbox').fill(shirt.name)
  await expect(app.window.getByRole('listitem')).toHaveCount(1)
  await app.loseNextRequest('getSpuDetail.ac')
  await openFromPicker(app, shirt.name)
  await tap(app.window, /重试|重新加载/)
  // Anchored patterns are needed for sizes: a plain string matches part of a name, so L would also
  // find a size such as XL.
  await tap(line(app, /^M$/), '增加')
  await type(app, line(app, /^M$/), '销售价', '50')
  await tap(app.window, '蓝色')
  await tap(app.window, '全部 +1')
  // One red M at the typed 50.00 plus three blue sizes at 59.00 is 50 + 177 = 227. The typed price
  // belongs to the red M alone.
  await expect(total(app)).toHaveText(/¥227\.00\s*合计数量 4/)
  await tap(app.window, /^统一备注/)
  await app.window.getByRole('textbox').fill('印字')
  await tap(app.window, '确定')
  await expect(line(app, /^L$/)).toContainText('印字')
  await tap(line(app, /^L$/), /^L/)
  await tap(line(app, /^L$/), /^备注/)
  await app.window.getByRole('textbox').fill('印大字')
  await tap(app.window, '确定')
  // Confirming the common remark again without a change must not overwrite the remark that L was
  // given for itself.
  await tap(app.window, /^统一备注/)
  await tap(app.window, '确定')
  await expect(line(app, /^L$/)).toContainText('印大字')
  await app.pressBack()

  await openFromPicker(app, shirt.name)
  await expect(line(app, '颜色').getByRole('button')).toHaveText([/红色\s*1/, /蓝色\s*3/])
  await expect(button(line(app, /^M$/), '销售价')).toHaveText('¥50.00')

  await tap(app.window, '查看商品')
  await expect(app.screen.getByRole('textbox', { name: '商品名称' })).toHaveValue(shirt.name)
  // The save really reaches the server, and the price is changed between its answer and the app's
  // receipt of it. Any earlier, the save could write over the 62; any later, the app might already
  // have read the old price.
  await app.page.route(/spuUpdate\.ac/, async (route) => {
    const response = await route.fetch()
    app.shops.web.run('UPDATE goodsUnits SET salePrice = 62 WHERE goodsId = ?', shirt.skuIds[0])
    await route.fulfill({ response })
  })
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.saleEdit')
  await expect(button(line(app, /^S$/), '销售价')).toHaveText('¥62.00')
  // The new goods price reaches S, but M keeps the 50.00 that was typed by hand.
  await expect(button(line(app, /^M$/), '销售价')).toHaveText('¥50.00')
})

test('a code of several goods asks which, and cancelling takes the choice back', async ({
  app,
}) => {
  const sql = 'UPDATE goodsUnits SET barCode = ? WHERE main = 1 AND goodsId IN (?, ?, ?, ?)'
  // One code now belongs to chips, water and two of the shirt's SKUs; the four placeholders need
  // exactly four ids.
  app.shops.web.run(sql, '20240001', chips.id, water.id, ...shirt.skuIds.slice(0, 2))
  await openOrder(app)
  await scanWithGun(app.page, '20240001')
  await tap(line(app, chips.name), '增加')
  await expect(total(app)).toContainText('¥6.50')
  await tap(app.window, '取消')
  await expect(app.screen).toContainText('还没有商品')

  await scanWithGun(app.page, '20240001')
  await tap(app.window, '按规格')
  await tap(app.window, shirt.name)
  await tap(app.window, '全部 +1')
  await app.pressBack()
  // Adding one of everything gives two shirt lines, one for each SKU that carries the code. Going
  // back keeps the choice, whereas cancelling above dropped it.
  await expect(app.screen.getByRole('group', { name: shirt.name })).toHaveCount(2)

  await scanWithGun(app.page, '20240001')
  // The button offers the other view, so its presence shows that the window reopened in the spec
  // view used last.
  await expect(button(app.window, '按列表')).toBeVisible()
})

test('the chosen batch and serial numbers are the ones that are sold', async ({ app }) => {
  const [first = '', second = '', third = ''] = SPEAKER_SERIAL_NOS
  await openOrder(app)
  await openGoods(app, milk)
  await tap(line(app, '数量'), '增加')
  await expect(button(app.window, /^批次/)).toContainText(MILK_BATCHES.old.batchSn)
  await tap(app.window, /^批次/)
  await expect(app.window.getByRole('radio')).toHaveText([/MY2401\s*临期\s*库存 40盒/, /MY2402/])
  await app.window.getByRole('radio', { name: MILK_BATCHES.fresh.batchSn }).click()
  await expect(button(app.window, /^批次/)).toContainText(MILK_BATCHES.fresh.batchSn)
  await tap(app.window, '确定')

  await openFromPicker(app, speaker.name)
  await type(app, line(app, '数量'), '数量', '2')
  await tap(app.window, /^序列号/)
  await app.window.getByRole('checkbox', { name: first }).click()
  await scanWithGun(app.page, 'MD000000')
  await expect(app.toast).toHaveText('找不到该序列号')
  await scanWithGun(app.page, second, second)
  await expect(app.toast).toHaveText(`已选择序列号${second}`)
  // The third number is taken in despite the message, which leaves three chosen for a quantity of
  // 2. Confirming is therefore refused until the first is unticked, and the second and third are
  // the ones sold.
  await scanWithGun(app.page, third)
  await expect(app.toast).toHaveText('选择的序列号数量不能超过销售数量')
  await tap(app.window, '确定')
  await app.answer('选择的序列号数量不符合要求')
  await app.window.getByRole('checkbox', { name: first }).click()
  await app.pressBack()
  await app.answer('修改的内容还未保存', '继续编辑')
  await tap(app.window, '确定')
  await expect(button(app.window, /^序列号/)).toContainText('已选 2/2')
  await tap(app.window, '确定')
  await tap(app.window, '选好了')
  await tap(app.screen, '出售')

  const db = app.shops.web
  const left = 'SELECT group_concat(serialNo) FROM serialNoStock WHERE goodsId = ?'
  // Polls because the sale is stored some time after the tap. The first number is still in stock,
  // since it was unticked before confirming.
  await expect.poll(() => db.value(left, speaker.id)).toBe('MD880001,MD880004,MD880005')
  expect(db.value('SELECT number FROM batchStock WHERE batchId = ?', MILK_BATCHES.fresh.id)).toBe(
    199,
  )

  await app.expectState('eventmenu.saleDetail')
  await tap(app.screen, /序列号/)
  await expect(app.window).toContainText(new RegExp(`2台 · 总仓\\s*${second}\\s*${third}`))
})

test('a split line takes a batch of its own', async ({ app }) => {
  await openOrder(app)
  await scanWithGun(app.page, milk.barCode, milk.barCode, milk.barCode)
  // The locator is evaluated afresh at each use, so after the split last() means the new line.
  const lines = app.screen.getByRole('group', { name: milk.name })
  await expect(button(lines, '数量')).toHaveText('3')
  await expect(lines).toContainText('MY2401')
  await tap(lines, '商品操作')
  await tap(app.window, '拆分一行')
  await tap(lines.last(), /MY2401/)
  await app.window.getByRole('radio', { name: 'MY2402' }).click()
  await tap(app.window, '确定')
  await expect(lines).toHaveText([/MY2401/, /MY2402/])

  await tap(lines.last(), /MY2402/)
  await app.window.getByRole('switch', { name: '各行使用同一批次' }).click()
  await tap(app.window, '确定')
  // With the switch on, the batch chosen in the last line is applied to the first one as well,
  // which had kept MY2401 until then.
  await expect(lines).toHaveText([/MY2402/, /MY2402/])
})

test("another warehouse takes the old one's serial numbers off the lines", async ({ app }) => {
  await openOrder(app)
  await openGoods(app, speaker)
  await tap(line(app, '数量'), '增加')
  await tap(app.window, /^序列号/)
  await app.window.getByRole('checkbox').first().click()
  await tap(app.window, '确定')
  await expect(button(app.window, /^序列号/)).toContainText('已选 1/1')
  await tap(app.window, '确定')
  await tap(app.window, '选好了')
  await expect(app.screen).toContainText('序列号 1/1')

  await tap(app.screen, /仓库/)
  await app.window.getByRole('radio', { name: '城南仓' }).click()
  // The line and its quantity of 1 survive the change of warehouse; only the chosen number is
  // dropped, so the count falls from 1/1 to 0/1.
  await expect(app.screen).toContainText('序列号 0/1')
})
