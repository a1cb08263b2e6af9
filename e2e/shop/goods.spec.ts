/*
 * Drives the goods pages of the shop and checks the outcome on screen and in the tables of
 * `app.shops.web`. Where a test needs goods in a special state, it writes the rows before signing
 * in, so that the pages load them. Within a test the steps lean on each other: the current page,
 * the search, the ticks and unsaved fields carry over. Work on the list runs in one order: search
 * until a single row is left, tick it, then pick an entry of the batch menu.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { CLIENT_ITEMS } from '../../backend/books/seed/fixed'
import type { App } from '../support/app'
import { button, choose, field, flip, tap } from '../support/controls'
import { choosePictures, PICTURE_FILE } from '../support/devices'
import { expect, test } from '../support/test'

const { chips, shirt, tissue } = GOODS

/**
 * Waits until one row is left, so that the caller's next click cannot land in the unfiltered list.
 * The count does not prove which goods it is: a search that replaces another one-row result passes
 * at once.
 */
async function findGoods(app: App, name: string) {
  await app.screen.getByRole('searchbox').fill(name)
  await expect(app.screen.locator('.virtual-row')).toHaveCount(1)
}

/**
 * The click toggles the box, so a second call for the same goods takes the tick away.
 */
const tick = (app: App, name: string) =>
  app.screen.getByRole('checkbox', { name: `选择${name}` }).click()

async function openBatch(app: App, entry: string) {
  await tap(app.screen, '批量操作')
  await choose(app, entry)
}

test('goods go on sale with a freight template, are edited, and go off sale', async ({ app }) => {
  const db = app.shops.web
  const { id: goodsId, unitId } = chips
  const { id: clientItemId } = CLIENT_ITEMS.wholesale
  db.insert('goodsClientPrices', { goodsId, unitId, clientItemId, price: 5.2 })
  db.update('spus', chips.spuId, { showOrder: 0 })
  await app.signIn()
  await tap(app.screen.getByRole('navigation'), '商品')
  await tap(app.screen, '店铺商品')
  await app.expectState('eventmenu.brdGoodsList')
  const showOnly = (state: string) => app.screen.getByRole('tab', { name: state }).click()
  await showOnly('未上架')
  await findGoods(app, chips.name)
  await tick(app, chips.name)
  await openBatch(app, '上架商品')
  await app.answer('上架成功')
  await app.pressBack()
  await expect(app.screen.locator('.goods-row', { hasText: chips.name })).toContainText('已上架')
  // What she was looking for, and on which tab, is kept.
  await tap(app.screen, '店铺商品')
  await expect(app.screen.getByRole('searchbox')).toHaveValue(chips.name)
  // The kept tab is the one for goods not yet on sale, which chips has just left, so the kept
  // search finds nothing until all goods are shown.
  await expect(app.screen).toContainText('没有找到商品')
  await showOnly('全部')
  await expect(app.screen.locator('.virtual-row')).toHaveCount(1)
  await expect(app.screen.locator('.virtual-row')).not.toContainText('未上架')

  // A template by weight, which the goods cannot pay for.
  await tick(app, chips.name)
  await tap(app.screen, '批量操作')
  await expect(app.window).toContainText('批量设置运费')
  // Under the tab for all goods the menu offers neither putting on sale nor taking off. The line
  // above waits for a known entry first, since this check would also pass on an empty window.
  await expect(app.window).not.toContainText(/[上下]架商品/)
  await choose(app, '批量设置运费')
  await choose(app, '大件按重量')
  await app.answer(/1个商品未录入重量数据.*运费为0元！/s, '继续应用')
  await app.answer('选中的商品将使用【大件按重量】模板', '确认')
  await expect(app.toast).toContainText('设置成功')
  // For the next batch.
  await expect(app.screen.getByRole('checkbox', { name: `选择${chips.name}` })).toBeChecked()

  await app.screen.getByText(chips.name, { exact: true }).click()
  await app.expectState('eventmenu.brdGoodsEdit')
  await expect(button(app.screen, /^运费模板/)).toContainText('大件按重量')
  // The template by weight blocks the save while the weight is missing; the page stays open for
  // the fields to be filled.
  await tap(app.screen, '保存')
  await app.answer('该商品未录入重量数据', '关闭')
  await field(app.screen, '起订量').fill('5')
  await field(app.screen, '限购量').fill('3')
  await tap(app.screen, '保存')
  await expect(app.toast).toContainText('限购量须大于等于起订量')
  // A limit of 3 is below the minimum of 5, so it is refused and the field emptied. The save
  // further down then goes through with the minimum alone.
  await expect(field(app.screen, '限购量')).toHaveValue('')
  await field(app.screen, '重量').fill('0.25')
  await app.screen.getByRole('tab', { name: '价格单品' }).click()
  await tap(app.screen, /^客户分类价/)
  await expect(app.window).toContainText(/批发客户\s*¥5.20/)
  await app.pressBack()
  await field(app.screen, '销售价').fill('5.8')
  await tap(app.screen, '更多')
  await choose(app, '同步商品')
  await expect(app.toast).toContainText('请先保存修改')
  await tap(app.screen, '保存')
  await app.answer('保存成功')
  await app.pressBack()
  await expect(app.screen.locator('.virtual-row')).toContainText('¥5.80')
  const stored = db.get(
    'SELECT price, minimum, weight FROM shopCommodities WHERE goodsId = ?',
    chips.id,
  )
  expect(stored).toEqual({ price: 5.8, minimum: 5, weight: 0.25 })

  await tick(app, chips.name)
  await openBatch(app, '同步商品')
  await tap(app.window, '确定')
  await expect(app.toast).toHaveText('请选择同步内容')
  await choose(app, '规格参数、单品价格')
  await tap(app.window, '确定')
  await app.answer('Brindle店铺商品的规格参数、单品价格重新按内部商品重置')
  await app.answer('同步成功')
  // The sync puts the internal price back over the shop's own: 5.80 becomes 6.50.
  await expect(app.screen.locator('.virtual-row')).toContainText('¥6.50')
  // Goods are taken off sale from this tab, as the menu under the tab for all goods lacked that
  // entry.
  await showOnly('已上架')
  await tick(app, chips.name)
  await openBatch(app, '下架商品')
  await app.answer('下架成功')
  await showOnly('全部')
  await expect(app.screen.locator('.virtual-row')).toContainText('已下架')
})

test('a goods item with specs has its own prices and pictures in the shop', async ({
  app,
  page,
}) => {
  const db = app.shops.web
  db.run('UPDATE skus SET wechatShopOnsaleStatus = 1 WHERE spuId = ?', shirt.spuId)
  db.run('UPDATE spus SET skuSysAttrEnable = 1 WHERE id = ?', shirt.spuId)
  // Without a WHERE clause every commodity gets 0.3, so the one SKU whose weight is emptied below
  // stands out.
  db.run('UPDATE commodities SET weight = 0.3')
  await app.signIn()
  await app.open('eventmenu.brdGoodsEdit', { brdGoodsSpuId: shirt.spuId, skuEnable: true })
  await app.screen.getByRole('tab', { name: '价格单品' }).click()
  await tap(app.screen, /^全部单品的销售价/)
  await field(app.dialog, '销售价').fill('49')
  await tap(app.dialog, '确认')
  await expect(field(app.screen, '销售价').first()).toHaveValue('¥49.00')
  // Emptied by a slip, a price stays as it was and does not become 0.
  await field(app.screen, '销售价').first().fill('')
  // Unlike the price, an emptied weight counts as a change and is stored as 0.
  await field(app.screen, '重量').first().fill('')
  await app.screen.getByRole('switch', { name: '上架' }).first().click()

  await app.screen.getByRole('tab', { name: '商品图片' }).click()
  const main = app.screen.getByRole('group', { name: '商品主图' })
  const before = await button(main, /^图片/).count()
  await tap(main, '添加图片')
  await choose(app, '历史图片')
  await app.window.locator('.grid button:enabled').first().click()
  await tap(app.window, /^确定/)
  await expect(button(main, /^图片/)).toHaveCount(before + 1)

  // Both uploads for a SKU arrive though the default picture is refused at first. Then one is deleted
  // from the library while the main pictures are edited.
  const ofSku = app.screen.getByRole('group').nth(1)
  const ownOfSku = await button(ofSku, /^图片/).count()
  await tap(ofSku, '添加图片')
  // Listens before the files are chosen, since the request could otherwise be gone before anyone
  // waits for it. The pattern asks for a digit after `goodsId=`, so an upload without an id does
  // not satisfy it.
  const asked = page.waitForRequest(/getUploadUrl.*module=commodityAlbumRemote.*&goodsId=\d/)
  const refusal = { json: { statusCode: 0 } }
  // Only the first attempt to set the default picture is refused. Later ones pass, so picture 1
  // can still become the main one.
  await page.route(/setCommodityDefaultPic/, (route) => route.fulfill(refusal), { times: 1 })
  const files = [PICTURE_FILE, PICTURE_FILE]
  await choosePictures(page, () => choose(app, '从相册中选择多张'), files)
  await asked
  await expect(button(ofSku, /^图片/)).toHaveCount(ownOfSku + 2)
  await expect(button(ofSku, /^图片1/)).toContainText('主图')
  await tap(main, '添加图片')
  await choose(app, '历史图片')
  await tap(app.window, '管理')
  await app.window.locator('.grid button:enabled').first().click()
  await app.answer('是否确认删除？', '确认删除')
  await tap(app.window, '关闭')
  // The library was opened from the main pictures, yet what is deleted there goes from the SKU's
  // group too: two were added, one is left.
  await expect(button(ofSku, /^图片/)).toHaveCount(ownOfSku + 1)

  await app.screen.getByRole('tab', { name: '基本信息' }).click()
  await field(app.screen, '限购量').fill('0')
  await field(app.screen, '限购量').press('Enter')
  await expect(app.toast).toContainText('限购量须大于等于1')
  // She has been told, and one tap saves.
  await tap(app.screen, '保存')
  await app.answer('保存成功')
  const stored = db.all<{ price: number; isOnSale: number; weight: number }>(
    'SELECT price, isOnSale, weight FROM shopCommodities WHERE spuId = ? ORDER BY goodsId',
    shirt.spuId,
  )
  // Six SKUs in order of goodsId, the first being the one changed by hand. Its price is the one
  // from before the test and not the 49 set for all, because the emptied field keeps what was
  // stored. It alone is off sale and has weight 0.
  expect(stored.map(({ price }) => price)).toEqual([shirt.price, 49, 49, 49, 49, 49])
  expect(stored.map(({ isOnSale }) => isOnSale)).toEqual([0, 1, 1, 1, 1, 1])
  expect(stored.map(({ weight }) => weight)).toEqual([0, 0.3, 0.3, 0.3, 0.3, 0.3])
})

// The internal edit page keeps an unsaved remark while the shop page, opened from it, saves a new
// name and takes the goods off sale. On return the first page must show those changes and still
// save without a question.
test('what her own shop page changes of the goods that she is editing is no other user’s change', async ({
  app,
}) => {
  const db = app.shops.web
  db.run('UPDATE skus SET wechatShopOnsaleStatus = 1 WHERE id = ?', chips.id)
  await app.signIn()
  await app.open('eventmenu.goodEdit', { id: chips.id })
  await field(app.screen, '备注').fill('新包装')
  await tap(app.screen, /^店铺商品/)
  await app.expectState('eventmenu.brdGoodsEdit')
  await field(app.screen, '商品名称').fill('店里的薯片')
  await flip(app.screen, '上架')
  await tap(app.screen, '保存')
  await app.answer('保存成功')
  await app.pressBack()
  await expect(button(app.screen, /^店铺商品/)).toContainText('店里的薯片')
  await expect(app.screen.getByRole('switch', { name: '上架微商城' })).not.toBeChecked()
  await tap(app.screen, '保存')
  await expect(app.screen).not.toContainText('编辑商品')
  // Both edits survive: the remark typed before the detour, and status 0 from the shop page, which
  // this later save must not turn back to 1.
  expect(db.get('SELECT remark, wechatShopOnsaleStatus FROM goods WHERE id = ?', chips.id)).toEqual(
    {
      remark: '新包装',
      wechatShopOnsaleStatus: 0,
    },
  )
})

test('a freight template has each province once', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.brdShippingSet')
  await tap(app.screen, '新增运费模板')
  await app.expectState('eventmenu.brdFreightgEdit')
  await field(app.screen, '运费类型名称').fill('江浙沪')
  await tap(app.screen, '保存')
  await expect(app.toast).toContainText('请输入首件的运费！')
  await field(app.screen, '首件运费').fill('5')
  await field(app.screen, '续件运费').fill('0')
  // Each call adds a rule and then opens the one at index `rule`, so calls must count up from 0.
  // The window is left open with the provinces tapped, for the caller to confirm.
  async function chooseFor(rule: number, ...provinces: string[]) {
    await tap(app.screen, '添加指定地区运费')
    await button(app.screen, /^指定地区/)
      .nth(rule)
      .click()
    for (const province of provinces) await tap(app.window, province)
  }
  await chooseFor(0, '浙江省')
  await tap(app.window, /^确定/)
  await expect(button(app.screen, /^指定地区/)).toContainText('浙江省')
  await chooseFor(1, '浙江省', '江苏省')
  await expect(app.toast).toContainText('地区不能重复选！')
  // 浙江省 belongs to the first rule and is refused, so of the two taps only 江苏省 counts and the
  // button says 1.
  await tap(app.window, '确定（1）')
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.brdShippingSet')
  await expect(app.screen).toContainText('江浙沪')
  await tap(app.screen, '更多：江浙沪')
  await choose(app, '应用到全部已上架商品')
  await app.answer('已上架商品（包括已设置了其他运费模板的商品）都将使用此运费模板?', '确认')
  await expect(app.toast).toContainText('设置成功')
  const templets = app.shops.web.all(
    'SELECT DISTINCT templetName FROM shopCommodities JOIN deliveryFeeTemplets AS templet ON templet.id = deliveryFeeTempletId WHERE isOnSale',
  )
  expect(templets).toEqual([{ templetName: '江浙沪' }])
})

test('goods in the shop get a video, a label and a link, which others do not', async ({ app }) => {
  app.shops.web.run('UPDATE skus SET wechatShopOnsaleStatus = 1 WHERE id = ?', chips.id)
  await app.signIn()
  await app.open('eventmenu.brdGoodsList')
  await findGoods(app, tissue.name)
  await tap(app.screen, '分享')
  await app.answer('请分享已上架的商品！')
  await tick(app, tissue.name)
  await openBatch(app, '打印商品二维码')
  await app.answer('从未上架过的商品没有二维码', '知道了')
  await expect(app.toast).toContainText('部分未上架的商品将无法打印')

  await findGoods(app, chips.name)
  // The former search also left one row, so the count cannot tell the two apart; the name must be
  // there before it is clicked.
  await expect(app.screen.locator('.virtual-row')).toContainText(chips.name)
  await app.screen.getByText(chips.name, { exact: true }).click()
  await tap(app.screen, /^商品视频/)
  await app.expectState('eventmenu.brdGoodsVideoBind')
  await tap(app.screen, '绑定')
  await expect(app.toast).toContainText('请选择要绑定的视频！')
  await app.screen.getByRole('checkbox', { name: '店面一览' }).click()
  await tap(app.screen, '绑定')
  await expect(app.screen.locator('.virtual-row')).toContainText('已绑定商品')
  await app.pressBack()
  await tap(app.screen, /^商品视频.*店面一览/)
  await choose(app, '解绑视频')
  await app.answer('是否解绑？')
  await expect(button(app.screen, /^商品视频/)).toContainText('选填')
  await app.pressBack()

  await tick(app, chips.name)
  await openBatch(app, '打印商品二维码')
  await app.answer('从未上架过的商品没有二维码', '知道了')
  await app.expectState('eventmenu.bluetoothPrintList')
  await expect(app.screen).toContainText('商品二维码 共1种')
})

test('all goods are dealt with at once, after a word about those without a weight', async ({
  app,
}) => {
  const db = app.shops.web
  const count = (where: string) => db.value<number>(`SELECT count(*) FROM skus WHERE ${where}`) ?? 0
  // The comparison yields 1 or 0, so templates of type 2 become the default and the flag is
  // cleared on the rest in one statement.
  db.run('UPDATE deliveryFeeTemplets SET isDefault = (templateType = 2)')
  await app.signIn()

  await app.open('eventmenu.goodEdit', { id: tissue.id })
  await flip(app.screen, '上架微商城')
  await tap(app.screen, '保存')
  await app.answer('该商品未录入重量数据', '关闭')
  // Closing the warning must store nothing. Going on with it at the second save does, and leaves
  // the page.
  expect(count(`id = ${tissue.id} AND wechatShopOnsaleStatus`)).toBe(0)
  await tap(app.screen, '保存')
  await app.answer('运费为0元！', '继续应用')
  await app.expectState('eventmenu.main')
  expect(count(`id = ${tissue.id} AND wechatShopOnsaleStatus`)).toBe(1)

  await app.open('eventmenu.brdGoodsList')
  async function dealWithAll(entry: string) {
    await tap(app.screen, '更多')
    await choose(app, entry)
  }
  await dealWithAll('全部上架')
  await app.answer(/个商品未录入重量数据.*\.{6}/s, '继续')
  await app.answer('【全部上架】操作会将本地所有启用的商品')
  await app.answer('上架成功')
  expect(count('isOnSale AND NOT wechatShopOnsaleStatus')).toBe(0)

  await dealWithAll('设置全部商品起订量')
  // The letter is dropped and the digits close up, so 1a2 is stored as 12.
  await field(app.dialog, '起订量').fill('1a2')
  await tap(app.dialog, '确认')
  await app.answer('件单品的起订量调整成功')
  expect(db.all('SELECT DISTINCT minimum FROM commodities')).toEqual([{ minimum: 12 }])

  await dealWithAll('全部下架')
  await app.answer('【全部下架】操作会将Brindle上所有的商品')
  // A second message follows the confirmation: goods in a running flash sale are passed over,
  // while the others still go off sale.
  await app.answer('等商品正在参与秒杀,不能下架')
  // Two are held in the shop by the flash sale that is running.
  expect(count('wechatShopOnsaleStatus')).toBe(2)
})
