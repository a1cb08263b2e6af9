/*
 * Drives the app from a recognised paper to the purchase that comes of it: a paper is picked in
 * the framed page, its columns are bound or taken as recognised, its lines are linked to goods,
 * and the result is saved. takePaper stops where the columns are settled; openPaper signs in and
 * goes on to the list of goods. The cases then check what the screen says and, for goods,
 * purchases and stock, what the shop's database holds. Rights are cut before signing in.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { readStock } from '../../backend/books/stock'
import { STOREHOUSES } from '../../backend/books/seed/fixed'
import { STATE } from '../../backend/books/types'
import { ACCOUNTS } from '../../backend/session/accounts'
import { grantOnly } from '../../backend/session/rights'
import { SUPPLIERS } from '../../backend/suppliers/seed'
import { ALL_RIGHTS, type Right } from '../../src/foundation/core/constants/rights'
import type { App } from '../support/app'
import { button, choose, field, tap } from '../support/controls'
import { choosePictures } from '../support/devices'
import { expectPayable, PURCHASE_SAVE_PATH, watchPurchases } from '../support/purchase'
import { expect, test } from '../support/test'

const { tissue, chips, unused: kite } = GOODS
const item = (app: App, name: string) => app.screen.getByRole('region', { name })
const sums = (app: App) => app.screen.getByRole('status')

/**
 * Needs somebody signed in already, which is why the cases that call it directly sign in first.
 */
async function takePaper(app: App, title: string) {
  await app.open('eventmenu.aiScanStoreInOrder')
  await app.screen.frameLocator('iframe').getByRole('button', { name: title }).click()
  await app.expectState('eventmenu.aiScanStoreInOrderRuler')
}

async function openPaper(app: App, title: string) {
  await app.signIn()
  await takePaper(app, title)
  await tap(app.screen, '下一步')
  await app.expectState('eventmenu.aiScanStoreInOrderDetails')
}

async function chooseSupplier(app: App) {
  // Matched by how it begins, as the button's text goes on with the supplier's name once one is
  // chosen.
  await tap(app.screen, /^供应商/)
  await choose(app, SUPPLIERS.regular.supplierName)
}

test('a paper becomes a purchase, with a link by hand, and its goods come into stock', async ({
  app,
}) => {
  await openPaper(app, '已有商品')
  // 168.00 of this belongs to the chips, as unticking them leaves 356.80. The tissue adds nothing
  // while its quantity is 0.
  await expect(sums(app)).toContainText('¥524.80')

  // The paper's "约5" is no quantity.
  await tap(app.screen, '生成采购单')
  // A text that is no clean number is read as 0, and one such line holds up the whole paper until
  // it is corrected or unticked.
  await expect(app.toast).toContainText(`【${tissue.name}】数量不可为0`)
  // The tissue is linked to a line of its own already, so linking the chips' line to it as well
  // has to be refused.
  await tap(item(app, chips.name), '更换关联')
  await tap(app.window, '换一个商品')
  await choose(app, tissue.name)
  await expect(app.toast).toHaveText('已被其他商品关联，不可重复关联')
  await app.pressBack()
  await app.screen.getByRole('checkbox', { name: `导入${chips.name}` }).click()
  await expect(sums(app)).toContainText('¥356.80')
  // A virtual list keeps just the rows near the visible part in the page, so the tissue's box has
  // to be scrolled to before it can be ticked. For the same reason the list goes back to the top
  // before the supplier is chosen.
  await app.screen.locator('.virtual-list').evaluate((list) => list.scrollTo(0, list.scrollHeight))
  await app.screen.getByRole('checkbox', { name: `导入${tissue.name}` }).click()
  // The sum of money does not change here, as the tissue stood at 0; what changes is the count of
  // goods.
  await expect(sums(app)).toContainText('2种，共17')

  await tap(app.screen, '生成采购单')
  await expect(app.toast).toHaveText('请选择供应商！')
  await app.screen.locator('.virtual-list').evaluate((list) => list.scrollTo(0, 0))
  await chooseSupplier(app)
  await tap(app.screen, '生成采购单')
  await app.answer('是否前往确认', '前往采购')
  await app.expectState('eventmenu.purchaseEdit')
  await expectPayable(app, '356.80')
  // A function, so that the stock is read anew at each call: still 0 while the purchase is a
  // draft, and 5 once it is booked.
  const stock = () => readStock(app.shops.web, [kite.id], STOREHOUSES.main.id)(kite.id).number
  expect(stock()).toBe(0)
  await tap(app.screen, '采购')
  await app.expectState('eventmenu.purchaseDetail')
  expect(stock()).toBe(5)
})

test('only the framed page is heard, and a paper without column names cannot be bound', async ({
  app,
}) => {
  await app.signIn()
  await app.open('eventmenu.aiScanStoreInOrder')
  const page = app.screen.frameLocator('iframe')
  await expect(page.getByRole('heading', { name: '示例单据，未识别任何照片' })).toBeVisible()
  // This message comes from the app's own window and not from the frame. The short wait lets it be
  // delivered first; without it the next check could pass before the app had heard anything.
  await app.page.evaluate(async () => {
    window.postMessage({ actionType: 'importResult', object: {} }, location.origin)
    await new Promise((resolve) => setTimeout(resolve))
  })
  await app.expectState('eventmenu.aiScanStoreInOrder')

  await page.getByRole('button', { name: '没有列名' }).click()
  await expect(app.toast).toContainText('当前识别数据无法设置规则')
  // The switch is pressed but has to stay on, since a paper without column names leaves nothing to
  // bind.
  await app.screen.getByRole('switch', { name: '使用默认识别结果' }).click()
  await expect(app.screen.getByRole('switch')).toBeChecked()
})

test('who may store no purchase is told before a paper is matched', async ({ app }) => {
  // The owner keeps the right 'purchase' alone, which does not do for this: the refusal comes on
  // picking the paper, and the app stays where it was.
  grantOnly(app.shops.web, ACCOUNTS.owner.id, ['purchase'])
  await app.signIn()
  await app.open('eventmenu.aiScanStoreInOrder')
  await app.screen.frameLocator('iframe').getByRole('button', { name: '已有商品' }).click()
  await app.answer('权限不足')
  await app.expectState('eventmenu.aiScanStoreInOrder')
})

test('goods that are made while linking stand once in the list, and are chosen', async ({
  app,
}) => {
  await openPaper(app, '已有商品')
  await tap(item(app, chips.name), '更换关联')
  await tap(app.window, '换一个商品')
  // The word searched for also fits the goods made next, so they could turn up twice: once as
  // found and once as just made. The count of 1 rules that out.
  await app.window.getByRole('searchbox').fill('海苔')
  await tap(app.window, '新增商品')
  await field(app.screen, '商品名称').fill('海苔薯片')
  await tap(app.screen, '保存')
  const found = app.window.getByRole('radio', { name: '选择海苔薯片' })
  await expect(found).toBeChecked()
  await expect(found).toHaveCount(1)
})

test('who is not told what goods cost, nor changes it, buys what is on a paper at their own prices', async ({
  app,
}) => {
  // Without the first right prices stay hidden; without the second they cannot be changed.
  const hidden: Right[] = ['goodsManPurchasePrice', 'purchaseOrderChangePriceByUnitPrice']
  const rights = ALL_RIGHTS.filter((right) => !hidden.includes(right))
  grantOnly(app.shops.web, ACCOUNTS.owner.id, rights)
  const purchases = watchPurchases(app)
  await openPaper(app, '已有商品')
  // The price field is empty and the sum is a dash, so neither gives the cost away.
  await expect(field(app.screen, '拿货价').first()).toHaveValue('')
  await expect(sums(app)).toContainText('合计 —')
  await app.screen.getByRole('checkbox', { name: `导入${tissue.name}` }).click()
  await chooseSupplier(app)
  await tap(app.screen, '生成采购单')
  await app.answer('是否前往确认', '稍后查看')
  // The same 524.80 that the first case shows for this paper, so the hidden prices still reach the
  // purchase and are not saved as 0.
  expect(purchases()).toMatchObject([{ needAmount: -524.8 }])
})

test('what comes in and what goes back are two drafts', async ({ app }) => {
  const purchases = watchPurchases(app)
  await openPaper(app, '含退货')
  await field(app.screen, '拿货价').first().fill('12.5')
  await field(app.screen, '拿货价').last().fill('12.5')
  // 75.00 that come in less 25.00 that go back.
  await expect(sums(app)).toContainText('¥50.00')
  await chooseSupplier(app)
  await tap(app.screen, '生成采购单')
  await app.answer(/采购单草稿 CG\d+和采购退货单草稿 CT\d+/, '稍后查看')
  // The signs are opposite: a purchase counts as negative, and what goes back to the supplier as
  // positive.
  expect(purchases()).toMatchObject([
    { kind: 'purchase', state: STATE.draft, needAmount: -75 },
    { kind: 'purchaseReturn', state: STATE.draft, needAmount: 25 },
  ])
  // The way on leads to the purchase and not to the return, so 75.00 is shown and not the 50.00 of
  // both.
  await tap(app.screen, '前往采购')
  await expectPayable(app, '75.00')
})

test('new goods and their purchase exist once, however often the save was cut off', async ({
  app,
}) => {
  const purchases = watchPurchases(app)
  // Asked of the database by name, so goods that a second try made again would show up as a second
  // row.
  const created = () =>
    app.shops.web.all(`SELECT factoryPrice, unit, imgUrl FROM goods WHERE name = '竹编收纳篮'`)
  await openPaper(app, '新商品')
  const basket = app.screen.getByRole('region', { name: '竹编收纳篮' })
  await choosePictures(app.page, async () => {
    await tap(basket, '添加图片')
    await choose(app, '从相册中选择')
  })
  await expect(button(app.screen, '图片1主图')).toBeVisible()
  await field(app.screen, '拿货价').first().fill('13')
  // This line lacks details that new goods need, so ticking it brings a message instead of a
  // choice.
  await app.screen.getByRole('checkbox', { name: '导入扎' }).click()
  await app.answer('新商品需要维护商品信息后才可选择导入', '确认')
  await chooseSupplier(app)

  // Two different losses. The goods are made and just the answer is lost, while the purchase never
  // arrives, so after the first try there is one kind of goods and no purchase.
  await app.loseNextAnswer('/aiInsertGoods.ac')
  await app.loseNextRequest(PURCHASE_SAVE_PATH)
  await tap(app.screen, '生成采购单')
  await expect(app.toast).toContainText('这次没有成功')
  expect([created().length, purchases().length]).toEqual([1, 0])

  // Now the purchase is booked but its answer is lost. The app still has to arrive at the finished
  // purchase, and neither the goods nor the purchase may be there twice.
  await app.loseNextAnswer(PURCHASE_SAVE_PATH)
  await tap(app.screen, '生成采购单')
  await app.answer('是否前往确认', '前往采购')
  await expectPayable(app, '130.00')
  expect(created()).toMatchObject([{ factoryPrice: 13, unit: '个', imgUrl: /./ }])
  expect(purchases()).toHaveLength(1)
})

test('the goods list shows new goods of a paper, and else is found where it was left', async ({
  app,
}) => {
  const goToTab = (name: string) => tap(app.screen.getByRole('navigation'), name)
  const place = () => app.screen.locator('.virtual-list').evaluate((list) => list.scrollTop)
  // Leaves the goods list scrolled to 1500, imports the paper, comes back and tells where the list
  // stands then.
  async function placeAfter(title: string) {
    await goToTab('商品')
    // The list has to be filled before it can be scrolled that far.
    await app.settle()
    await app.screen.locator('.virtual-list').evaluate((list) => list.scrollTo(0, 1500))
    await goToTab('首页')
    await takePaper(app, title)
    await tap(app.screen, '下一步')
    await chooseSupplier(app)
    await tap(app.screen, '生成采购单')
    await app.answer('是否前往确认', '稍后查看')
    // Going back from the details skips the step of the columns and lands on the choice of papers;
    // the second step leads to the main page.
    await app.pressBack()
    await app.expectState('eventmenu.aiScanStoreInOrder')
    await app.pressBack()
    await app.expectState('eventmenu.main')
    await goToTab('商品')
    await app.settle()
    return place()
  }
  await app.signIn()
  // This paper brings no new goods, so the list keeps its place. The next one does, and the list
  // starts from the top, where the new goods can be seen.
  expect(await placeAfter('含退货')).toBe(1500)
  expect(await placeAfter('新商品')).toBe(0)
  await expect(app.screen).toContainText('竹编收纳篮')
})

test('another way of matching asks before it drops what was entered, and takes nothing for new unasked', async ({
  app,
}) => {
  await openPaper(app, '新商品')
  await tap(app.screen, '按商品名称匹配')
  await choose(app, '按货号匹配')
  // The paper prints no numbers to look for.
  const basket = item(app, '竹编收纳篮')
  // Goods that could not be looked for are marked as unfinished, not as new. They turn new further
  // down, once the user has agreed to match by name.
  await expect(basket).toContainText('待完善')
  await expect(item(app, '晨雾 手工线香')).toContainText('待完善')

  // The locator is looked up again at each use, so it also finds the field after the list has been
  // matched anew.
  const price = field(app.screen, '拿货价').first()
  await price.fill('13')
  const matchByName = async (answer: string) => {
    await tap(app.screen, '按货号匹配')
    await choose(app, '按商品名称匹配')
    await app.answer('已修改的内容将丢失', answer)
  }
  // Declining keeps both the way of matching and the 13 that was typed; agreeing brings back the
  // paper's own 12.5.
  await matchByName('取消')
  await expect(price).toHaveValue('13')
  await matchByName('确定')
  await expect(basket).toContainText('新商品')
  await expect(price).toHaveValue('12.5')
})

test('a column that holds several fields is bound once, and the next paper finds it so', async ({
  app,
}) => {
  await app.signIn()
  await takePaper(app, '多项合在一栏')
  await app.screen.getByRole('switch', { name: '使用默认识别结果' }).click()
  await tap(app.screen, '下一步')
  await expect(app.toast).toHaveText('需存在与"商品名称"绑定的识别字段')

  await button(app.screen, '绑定字段').first().click()
  // Four fields are as many as one column may hold, so the fifth choice is turned down and the
  // four stay.
  for (const name of ['商品名称', '品牌', '规格', '条码']) await choose(app, name)
  await choose(app, '供应商')
  await expect(app.toast).toHaveText('一个识别字段最多关联4个系统字段')
  await tap(app.window, '确定')
  await tap(app.screen, '下一步')
  await expect(app.toast).toContainText('请选择"商品信息"字段中"商品名称"的间隔符号')
  // Four fields in one column need three separators, one after each but the last. Without them the
  // step is refused.
  for (const name of ['商品名称', '品牌', '规格']) {
    await tap(app.screen, new RegExp(`^${name}后的间隔符号`))
    await choose(app, '自定义')
    await field(app.screen, '自定义符号').last().fill('|')
  }
  // This one splits within the specification, so that 红色/M is read as a colour and a size.
  await tap(app.screen, /^规格之间的间隔符号/)
  await choose(app, '斜杠 /')
  await button(app.screen, '绑定字段').nth(4).click()
  await choose(app, '供应商')
  await tap(app.window, '确定')
  await tap(app.screen, '下一步')
  await app.expectState('eventmenu.aiScanStoreInOrderDetailsNew')
  await expect(app.screen.getByRole('region', { name: '棉麻围裙' })).toBeVisible()
  await expect(app.screen.getByRole('group', { name: '红色/M · 件' })).toBeVisible()

  // The list is left without saving a purchase, yet the binding has been kept: the same paper
  // comes with its separators and, from the column bound to it, its supplier.
  await app.pressBack()
  await app.answer('是否退出')
  await takePaper(app, '多项合在一栏')
  await expect(button(app.screen, /^品牌后的间隔符号/)).toContainText('自定义')
  await tap(app.screen, '下一步')
  const supplier = button(app.screen, /^供应商/)
  await expect(supplier).toContainText(SUPPLIERS.regular.supplierName)

  // Supplier and remark are entered by hand, then the paper is arranged by the rule again. Both
  // entries have to outlast that, although the paper names another supplier.
  await tap(app.screen, /^供应商/)
  await choose(app, SUPPLIERS.plain.supplierName)
  await field(app.screen, '备注').fill('自提')
  await tap(app.screen, '识别规则')
  await tap(app.screen, '按新规则整理')
  await expect(field(app.screen, '备注')).toHaveValue('自提')
  await expect(supplier).toContainText(SUPPLIERS.plain.supplierName)
  await tap(app.screen, '批量编辑')
  await tap(app.window, '批量编辑拿货价')
  await app.dialog.getByRole('textbox').fill('20')
  await app.answer('批量编辑拿货价')
  await expect(sums(app)).toContainText('¥476.00')
  await tap(app.screen, '新增品牌“暖灶”')
  await app.answer('"暖灶"品牌不存在, 是否新增?')
  await expect(app.toast).toHaveText('品牌保存成功！')

  // A second choice takes the category back.
  await tap(app.screen, /^修改信息：棉麻围裙/)
  for (const category of ['日用百货', '请选择']) {
    await tap(app.window, /^分类/)
    await choose(app, '日用百货')
    await expect(button(app.window, /^分类/)).toContainText(category)
  }
  await tap(app.window, '确定')

  // The first 确定 closes the bar codes and the second the goods, so the change counts just after
  // both.
  async function setBlueBarCode(barCode: string) {
    await tap(app.screen, /^修改信息：棉麻围裙/)
    await tap(app.window, /^条码/)
    await field(app.window, '蓝色/M').fill(barCode)
    await tap(app.window, '确定')
    await tap(app.window, '确定')
  }
  // Three codes in turn: one that another line of the paper has, one that goods in the shop have,
  // and a free one. The first two stop the save before anything is booked.
  await setBlueBarCode('6921000000014')
  await tap(app.screen, '生成采购单')
  await app.answer('条码重复：6921000000014')
  await setBlueBarCode(chips.barCode)
  await tap(app.screen, '生成采购单')
  await app.answer(`条码：${chips.barCode}已存在`, '取消')
  await setBlueBarCode('6921000000021')

  await tap(app.screen, '生成采购单')
  await app.answer('是否前往确认', '前往采购')
  await expectPayable(app, '476.00')
  // The pattern takes in the three goods made from this paper, and the order by bar code decides
  // which of them is red, blue and gloves below.
  const sql = `SELECT goods.name, barCode, unit, factoryPrice, brands.name AS brand
    FROM goods JOIN brands ON brands.id = blandId WHERE barCode LIKE '69210000000%' ORDER BY barCode`
  const [red, blue, gloves] = app.shops.web.all(sql)
  expect(red).toMatchObject({ name: '棉麻围裙 红色/M', unit: '件', factoryPrice: 20 })
  expect(blue).toMatchObject({ name: '棉麻围裙 蓝色/M', barCode: '6921000000021' })
  // The batch price of 20 is not expected here: the gloves come in at 18.
  expect(gloves).toMatchObject({ name: '厨房隔热手套 灰色/L', brand: '暖灶', factoryPrice: 18 })
})

test('a paper is booked once, whichever of its two lists is saved first', async ({ app }) => {
  const purchases = watchPurchases(app)
  await app.signIn()
  await takePaper(app, '含退货')
  // Turning off the default recognition leads to the list by the user's own rule, and turning it
  // on again to the other list. The paper thus has two lists open, one behind the other.
  await app.screen.getByRole('switch', { name: '使用默认识别结果' }).click()
  await button(app.screen, '绑定字段').first().click()
  await choose(app, '商品名称')
  await tap(app.window, '确定')
  await tap(app.screen, '下一步')
  await app.expectState('eventmenu.aiScanStoreInOrderDetailsNew')
  await chooseSupplier(app)
  await tap(app.screen, '识别规则')
  await app.screen.getByRole('switch', { name: '使用默认识别结果' }).click()
  await tap(app.screen, '按新规则整理')
  await app.expectState('eventmenu.aiScanStoreInOrderDetails')
  await chooseSupplier(app)
  await tap(app.screen, '生成采购单')
  await app.answer('是否前往确认', '稍后查看')

  // Going back brings up the first list, which still offers to save. The paper itself has been
  // booked by now, so this has to be refused although this list was not saved before.
  await app.pressBack()
  await app.expectState('eventmenu.aiScanStoreInOrderDetailsNew')
  await tap(app.screen, '生成采购单')
  await app.answer('这张单据已经导入过')
  // A purchase and a return.
  expect(purchases()).toHaveLength(2)
})
