/*
 * Tests the goods editor from opening to saving, comparing what was typed with the SKUs, units,
 * prices and barcodes that the shop then holds. Most of the trouble lies in what hangs together:
 * units follow their rates, SKUs follow the chosen specs, and stored items must keep their
 * identity through both. Other tests let a colleague, a lost answer or a half-loaded item get in
 * the way, where nothing typed may vanish and nothing may be booked twice. A tag on a test decides
 * who signs in before it starts.
 */
import { bookCount } from '../../backend/books/stock'
import { writeSetting } from '../../backend/frame/settings'
import {
  findGoods,
  raiseLockVersions,
  readSku,
  readSkus,
  skuIdsOf,
} from '../../backend/books/catalogue/read'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { PUBLIC_BARCODES } from '../../backend/books/catalogue/seed/publicBarcodes'
import { ACCOUNTS } from '../../backend/session/accounts'
import { grantOnly, SALESPERSON_RIGHTS } from '../../backend/session/rights'
import type { App } from '../support/app'
import { button, choose, field, flip, tap } from '../support/controls'
import { choosePictures, scanWithGun, showToCamera } from '../support/devices'
import { addSpec, save } from '../support/goodsEditor'
import { expect, test } from '../support/test'

/**
 * Finds every goods item of exactly this name and returns their SKUs together. An item booked
 * twice therefore shows up as extra entries, and an unknown name gives an empty list.
 */
function skusNamed(app: App, name: string) {
  const db = app.shops.web
  const spus = db.all<{ id: number }>('SELECT id FROM spus WHERE name = ?', name)
  const spuIds = spus.map(({ id }) => id)
  return readSkus(db, skuIdsOf(db, spuIds))
}

const CLERK = '@clerk'

// A test without the tag signs in with the default account. The clerk's rights are set before the
// sign-in: those of a salesperson plus editing goods, so that the editor opens but costs and stock
// stay closed.
test.beforeEach(({ app }, { tags }) => {
  if (!tags.includes(CLERK)) return app.signIn()
  const rights = [...SALESPERSON_RIGHTS, 'goodsManEdit']
  grantOnly(app.shops.web, ACCOUNTS.salesperson.id, rights)
  return app.signIn('salesperson')
})

test(
  'a clerk neither sees nor changes purchase prices and stock',
  { tag: CLERK },
  async ({ app }) => {
    const { id, cost } = GOODS.chips
    await app.open('eventmenu.goodEdit', { id })
    await field(app.screen, '销售价').fill('7')
    // 70 is above the sale price of 7 and so brings up the question. An equal price, as typed
    // next, passes.
    await field(app.screen, '最低销售价').fill('70')
    await tap(app.screen, '保存')
    await app.answer('最低销售价高于销售价', '取消')
    await field(app.screen, '最低销售价').fill('7')
    await expect(app.screen).not.toContainText('采购价')
    await tap(app.screen, /^当前库存/)
    await expect(app.toast).toContainText('没有盘点权限')
    await save(app)
    // The page was never shown the cost, so saving must not overwrite it with nothing.
    expect(findGoods(app.shops.web, id)).toMatchObject({ tradePrice: 7, factoryPrice: cost })

    await app.open('eventmenu.goodEdit')
    await tap(app.screen, /^初始库存/)
    await expect(app.toast).toContainText('没有商品初始库存设置权限')
  },
)

test('a new goods item with specs, units, a picture and opening stock', async ({ app, page }) => {
  app.shops.web.run(`UPDATE barcodeConfigs SET factoryCode = '29200001'`)
  await app.open('eventmenu.goodEdit')
  await field(app.screen, '商品名称').fill('夏季凉帽')
  await flip(app.screen, '多单位')
  await tap(app.window, /^主单位/)
  await choose(app, '个')
  await tap(app.window, '选择辅单位')
  await choose(app, '箱')
  await tap(app.window, '确认')
  // The rate is still empty when the window is confirmed, and it must be at least 1.
  await expect(app.toast).toContainText('换算关系应为大于等于1的数')
  await field(app.window, '换算关系').fill('12')
  await tap(app.window, '确认')

  await flip(app.screen, '多规格')
  await addSpec(app, '尺码', ['S', 'M'])
  await addSpec(app, '颜色', ['红色', '蓝色'])
  await tap(app.window, '确定')
  await flip(app.screen, '按规格分别定价')
  await tap(app.screen, /^销售价/)
  // The number on the button is the count of SKUs: two sizes times two colours.
  await tap(app.window, '批量设置(4)')
  // The third decimal is cut off, not rounded: 8.419 becomes 8.41. A box then costs 12 × 8.41 =
  // 100.92.
  await app.dialog.getByRole('textbox').fill('8.419')
  await app.answer('销售价', '确认')
  await tap(app.window, '箱')
  // Typed for the box, so the piece follows: 10 / 12 = 0.833, cut to 0.83. The box stays at 10 and
  // is not worked out again from the piece as 9.96.
  await field(app.window, '蓝色/M').fill('10')
  await tap(app.window, '完成')

  await tap(app.screen, '添加图片')
  await choosePictures(page, () => choose(app, '拍照'))
  await tap(app.screen, /^初始库存/)
  await field(app.window, '红色/M').fill('36')
  await tap(app.window, '完成')
  await save(app)

  const skus = skusNamed(app, '夏季凉帽')
  const prices = skus.map((sku) => sku.goodsUnitList.map((unit) => unit.salePrice))
  expect(skus[1]!.goodsVO.name).toBe('夏季凉帽 红色/M')
  // The SKUs come as red S, red M, blue S, blue M, which makes the first one bulk-priced and the
  // last one priced by its box.
  expect([prices[0], prices[3]]).toEqual([
    [8.41, 100.92],
    [0.83, 10],
  ])
  const barCodes = skus.flatMap((sku) => sku.goodsUnitList.flatMap((unit) => unit.barCode ?? []))
  // Four SKUs with two units have eight barcodes, and the one shared by the whole item makes nine.
  // The set would shrink if two were alike.
  expect(new Set([...barCodes, skus[0]!.goodsVO.spuBarCode].filter(Boolean)).size).toBe(9)

  await app.open('eventmenu.storeTab')
  // The full list has to be there before the scan, or the other goods would be absent simply
  // because nothing has loaded.
  await expect(app.screen).toContainText('原味薯片')
  await scanWithGun(page, skus[1]!.goodsVO.barCode)
  await expect(app.screen).not.toContainText('原味薯片')
  // The opening stock of 36 pieces at 12 to a box reads as 3 boxes.
  await expect(app.screen).toContainText(/夏季凉帽.*库存 3箱/)
  await expect(app.screen.locator('img[src*="goodsAlbum"]').first()).toBeVisible()

  await app.pressBack()
  await app.open('eventmenu.goodEdit', { id: skus[0]!.goodsVO.id })
  await tap(app.screen, /个单品/)
  await tap(app.window, '蓝色')
  await tap(app.window, '白色')
  await tap(app.window, '确定')
  await save(app)
  // The three marks by which a SKU is known elsewhere. Swapping one colour for another must leave
  // them alone and change only the name.
  const labelled = ({ goodsVO }: (typeof skus)[0]) => [goodsVO.id, goodsVO.goodsSn, goodsVO.barCode]
  const recoloured = skusNamed(app, '夏季凉帽')
  expect(recoloured.map(labelled)).toEqual(skus.map(labelled))
  // The third SKU was blue S, so white has taken over its place instead of starting a new one.
  expect(recoloured[2]!.goodsVO.name).toBe('夏季凉帽 白色/S')
})

test('the SKUs are those of the specs that are left when the choice is confirmed', async ({
  app,
}) => {
  const total = app.window.getByText(/^共 \d+ 个单品$/)
  await app.open('eventmenu.goodEdit')
  await field(app.screen, '商品名称').fill('桃酥')
  await flip(app.screen, '多规格')
  await tap(app.window, '确定')
  await expect(app.toast).toHaveText('请选择规格')
  await addSpec(app, '尺码', ['S', 'M'])
  await addSpec(app, '颜色', ['红色'])
  await expect(total).toHaveText('共 2 个单品')
  await tap(app.window.getByRole('region', { name: '颜色' }), '管理')
  // Choosing all colours in the management window must show in the count at once, which until then
  // was 2 × 1.
  await app.window.getByRole('button', { name: '全选', exact: true }).first().click()
  await tap(app.window, '完成')
  await expect(total).not.toHaveText('共 2 个单品')

  await tap(app.window, '更换颜色')
  await choose(app, '口味')
  // The exchanged spec arrives without values, so it cannot be confirmed until some are picked.
  await tap(app.window, '确定')
  await expect(app.toast).toHaveText('请选择口味')
  for (const taste of ['原味', '香辣']) {
    await tap(app.window.getByRole('region', { name: '口味' }), taste)
  }
  // Two sizes times two tastes make four SKUs; without the sizes, two are left.
  await expect(total).toHaveText('共 4 个单品')
  await tap(app.window, '删除尺码')
  await app.answer('你确定要删除尺码', '删除')
  await expect(total).toHaveText('共 2 个单品')
  await tap(app.window, '确定')
  await save(app)
  expect(skusNamed(app, '桃酥').map(({ goodsVO }) => goodsVO.name)).toEqual([
    '桃酥 原味',
    '桃酥 香辣',
  ])
})

test('a new goods item gets its number also when the barcode arrives first', async ({
  app,
  page,
}) => {
  // Begins listening before the editor opens. The number's request is then held until the
  // barcode's answer has fully arrived, which forces the rarer order. An editor that asked for the
  // barcode only after it had the number would hang here.
  const barcodeArrived = page.waitForResponse(/getNextBarcode/).then((reply) => reply.finished())
  await page.route(/generateOneGoodsSn/, (route) => barcodeArrived.then(() => route.continue()))
  await app.open('eventmenu.goodEdit')
  await expect(field(app.screen, '货号')).toHaveValue(/^SP/)
  await expect(field(app.screen, '条码')).toHaveValue(/^\d{13}$/)
})

test('a box that is added beside the piece is priced by its rate', async ({ app }) => {
  const { id } = GOODS.chips
  await app.open('eventmenu.goodEdit', { id })
  await flip(app.screen, '多单位')
  await tap(app.window, '选择辅单位')
  await choose(app, '箱')
  await field(app.window, '换算关系').fill('12')
  await tap(app.window, '确认')
  await save(app)
  // Twelve pieces at 6.50 give 78 and at a cost of 4.20 give 50.4, so price and cost both follow
  // the rate.
  expect(readSku(app.shops.web, id).goodsUnitList[1]).toMatchObject({
    salePrice: 78,
    factoryPrice: 50.4,
  })
})

test('a box still counts in packs when their rate is typed last', async ({ app }) => {
  const { id } = GOODS.chips
  await app.open('eventmenu.goodEdit', { id })
  await flip(app.screen, '多单位')
  await tap(app.window, '添加辅单位')
  // Both unit groups are looked up by their place, the box first and the pack second, although the
  // box is counted in packs.
  const [box, pack] = [1, 2].map((place) =>
    app.window.getByRole('group', { name: `辅单位${place}` }),
  )
  await tap(box!, '选择辅单位')
  await choose(app, '箱')
  await tap(pack!, '选择辅单位')
  await choose(app, '提')
  await tap(box!, '换算单位')
  await choose(app, '提')
  await field(box!, '换算关系').fill('4')
  // Typed key by key, so the rate passes through 1 on its way to 12. The box must not stay at 4 ×
  // 1, but end at 4 × 12.
  await field(pack!, '换算关系').pressSequentially('12')
  await tap(app.window, '确认')
  await save(app)
  // Rates are stored in main units: the piece is 1, the box 48 and the pack 12.
  expect(readSku(app.shops.web, id).goodsUnitList.map(({ rate }) => rate)).toEqual([1, 48, 12])
})

test('a cheaper box keeps its price when the piece gets dearer, and its cost follows', async ({
  app,
}) => {
  await app.open('eventmenu.goodEdit', { id: GOODS.water.id })
  for (const [price, figure] of [
    ['销售价', '2.2'],
    ['采购价', '1.2'],
  ] as const) {
    await tap(app.screen, new RegExp(`^${price}`))
    await field(app.window, '瓶').fill(figure)
    await tap(app.window, '确认')
    await expect(app.screen).toContainText(`¥${figure}0/瓶`)
  }
  // At 24 bottles to a box, the dearer bottle would make 52.80. The box has a cheaper price of its
  // own and keeps 45.00, while its cost is simply 24 × 1.20 = 28.80.
  await expect(app.screen).toContainText('¥45.00/箱')
  await expect(app.screen).toContainText('¥28.80/箱')
})

test('a copy is shown in place of the goods that it was made from', async ({ app }) => {
  // The goods list is opened first, so that there is a page below the item to which going back can
  // lead.
  await app.open('eventmenu.storeTab')
  await app.open('eventmenu.goodScanMain', { code: GOODS.chips.id })
  await tap(app.screen, '编辑')
  await tap(app.screen, '新增')
  await choose(app, '复制新增')
  await field(app.screen, '商品名称').fill('海苔薯片')
  await tap(app.screen, '保存')
  await expect(app.screen.getByRole('heading', { name: '海苔薯片' })).toBeVisible()
  // Going back once reaches the list: neither the editor nor the page of the source item may
  // remain in between.
  await app.pressBack()
  await app.expectState('eventmenu.storeTab')
})

test('a size is removed, and the other SKUs keep their numbers and prices', async ({ app }) => {
  const db = app.shops.web
  await app.open('eventmenu.goodEdit', { spuId: GOODS.shirt.spuId })
  await tap(app.screen, '新增')
  await choose(app, '复制新增')
  await expect(app.screen).toContainText('复制新增')
  await field(app.screen, '商品名称').fill('短袖')
  await save(app)
  // Gives every SKU a price of its own, namely its id. If removing a size shifted the prices by
  // one place, the comparison would notice.
  db.run('UPDATE goodsUnits SET salePrice = goodsId')
  // Puts name, id, number, barcode and price into one string, so a mix-up in any of them shows.
  const describe = () =>
    skusNamed(app, '短袖').map(({ goodsVO: sku }) =>
      [sku.name, sku.id, sku.goodsSn, sku.barCode, sku.tradePrice].join(),
    )
  const before = describe()

  await app.open('eventmenu.goodEdit', { id: skusNamed(app, '短袖')[0]!.goodsVO.id })
  await tap(app.screen, /共6个单品/)
  await tap(app.window, 'S')
  // Confirming waits until the size is really unpressed; otherwise the old choice might be
  // confirmed.
  await expect(
    app.window.getByRole('button', { name: 'S', exact: true, pressed: false }),
  ).toBeVisible()
  await tap(app.window, '确定')
  await save(app)
  // Two colours of the removed size disappear, and the other four of six must be unchanged and in
  // the same order.
  expect(describe()).toEqual(before.filter((sku) => !sku.includes('/S')))
})

test('a stored goods item is turned into SKUs and lives on as the first', async ({ app }) => {
  const { id, spuId, goodsSn, barCode, price } = GOODS.chips
  await app.open('eventmenu.goodEdit', { id })
  await flip(app.screen, '多规格')
  await addSpec(app, '口味', ['原味', '香辣'])
  await tap(app.window, '确定')
  await save(app)
  // The first SKU takes over id, number and barcode of the plain item, so whatever refers to them
  // stays valid. The second belongs to the same item and starts at the same price.
  expect(skusNamed(app, GOODS.chips.name).map((sku) => sku.goodsVO)).toMatchObject([
    { id, spuId, goodsSn, barCode, tradePrice: price },
    { spuId, tradePrice: price },
  ])
})

test('a spec is renamed while its goods item is open, and the save is not stale', async ({
  app,
}) => {
  await app.open('eventmenu.goodEdit', { id: GOODS.shirt.id })
  await tap(app.screen, /共6个单品/)
  await tap(app.window.getByRole('region', { name: '颜色' }), '管理')
  await tap(app.window, /^规格名称/)
  // The rename is stored while the editor still holds the item as it was loaded. The later save
  // must go through without the notice of a foreign change.
  await app.dialog.getByRole('textbox').fill('花色')
  await app.answer('修改规格名称', '确认')
  await expect(app.window).toContainText('花色')
  await tap(app.window, '完成')
  await tap(app.window, '确定')
  await expect(app.screen).toContainText('花色：红色、蓝色')
  await save(app)
})

test('SKUs without numbers stop the save while the generator is off, and lock nothing', async ({
  app,
}) => {
  // Switched off in the shop's settings before the editor opens, so that SKUs left without a
  // number have to stop the save.
  writeSetting(app.shops.web, 'goodsSngennerator.enable', 0)
  await app.open('eventmenu.goodEdit', { id: GOODS.shirt.id, isCopyAdd: true })
  await field(app.screen, '商品名称').fill('长袖')
  await tap(app.screen, /^规格货号/)
  await field(app.window, '红色/S').fill('MINE')
  // A quotation mark is not accepted in a number, and what stood there before remains.
  await field(app.window, '红色/S').fill('MINE"')
  await expect(field(app.window, '红色/S')).toHaveValue('MINE')
  await tap(app.window, '完成')
  await tap(app.screen, '保存')
  await expect(app.dialog).toContainText('尚未开启自动生成货号')
  await app.pressBack()

  // The same editor, never reloaded, must save once the generator is back. The typed number is
  // kept and the blank ones are no longer an obstacle.
  writeSetting(app.shops.web, 'goodsSngennerator.enable', 1)
  await save(app)
  expect(skusNamed(app, '长袖')[0]!.goodsVO.goodsSn).toBe('MINE')
})

test('units that documents depend on stay, and another main unit asks first', async ({ app }) => {
  await app.open('eventmenu.goodEdit', { id: GOODS.candle.id })
  // The check whether a unit may go gets lost once. The unit must be kept nevertheless, and the
  // reason given.
  await app.loseNextRequest('checkIsDeleteGoodsUnit.ac')
  await tap(app.screen, /^单位/)
  await tap(app.window.getByRole('group', { name: '辅单位1' }), '删除')
  await expect(app.toast).toContainText('该单位（盒）已经发生业务数据，不能删除！')
  await tap(app.window, /^主单位/)
  // Open documents forbid a new main unit altogether, whereas the goods further down only ask for
  // a confirmation.
  await expect(app.toast).toContainText('未完成的单据')
  await app.pressBack()
  await expect(app.window).toBeHidden()
  await app.pressBack()
  await app.expectState('eventmenu.main')

  await app.open('eventmenu.goodEdit', { id: GOODS.chips.id })
  await tap(app.screen, /^单位/)
  await choose(app, '盒')
  await app.answer('修改主单位可能会造成商品库存出错', '确认')
  await save(app)
  expect(findGoods(app.shops.web, GOODS.chips.id)?.unit).toBe('盒')
})

test('a shared price is where each SKU starts when they are priced apart', async ({ app }) => {
  await app.open('eventmenu.goodEdit', { id: GOODS.shirt.id })
  await field(app.screen, '销售价').fill('65')
  // From here on every SKU has a price of its own, beginning with the shared 65.
  await flip(app.screen, '按规格分别定价')
  await tap(app.screen, /^销售价/)
  await field(app.window, '蓝色/L').fill('70')
  // A tap leaves the focus where it is on some phones.
  await button(app.window, '最低销售价').dispatchEvent('click')
  // The typed 70 belongs to the sale price. Changing to the lowest price while the field still has
  // the focus must not carry it over.
  await expect(field(app.window, '蓝色/L')).toHaveValue('')
  await tap(app.window, '完成')
  await flip(app.screen, '按规格分别定价')
  // Switching off and on again must not level the prices: 65 and 70 are both still there.
  await flip(app.screen, '按规格分别定价')
  await expect(app.screen).toContainText('¥65.00~70.00')
})

test('the second of two people is told and loses nothing typed', async ({ app }) => {
  const db = app.shops.web
  const { id, spuId } = GOODS.chips
  await app.open('eventmenu.goodEdit', { id })
  await field(app.screen, '销售价').fill('7.2')
  // Everything up to the save happens behind the open editor: a new remark, a raised lock version
  // and a stock count. The version is what makes the save collide.
  db.update('spus', spuId, { remark: '同事写的' })
  raiseLockVersions(db, [id])
  bookCount(db, [{ goodsId: id, storehouseId: 1, number: 4321 }], ACCOUNTS.owner)

  await tap(app.screen, '保存')
  await app.answer('数据已被其他账号修改', '合并修改')
  // Merging brings in what the colleague wrote in fields left untouched here, while the typed
  // price is kept and saved.
  await expect(field(app.screen, '备注')).toHaveValue('同事写的')
  await expect(app.screen).toContainText(/当前库存\s*43\d\d/)
  await save(app)
  expect(findGoods(db, id)).toMatchObject({ tradePrice: 7.2, remark: '同事写的' })
})

test('a save whose answer is lost creates one goods item', async ({ app }) => {
  await app.open('eventmenu.goodEdit', { good: { goodName: '只此一件' } })
  await app.loseNextAnswer('spuInsert.ac')
  // With the question about the outcome lost too, the editor cannot tell whether the item exists,
  // and has to say so instead of inserting again.
  await app.loseNextRequest('outcome.ac')
  await tap(app.screen, '保存')
  await app.answer('还不能确认')
  // This time the question gets through, so the press reports the earlier success and books
  // nothing new.
  await tap(app.screen, '保存')
  await app.answer('上一次提交已经成功')
  await app.expectState('eventmenu.main')
  expect(skusNamed(app, '只此一件')).toHaveLength(1)
})

test('what is changed after a lost answer stays in the editor, and is saved onto the booked item', async ({
  app,
}) => {
  await app.open('eventmenu.goodEdit', { good: { goodName: '只此一件' } })
  await app.loseNextAnswer('spuInsert.ac')
  await app.loseNextRequest('outcome.ac')
  await tap(app.screen, '保存')
  await app.answer('还不能确认')
  // Changed between the lost answer and the next press, so the form no longer matches what was
  // booked.
  await field(app.screen, '商品名称').fill('改了名字')
  await tap(app.screen, '保存')
  await app.answer('之后的修改还没有保存')
  await save(app)
  // No item under the old name and one under the new: the change was written onto the item that
  // was booked, not into a second one.
  expect(skusNamed(app, '只此一件')).toHaveLength(0)
  expect(skusNamed(app, '改了名字')).toHaveLength(1)
})

// In one round the item was booked and only the answer is missing, in the other the request never
// arrived. The editor cannot tell them apart, so both have to end the same way.
for (const loss of ['loseNextAnswer', 'loseNextRequest'] as const) {
  test(`a change survives sending again where no outcome can be had (${loss})`, async ({ app }) => {
    await app.open('eventmenu.goodEdit', { good: { goodName: '只此一件' } })
    // Stays in force for the whole test, so sending again is the only way on.
    await app.page.route(/outcome\.ac/, (route) => route.fulfill({ json: { statusCode: 0 } }))
    await app[loss]('spuInsert.ac')
    await tap(app.screen, '保存')
    await app.answer('无法确认是否已成功')
    await field(app.screen, '商品名称').fill('改了名字')
    await tap(app.screen, '保存')
    // Sending again settles the first submission; the new name is still unsaved after it and needs
    // the save that follows.
    await app.answer('无法确认上一次', '重新提交')
    await app.answer('之后的修改还没有保存')
    await save(app)
    expect(skusNamed(app, '只此一件')).toHaveLength(0)
    expect(skusNamed(app, '改了名字')).toHaveLength(1)
  })
}

test('nothing can be saved until all of a goods item has loaded', async ({ app }) => {
  // One of several requests fails, and an editor that offered saving now could store units it
  // never received.
  await app.loseNextRequest('getAllGoodsUnitRelated.ac')
  await app.open('eventmenu.goodEdit', { id: GOODS.candle.id })
  await expect(app.screen).toContainText('网络连接失败')
  await expect(app.screen.getByRole('button', { name: '保存' })).toBeHidden()
  await tap(app.screen, /重试|重新加载/)
  // The box of fifty appears only when the units have loaded on the second try.
  await expect(app.screen).toContainText('箱(50个)')
  await app.pressBack()
  await app.expectState('eventmenu.main')
})

test('a goods item that comes without its prices is not edited', async ({ app, page }) => {
  await page.route(/v2\/goods\/getSpuDetail/, async (route) => {
    const json = await (await route.fetch()).json()
    // The answer arrives in good order but lacks the units of its first SKU. Saving from it could
    // wipe out prices, so the button must not appear.
    json.object.goodsSkuList[0].goodsUnitList = null
    await route.fulfill({ json })
  })
  await app.open('eventmenu.goodEdit', { id: GOODS.water.id })
  await expect(app.screen).toContainText('商品单位加载失败')
  await expect(app.screen.getByRole('button', { name: '保存' })).toBeHidden()
})

test('the barcode window saves what it showed', async ({ app }) => {
  const { id, barCode, box } = GOODS.water
  await app.open('eventmenu.goodEdit', { id })
  await tap(app.screen, /^条码/)
  // A barcode of other goods is refused in this window, while moving the item's own from bottle to
  // box, as happens next, is allowed.
  await field(app.window, '箱').fill(GOODS.chips.barCode)
  await tap(app.window, '确认')
  await expect(app.toast).toContainText('不能与现有条码重复')
  await field(app.window, box.unit).fill(barCode)
  await field(app.window, '瓶').fill('')
  // Leaving with changes asks first, and saving from that question has to do the same as
  // confirming.
  await app.pressBack()
  await app.answer('条码已经修改', '保存')
  await expect(app.window).toBeHidden()
  await save(app)
  // The emptied barcode of the bottle is stored as null, not as an empty string, and the box now
  // holds the old one.
  expect(readSku(app.shops.web, id).goodsUnitList.map((unit) => unit.barCode)).toEqual([
    null,
    barCode,
  ])
})

test('the public base fills a new goods item, and a shared barcode only asks', async ({
  app,
  page,
}) => {
  const { barcode, goodName } = PUBLIC_BARCODES.vinegar
  await app.open('eventmenu.goodEdit')
  await field(app.screen, '商品名称').fill('醋')
  await tap(app.screen, '扫描条码')
  await showToCamera(page, barcode)
  // The name from the public base replaces the one typed before the scan.
  await expect(field(app.screen, '商品名称')).toHaveValue(goodName)
  await field(app.screen, '条码').fill(GOODS.chips.barCode)
  await tap(app.screen, '保存')
  // Cancelling must book nothing. The single item counted at the end comes from the second save.
  await app.answer('是否继续保存？', '取消')
  await tap(app.screen, '保存')
  await app.answer(`条码：${GOODS.chips.barCode}已存在`)
  await app.expectState('eventmenu.main')
  expect(skusNamed(app, goodName)).toHaveLength(1)
})

test('an unused goods item is deleted, one with business data is stopped', async ({ app }) => {
  const db = app.shops.web
  await app.open('eventmenu.goodEdit', { id: GOODS.unused.id })
  await tap(app.screen, '删除商品')
  await app.answer('您确认要删除该商品?', '确认')
  await app.answer('删除成功')
  await app.expectState('eventmenu.main')
  expect(findGoods(db, GOODS.unused.id)).toBeUndefined()

  // A stock count is enough business data to rule out deletion. The item can then only be taken
  // off sale, and its record stays.
  bookCount(db, [{ goodsId: GOODS.chips.id, storehouseId: 1, number: 3 }], ACCOUNTS.owner)
  await app.open('eventmenu.goodEdit', { id: GOODS.chips.id })
  await tap(app.screen, '删除商品')
  await app.answer('您确认要删除该商品?', '确认')
  await app.answer('已开单的商品无法删除', '停用')
  await app.expectState('eventmenu.main')
  expect(findGoods(db, GOODS.chips.id)?.isOnSale).toBe(0)
})

test('whoever asks for new goods gets each of them once', async ({ app, page }) => {
  const received: { name: string; num: number }[] = []
  // Makes the test's own array reachable from the page, because a function cannot be handed over
  // as an argument to page.evaluate.
  await page.exposeFunction('receive', (goods: (typeof received)[number]) => received.push(goods))
  await page.evaluate(() =>
    window.corvio.go('eventmenu.addGoodsForPurchase', { onSaved: Reflect.get(window, 'receive') }),
  )
  await field(app.screen, '商品名称').fill('甲')
  await field(app.screen, '采购数量').fill('5')
  // Two quick clicks must hand over the goods once. force keeps the second click from waiting
  // until the button is ready again.
  await app.screen.getByRole('button', { name: '保存' }).dblclick({ force: true })
  await app.answer('是否继续新增商品？', '继续新增')
  // The empty name shows that a fresh form is ready; typing earlier could go into the old one.
  await expect(field(app.screen, '商品名称')).toHaveValue('')
  await field(app.screen, '商品名称').fill('乙')
  await tap(app.screen, '保存')
  await app.answer('是否继续新增商品？', '返回')
  await app.expectState('eventmenu.main')
  // The length is compared too, so a third delivery would fail. The second item had no quantity
  // typed and comes with 1.
  expect(received).toMatchObject([
    { name: '甲', num: 5 },
    { name: '乙', num: 1 },
  ])
})
