/*
 * Walks the goods list and the pages reached from it in a browser, and checks them against the
 * shop's data, which the tests read and change directly through `app.shops.web`. A usual run signs
 * in with `openList`, narrows the list by search or scan, and then taps the row that is left.
 * Stock booked behind an open window and answers dropped on the way show whether a change is made
 * once and with current figures. Settings and faked answers have to be in place before the page
 * that needs them opens.
 */
import { writeSetting } from '../../backend/frame/settings'
import { addVideoFile } from '../../backend/files/videos'
import { STOREHOUSES } from '../../backend/books/seed/fixed'
import { bookOpeningStock, readStock } from '../../backend/books/stock'
import { readSku } from '../../backend/books/catalogue/read'
import { barCodeOf, GOODS, goodsSnOf } from '../../backend/books/catalogue/seed/fixedGoods'
import { PUBLIC_BARCODES } from '../../backend/books/catalogue/seed/publicBarcodes'
import { type AccountName, ACCOUNTS } from '../../backend/session/accounts'
import type { App } from '../support/app'
import { choose, field, tap } from '../support/controls'
import { scanWithGun, showToCamera } from '../support/devices'
import { expect, test } from '../support/test'

const rows = (app: App) => app.screen.locator('.virtual-row')
const row = (app: App, text: string) => rows(app).filter({ hasText: text })
const search = (app: App, words: string) => app.screen.getByRole('searchbox').fill(words)
const stockOf = (app: App, id: number) => readStock(app.shops.web, [id])(id).number

async function openList(app: App, account: AccountName = 'owner') {
  await app.signIn(account)
  await tap(app.screen.getByRole('navigation'), '商品')
  await expect(rows(app).first()).toBeVisible()
}

/**
 * The count check retries until the list has shrunk to one row, and the text check makes sure it
 * isn't left over from an earlier search. Callers then click `rows(app)`, which Playwright refuses
 * if several elements match.
 */
async function findOne(app: App, { goodsSn }: { goodsSn: string }) {
  await search(app, goodsSn)
  await expect(rows(app)).toHaveCount(1)
  await expect(rows(app)).toContainText(goodsSn)
}

/**
 * `menu` is the caption the button has at that moment. It can change, as the sort button goes from
 * 排序 to 货号 ↓.
 */
async function fromMenu(app: App, entry: string, menu = '更多') {
  await tap(app.screen, menu)
  await choose(app, entry)
}

/**
 * Needs the list in ticking mode, where a click on a row adds it to the choice instead of opening
 * the goods. Each scan replaces the rows, so earlier ticks have to outlast that.
 */
async function gatherByScan(app: App, ...goods: { barCode: string; name: string }[]) {
  for (const { barCode, name } of goods) {
    await scanWithGun(app.page, barCode)
    await expect(rows(app)).toHaveCount(1)
    await row(app, name).click()
  }
}

test('goods are found by name, number and scan, and show their stock', async ({ app, page }) => {
  const { water, chips, shirt } = GOODS
  await openList(app)
  await search(app, '天然矿泉')
  // Stock is kept in bottles and a box holds 24, so 50 bottles would read as 2 boxes.
  const boxes = Math.floor(stockOf(app, water.id) / 24)
  await expect(row(app, water.goodsSn)).toContainText(`库存 ${boxes}箱`)
  await expect(row(app, water.goodsSn)).toContainText('¥2.00/瓶')
  await findOne(app, chips)
  await expect(rows(app)).toContainText('采购 ¥4.20')

  // The box still holds the chips' goods number, so nothing matches once only names are searched.
  await fromMenu(app, '名称', '全部')
  await expect(app.screen).toContainText('没有找到商品')
  await tap(app.screen, '扫码')
  await showToCamera(page, barCodeOf(15))
  // The row stands for the whole shirt, but the scan named SKU 15, so the page must open on 蓝色/M
  // and not on the first SKU.
  await row(app, shirt.name).click()
  await expect(app.screen.getByRole('heading', { name: `${shirt.name} 蓝色/M` })).toBeVisible()
  const stock = app.screen.getByRole('region', { name: '库存' })
  await expect(stock).toContainText(`当前库存 ${stockOf(app, 15)}件`)
  await tap(app.screen, '红色/L')
  await expect(app.screen).toContainText(goodsSnOf(13))

  await scanWithGun(page, water.box.barCode)
  await expect(app.screen).toContainText('瓶 / 箱(24瓶)')
  await tap(app.screen, /客户分类价 ¥1.80~43.00/)
  await expect(app.window).toContainText('¥41.00')
})

test('a shop that does without goods numbers sees none', async ({ app }) => {
  const { chips } = GOODS
  writeSetting(app.shops.web, 'showGoodsSn', 0)
  await openList(app)
  await search(app, chips.name)
  await expect(row(app, chips.name)).toContainText('70g')
  await expect(row(app, chips.name)).not.toContainText(chips.goodsSn)
  await row(app, chips.name).click()
  // The page must have arrived and show the name first, because a check that text is absent would
  // pass on an empty page.
  await app.expectState('eventmenu.goodScanMain')
  await expect(app.screen).toContainText(chips.name)
  await expect(app.screen).not.toContainText(chips.goodsSn)
  await tap(app.screen, '打印')
  await expect(row(app, chips.name)).toContainText('库存')
  await expect(row(app, chips.name)).not.toContainText(chips.goodsSn)
})

test('rows without units or figures show less, and nothing wrong', async ({ app, page }) => {
  const bare = [
    { id: 1, goodsSn: 'A1', name: '甲', tradePrice: '3.5', number: 30, specs: null },
    { id: 2, goodsSn: '', name: '乙', tradePrice: null, number: null },
    { id: 3, goodsSn: null, name: '丙' },
  ]
  await page.route(/goodsListJSON/, (route) => route.fulfill({ json: { rows: bare } }))
  await openList(app)
  // An array wants exactly this many rows in this order, and a plain string must be the row's
  // whole text. So 乙 fails if a zero price or an empty stock label turns up beside the name.
  await expect(rows(app)).toHaveText([/甲\s*A1\s*库存 30\s*¥3.50$/, '乙', '丙'])
})

test('stock that is counted on the detail page shows there and in the list', async ({ app }) => {
  const { apples } = GOODS
  // South holds no apples at first, so counting 7 is a gain of 7. The 10 booked meanwhile turn
  // that into a loss of 3, and south ends with the counted 7. The total is therefore the old stock
  // plus 7, not plus 17.
  const total = stockOf(app, apples.id) + 7
  app.shops.web.insert('storehouses', { name: '旧仓', storeId: 1, status: 0 })
  await openList(app)
  await findOne(app, apples)
  await rows(app).click()
  await tap(app.screen, '盘点库存')
  await tap(app.window, '保存')
  await expect(app.window.getByRole('alert')).toHaveText('请输入实际数量')
  await tap(app.window, /^仓库/)
  await expect(app.window).not.toContainText('旧仓')
  await choose(app, STOREHOUSES.south.name)
  await field(app.window, '实际数量').fill('7')
  await expect(app.window).toContainText('盘盈 7斤')
  const come = { goodsId: apples.id, storehouseId: STOREHOUSES.south.id, number: 10 }
  bookOpeningStock(app.shops.web, [come], ACCOUNTS.owner)
  await tap(app.window, '保存')
  await app.answer('盘点前库存现为10斤')
  await expect(app.window).toContainText('盘亏 3斤')
  // Set just before the tap, as it concerns the next answer. The loss must neither show as a
  // failure nor change the total.
  await app.loseNextAnswer('/store.ac')
  await tap(app.window, '保存')
  await expect(app.toast).toHaveText('库存调整成功！')
  await expect(app.screen.getByRole('region', { name: '库存' })).toContainText(`${total}斤`)
  await app.pressBack()
  await expect(rows(app)).toContainText(`库存 ${total}斤`)

  await fromMenu(app, STOREHOUSES.south.name, '仓库')
  await expect(app.window).toContainText(/旧仓\s*已停用/)
  await tap(app.window, /^确定/)
  await expect(rows(app)).toContainText('库存 7斤')
})

test('the strip leads with the video, and a held picture is saved', async ({ app }) => {
  const { id, spuId } = GOODS.chips
  const video = { spuId, goodsId: id, videoId: addVideoFile(app.shops.web, Buffer.from('clip')).id }
  await app.signIn()
  await app.open('eventmenu.goodScanMain', { code: id })
  // `delay` is the time between press and release, so this is a hold of 700 ms, which brings up
  // the menu.
  await app.screen.getByRole('button', { name: '查看图片' }).click({ delay: 700 })
  await choose(app, '保存图片')
  await expect(app.toast).toHaveText('图片已成功保存在相册中')

  app.shops.web.insert('goodsMedia', video)
  await app.open('eventmenu.goodScanMain', { code: id })
  await tap(app.screen, '播放视频')
  await expect(app.window.locator('video')).toHaveAttribute('src', /\/store\/video\//)
})

test('clearing the filters keeps the category', async ({ app }) => {
  await openList(app)
  await fromMenu(app, '酒水饮料', '分类')
  // The chips are in another category, so both filters together leave nothing. Rows coming back
  // show that the words were dropped.
  await search(app, GOODS.chips.name)
  await expect(app.screen).toContainText('没有找到商品')
  await tap(app.screen, '筛选')
  await tap(app.window, '重置')
  await tap(app.window, '确定')
  await expect(rows(app).first()).toBeVisible()
  await expect(app.screen.getByRole('searchbox')).toHaveValue('')
  await expect(app.screen.getByRole('button', { name: '酒水饮料' })).toBeVisible()
})

test('a code that no goods has leads to adding it', async ({ app, page }) => {
  const { barcode, goodName } = PUBLIC_BARCODES.vinegar
  await openList(app)
  await scanWithGun(page, barcode)
  await expect(app.screen).toContainText(goodName)
  await tap(app.screen, '用此条码新增')
  await expect(field(app.screen, '商品名称')).toHaveValue(goodName)
  await tap(app.screen, '保存')
  await expect(row(app, goodName)).toBeVisible()
})

test('a changed price shows in the list, which keeps its place and filters', async ({ app }) => {
  await openList(app)
  await fromMenu(app, '货号', '排序')
  await tap(app.screen, '筛选')
  await tap(app.window, '有图片')
  await tap(app.window, '确定')
  await expect(app.screen.locator('.paged-list[aria-busy=true]')).toHaveCount(0)
  const scroller = app.screen.locator('.virtual-list')
  const place = () => scroller.evaluate((list) => list.scrollTop)
  // The tissue row is in the page only once the list has got that far. The browser limits
  // `scrollTop` to the lowest place there is, which moves down as more rows load, so the step is
  // repeated.
  await expect
    .poll(async () => {
      await scroller.evaluate((list) => (list.scrollTop = list.scrollHeight))
      return row(app, GOODS.tissue.goodsSn).count()
    })
    .toBe(1)
  const placeBefore = await place()

  await row(app, GOODS.tissue.goodsSn).click({ position: { x: 100, y: 20 } })
  await tap(app.screen, '编辑')
  await field(app.screen, '销售价').fill('21.5')
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.goodScanMain')
  await expect(app.screen).toContainText('¥21.50')
  await app.pressBack()
  await expect(row(app, GOODS.tissue.goodsSn)).toContainText('¥21.50')
  // `place` is read once, without retries, so the wait for the new price comes first.
  expect(await place()).toBe(placeBefore)

  await tap(app.screen.getByRole('navigation'), '首页')
  await tap(app.screen.getByRole('navigation'), '商品')
  await expect(app.screen.getByRole('button', { name: '筛选 1' })).toBeVisible()
  await expect(app.screen.getByRole('button', { name: '货号 ↓' })).toBeVisible()
  await expect(row(app, GOODS.tissue.goodsSn)).toBeVisible()
  expect(await place()).toBe(placeBefore)
})

test('several goods are repriced once, although the answer is lost', async ({ app }) => {
  const { chips, water, shirt } = GOODS
  await openList(app)
  await findOne(app, chips)
  // Holding for 1100 ms starts ticking mode with this row ticked, which `gatherByScan` builds on.
  await rows(app).click({ delay: 1100 })
  await expect(app.screen).toContainText('已选 1')
  await gatherByScan(app, water, shirt)
  await tap(app.screen, '改价')
  await tap(app.window, '按原价调整')
  const sale = app.window.getByRole('group', { name: '销售价', exact: true })
  await tap(sale, '加')
  await choose(app, '除')
  await field(sale, '销售价').fill('0.00')
  await tap(app.window, '保存')
  await expect(app.toast).toContainText('数值不能为0')

  // Dividing by 0.5 doubles a price: chips go from 6.50 to 13.00 and a bottle of water from 2.00
  // to 4. Repeating the change after the lost answer would give 26.00 and 8, so the figures below
  // prove it was made once.
  await field(sale, '销售价').fill('0.5')
  await sale.getByRole('checkbox').click()
  await tap(app.window, '保存')
  await app.loseNextAnswer('batchEditGoodsAdjustPriceAndClientItem.ac')
  await app.answer('将对已选商品的价格进行统一修改？', '确认')
  await expect(app.toast).toContainText('已完成批量改价')
  await expect(app.screen).toContainText('已选 0')
  await expect(row(app, shirt.name)).toContainText('¥118.00')
  const waterUnits = readSku(app.shops.web, water.id).goodsUnitList
  expect(waterUnits.map((unit) => unit.salePrice)).toEqual([4, 96])
  await app.pressBack()
  await expect(row(app, chips.name)).toContainText('¥13.00')
})

test('a finger that rests on a row ticks that goods and no other', async ({ app, page }) => {
  await openList(app)
  const box = await row(app, GOODS.water.name).boundingBox()
  const touchPoints = [{ x: 200, y: (box?.y ?? 0) + 20 }]
  const devTools = await page.context().newCDPSession(page)
  // Sent through Chromium's own protocol because the finger must stay down: the tick has to appear
  // before it is lifted. Lifting must not count as a tap that undoes the tick.
  await devTools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints })
  await expect(rows(app).getByRole('checkbox', { checked: true })).toHaveCount(1)
  await devTools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await tap(app.screen, '更多操作')
  await expect(app.window).toContainText('已选1个商品')
})

test('an unused item is deleted, and a used one can only be stopped', async ({ app }) => {
  const { unused, water } = GOODS
  await openList(app)
  await findOne(app, unused)
  await rows(app).click()
  await tap(app.screen, '编辑')
  await tap(app.screen, /^删除/)
  await app.answer('您确认要删除该商品?', '确认')
  await app.answer('删除成功')
  await app.expectState('eventmenu.storeTab')
  await expect(app.screen).toContainText('没有找到商品')

  await findOne(app, water)
  await fromMenu(app, '批量操作')
  await row(app, water.name).getByRole('checkbox').click()
  await fromMenu(app, '删除', '更多操作')
  await app.answer('确定删除所选的1个商品？', '删除')
  await expect(app.toast).toContainText('删除选中商品失败')
  // The failed deletion leaves the tick in place, so the water needn't be chosen again.
  await fromMenu(app, '停用', '更多操作')
  await app.answer('确定停用所选的1个商品？', '停用')
  await expect(app.toast).toContainText('已停用所选商品')
  await app.pressBack()
  await expect(row(app, water.name)).toContainText('已停用')
})

test('all matching goods, loaded or not, are moved to another category', async ({ app }) => {
  const db = app.shops.web
  await openList(app)
  await fromMenu(app, '批量操作')
  await expect(app.screen.getByRole('listitem').first()).toBeVisible()
  await app.screen.getByRole('checkbox', { name: '全选' }).click()
  await app.window.getByText(/^全部商品/).click()
  // One row stands for one spu, however many SKUs it has, so `spus` is counted and not `goods`.
  await expect(app.screen).toContainText(`已选 ${db.value('SELECT count(*) FROM spus')}`)
  const name = db.value<string>('SELECT name FROM categories WHERE id = 1') ?? ''
  await fromMenu(app, '修改分类', '更多操作')
  await choose(app, name)
  await tap(app.window, /^确定/)
  await app.answer(`将会清空已有分类并替换为「${name}」？`, '确认修改')
  await app.answer('商品分类修改成功')
  // A single distinct category means that each goods row was moved, including SKUs and goods the
  // list hadn't loaded.
  expect(db.all('SELECT DISTINCT categoryId FROM goods')).toEqual([{ categoryId: 1 }])
})

test('a goods item without specs is chosen to become a SKU', async ({ app }) => {
  const { shirt, unused } = GOODS
  await app.signIn()
  app.shops.web.run('UPDATE goodsUnits SET unitId = ? WHERE goodsId = ?', shirt.unitId, unused.id)
  await app.open('eventmenu.goodEdit', { id: shirt.id, isCopyAdd: true })
  await tap(app.screen, /^规格货号/)
  // `exact` keeps out buttons whose names merely contain 关联, such as 已关联. The first one belongs to
  // 红色/S, as the field checked below shows.
  await app.window.getByRole('button', { name: '关联', exact: true }).first().click()
  await search(app, shirt.name)
  await expect(app.screen).toContainText('当前仅支持关联未开启多规格的商品')
  await findOne(app, unused)
  await rows(app).click()
  await tap(app.screen, '确定')
  await expect(field(app.window, '红色/S')).toHaveValue(unused.goodsSn)

  await tap(app.window, '已关联')
  await findOne(app, unused)
  // A box that is already ticked shows that the link is remembered. Confirming with nothing ticked
  // dissolves it.
  await rows(app).getByRole('checkbox', { checked: true }).click()
  await tap(app.screen, '确定')
  await expect(field(app.window, '红色/S')).not.toHaveValue(unused.goodsSn)
})

test('the salesperson sees no purchase price and changes nothing', async ({ app }) => {
  const { chips } = GOODS
  await openList(app, 'salesperson')
  await findOne(app, chips)
  // The sale price is awaited first, so that 采购 is looked for in a row that has its figures.
  await expect(rows(app)).toContainText('¥6.50')
  await expect(app.screen).not.toContainText('采购')
  await rows(app).click({ delay: 1100 })
  await app.answer('权限不足')
  await rows(app).click()
  await expect(app.screen.getByRole('region', { name: '库存' })).toBeVisible()
  await expect(app.screen).not.toContainText('采购')
  await tap(app.screen, '盘点库存')
  await app.answer('权限不足')
})
