/*
 * Drives the goods editor and the windows it opens, then compares the outcome with what the shop
 * database holds. The shared `beforeEach` signs in, so each test can open the editor directly, for
 * stored goods, a copy or a new item. Stock corrections and the order of pictures are sent from
 * their own windows at once, while other entries stay in the form until `save`. Several tests drop
 * a request or change the stock midway, to see that nothing is lost or booked twice.
 */
import { addVideoFile } from '../../backend/files/videos'
import { STOREHOUSES } from '../../backend/books/seed/fixed'
import { bookOpeningStock, readSerialNos, readStock } from '../../backend/books/stock'
import { findGoods, findGoodsBySn, readSku } from '../../backend/books/catalogue/read'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { PUBLIC_BARCODES } from '../../backend/books/catalogue/seed/publicBarcodes'
import { ACCOUNTS } from '../../backend/session/accounts'
import type { App } from '../support/app'
import { button, choose, field, flip, tap } from '../support/controls'
import { choosePictures, PICTURE_FILE, scanWithGun, showToCamera } from '../support/devices'
import { fingerOn } from '../support/finger'
import { save } from '../support/goodsEditor'
import { expect, test } from '../support/test'

const { main, backRoom } = STOREHOUSES

const stockOf = (app: App, id: number, storehouseId?: number) =>
  readStock(app.shops.web, [id], storehouseId)(id).number

/**
 * Rows with a null `goodsId` come first, then those of each SKU in their display order. The tests
 * that compare lists depend on this.
 */
const mediaOf = (app: App, spuId: number) =>
  app.shops.web.all<{ goodsId: number | null; imgId: number; url: string; cover: number }>(
    'SELECT * FROM goodsMedia WHERE spuId = ? ORDER BY goodsId, showOrder',
    spuId,
  )

test.beforeEach(({ app }) => app.signIn())

test('the stock of one warehouse is corrected at once, also after a failure', async ({ app }) => {
  const db = app.shops.web
  const { id } = GOODS.chips
  // The other warehouses stay as they are, so after counting 7 in the back room the total must be
  // this plus 7, whatever was booked there in between.
  const elsewhere = stockOf(app, id) - stockOf(app, id, backRoom.id)
  const counts = () => db.value<number>("SELECT count(*) FROM documents WHERE kind = 'count'") ?? 0
  const countsBefore = counts()
  await app.open('eventmenu.goodEdit', { id })
  await tap(app.screen, /^当前库存/)
  await field(app.window, main.name).fill('1')
  await app.pressBack()
  await app.answer('创建盘点单', '不保存')

  await tap(app.screen, /^当前库存/)
  await expect(field(app.window, main.name)).toHaveValue(String(stockOf(app, id, main.id)))
  await field(app.window, backRoom.name).fill('7')
  // The typed 7 stays through three tries: the first is lost on the way, the second is stopped
  // because 2 were booked meanwhile, and the third goes through against the new figure. Only that
  // one may leave a count document.
  await app.loseNextRequest('batchUpdateStoredNumber.ac')
  await tap(app.window, '完成')
  await app.answer('创建盘点单', '保存')
  await expect(app.toast).toContainText('调整失败')
  bookOpeningStock(db, [{ goodsId: id, storehouseId: backRoom.id, number: 2 }], ACCOUNTS.owner)
  await tap(app.window, '完成')
  await app.answer('创建盘点单', '保存')
  await app.answer('库存刚刚有变动')
  await expect(app.window).toContainText(`原库存 ${stockOf(app, id, backRoom.id)}`)
  await tap(app.window, '完成')
  await app.answer('创建盘点单', '保存')
  await expect(button(app.screen, /^当前库存/)).toContainText(`${elsewhere + 7} 袋`)
  expect(counts()).toBe(countsBefore + 1)
  // An unsaved purchase price bars the stock window until the goods are saved, and that save must
  // not move the corrected stock.
  await field(app.screen, '采购价').fill('9')
  await tap(app.screen, /^当前库存/)
  await expect(app.toast).toContainText('采购价发生了变化，请先保存商品')
  await save(app)
  expect(stockOf(app, id, backRoom.id)).toBe(7)
})

test('the stock of SKUs is corrected, but not while their specs are changed', async ({ app }) => {
  await app.open('eventmenu.goodEdit', { spuId: GOODS.shirt.spuId })
  await tap(app.screen, /^当前库存/)
  await tap(app.window, /^门市仓/)
  await field(app.window, '红色/M').fill('333')
  await tap(app.window, '完成')
  await app.answer('创建盘点单', '保存')
  await expect(app.toast).toContainText('库存数量调整成功。')
  expect(stockOf(app, 12, backRoom.id)).toBe(333)

  // Adding XL changes the set of SKUs in the form but not yet in the database, so stock can't be
  // corrected before a save.
  await tap(app.screen, /共6个单品/)
  await tap(app.window, 'XL')
  await tap(app.window, '确定')
  await tap(app.screen, /^当前库存/)
  await expect(app.toast).toContainText('请先保存商品，再调整库存')
})

test('opening stock counts with the rate that is saved', async ({ app }) => {
  await app.open('eventmenu.goodEdit', { id: GOODS.water.id, isCopyAdd: true })
  await field(app.screen, '货号').fill('SHUI')
  await tap(app.screen, /^初始库存/)
  const counted = app.window.getByRole('region', { name: main.name })
  await field(counted, '瓶').fill('1')
  await field(counted, '箱(24瓶)').fill('2')
  await expect(counted).toContainText('49 瓶')
  await tap(app.window, '完成')
  await tap(app.screen, /箱\(24瓶\)/)
  // Counts are kept per unit and added up with the present rate: 1 + 2 × 24 = 49 before, and 1 + 2
  // × 12 = 25 after this change. The second figure is the one that must be stored.
  await field(app.window, '换算关系').fill('12')
  await tap(app.window, '确认')
  await expect(button(app.screen, /^初始库存/)).toContainText('25 瓶')
  await save(app)
  expect(stockOf(app, findGoodsBySn(app.shops.web, 'SHUI')!.id, main.id)).toBe(25)
})

test('pictures, cover and order of a stored goods item are sent at once', async ({ app, page }) => {
  const { id, spuId } = GOODS.apples
  await app.open('eventmenu.goodEdit', { id })
  await tap(app.screen, '添加图片')
  await choosePictures(page, () => choose(app, '从手机相册选择'), [PICTURE_FILE, PICTURE_FILE])
  await tap(app.screen, '图片2')
  await choose(app, '设为主图')
  await tap(app.screen, '图片2主图')
  await choose(app, '图片排序')
  const finger = await fingerOn(page)
  const handles = app.window.getByLabel('拖动排序')
  await finger.hold(handles.last())
  await finger.dragTo(handles.first())
  // Checked while the finger is still down, so the row has to move during the drag.
  await expect(app.window.locator('.row').first()).toContainText('主图')
  await finger.lift()
  // Not awaited yet: the wait has to be set up before the tap, or a quick request could be missed.
  const sent = page.waitForRequest(/setAlbumShowOrder/)
  await tap(app.window, '保存')
  expect((await sent).postDataJSON()).toMatchObject([{ type: 1, showOrder: 0 }, { showOrder: 1 }])
  await expect(button(app.screen, '图片1主图')).toBeVisible()
  await app.settle()
  await app.pressBack()
  await app.expectState('eventmenu.main')
  const [cover, other] = mediaOf(app, spuId)
  // The cover was uploaded second, so its `imgId` is one higher although it now comes first. The
  // editor was left without `save`, so both changes were stored when they were made.
  expect([cover!.cover, cover!.imgId - other!.imgId]).toEqual([1, 1])

  await app.open('eventmenu.goodEdit', { id })
  await tap(app.screen, '图片1主图')
  await choose(app, '移除')
  await save(app)
  expect(mediaOf(app, spuId)).toMatchObject([{ imgId: other!.imgId, cover: 1 }])
})

test('library pictures go to many SKUs, and only unused ones can be deleted', async ({ app }) => {
  const { spuId } = GOODS.shirt
  await app.open('eventmenu.goodEdit', { spuId })
  await tap(app.screen, /^规格图片/)
  await tap(app.window, '红色')
  await tap(app.window, '批量设置(3)')
  await expect(button(app.window, '确认')).toBeVisible()
  await tap(app.window, '添加图片')
  await choose(app, '历史图片')
  // The locator is looked up again at each click. Under 管理 a click on the picture asks for its
  // deletion, and after 完成 the same click picks it.
  const picture = button(app.window, /\.svg$/).first()
  await tap(app.window, '管理')
  await picture.click()
  await app.answer('是否确认删除？', '确认删除')
  await expect(app.toast).toContainText('正在使用中')
  await tap(app.window, '完成')
  await picture.click()
  await tap(app.window, /^确定/)
  await tap(app.window, '确认')
  await tap(app.window, '完成')
  await save(app)
  // 11 to 13 are the three red SKUs, which get the picture. The null row belongs to no single SKU
  // and was there before.
  expect(mediaOf(app, spuId).map((row) => row.goodsId)).toEqual([null, 11, 12, 13])
})

test('a barcode import replaces the pictures only with a record', async ({ app, page }) => {
  await app.open('eventmenu.goodEdit')
  await tap(app.screen, '添加图片')
  await choosePictures(page, () => choose(app, '拍照'))
  const cover = button(app.screen, '图片1主图').locator('img')
  const photo = await cover.getAttribute('src')
  await tap(app.screen, /自动填写/)
  // The shop's own chips have this code, but there is no record to import, so only the barcode is
  // replaced and the photo stays.
  await showToCamera(page, GOODS.chips.barCode)
  await expect(app.toast).toContainText('查无此商品信息')
  await app.answer('是否替换原有条码？', '替换')
  await expect(field(app.screen, '条码')).toHaveValue(GOODS.chips.barCode)
  await expect(cover).toHaveAttribute('src', photo!)

  // The field shows that code by now, so no question lies over the next tap.
  await tap(app.screen, /自动填写/)
  await showToCamera(page, GOODS.chips.barCode)

  await tap(app.screen, /自动填写/)
  await showToCamera(page, PUBLIC_BARCODES.lemonTea.barcode)
  await tap(app.window, '导入')
  // The photo was the only picture, so a second one shows that the import has arrived before the
  // cover is compared.
  await expect(button(app.screen, '图片2')).toBeVisible()
  await expect(cover).not.toHaveAttribute('src', photo!)
})

// One test for each of two requests the editor loads from. With either one lost the form is
// incomplete, so it must not offer to save.
for (const path of ['goodsMediasBySpu.ac', 'batchQueryStorageLocationsByGoodsSns.ac']) {
  test(`an untouched save keeps all media and locations, also after losing ${path}`, async ({
    app,
  }) => {
    const db = app.shops.web
    const { id, spuId } = GOODS.shirt
    db.insert('goodsMedia', {
      spuId,
      goodsId: id,
      videoId: addVideoFile(db, Buffer.from('clip')).id,
    })
    db.insert('goodsMedia', { spuId, goodsId: id, imgId: 1, url: '/one', cover: 1 })
    db.insert('goodsStorageLocations', { goodsId: id, locationId: 1 })
    // Compares whole media rows, so a save that rewrote them with other values or in another order
    // would show too.
    const kept = () => [mediaOf(app, spuId), readSku(db, id).goodsVO.storageLocationList]
    const before = kept()
    await app.loseNextRequest(path)
    await app.open('eventmenu.goodEdit', { spuId })
    await expect(app.screen).toContainText('网络连接失败')
    await expect(button(app.screen, '保存')).toBeHidden()
    await tap(app.screen, /重试|重新加载/)
    await save(app)
    expect(kept()).toEqual(before)
  })
}

test('storage locations of SKUs are suggested, confirmed or given up', async ({ app }) => {
  await app.open('eventmenu.goodEdit', { spuId: GOODS.shirt.spuId })
  // Run twice, first to be thrown away and then to be kept. B-02 is picked from the suggestions
  // for B, 门口 is taken as typed, and 确定 gives both to all six SKUs.
  async function setForAll() {
    await tap(app.screen, /^库位/)
    await tap(app.window, '批量设置(6)')
    const shelves = app.window.getByRole('region', { name: main.name })
    await field(shelves, '库位1').fill('B')
    await tap(shelves, 'B-02')
    await tap(shelves, '添加库位')
    await field(shelves, '库位2').fill('门口')
    await tap(app.window, '确定')
    await expect(button(app.window, /^蓝色\/L/)).toContainText('B-02、门口')
  }
  await setForAll()
  await app.pressBack()
  await app.answer('当前页面未保存')
  await expect(button(app.screen, /^库位/)).toContainText('未设置')
  await setForAll()
  await tap(app.window, '完成')
  await expect(button(app.screen, /^库位/)).toContainText('已设置2个')
  await save(app)
  expect(readSku(app.shops.web, 16).goodsVO.storageLocationNames).toBe('B-02,门口')
})

test('batches, shelf life and warnings are switched on for goods in stock', async ({ app }) => {
  const { id } = GOODS.chips
  await app.open('eventmenu.goodEdit', { id })
  await flip(app.screen, '批次管理')
  // Too long a shelf life is refused and the field falls back to 0, so it has to be filled again.
  await field(app.screen, '保质期').fill('36501')
  await tap(app.screen, '保存')
  await expect(app.toast).toContainText('请输入合法的保质期')
  await expect(field(app.screen, '保质期')).toHaveValue('0')
  await field(app.screen, '保质期').fill('3')
  await tap(app.screen, '保质期单位')
  await choose(app, '月')
  await field(app.screen, '过期预警').fill('10')
  await flip(app.screen, '库存预警')
  await expect(button(app.screen, /^预警通知/)).toContainText('已开启1项')
  // The lower limit is 10 already, without being typed here, so an upper limit of 9 is refused.
  await field(app.screen, '库存上限').fill('9')
  await tap(app.screen, '保存')
  await expect(app.toast).toContainText('库存下限不能大于库存上限')
  await field(app.screen, '库存上限').fill('900')
  await tap(app.screen, '保存')
  await app.answer('记为初始批次', '保存')
  await app.expectState('eventmenu.main')
  expect(findGoods(app.shops.web, id)).toMatchObject({ warnNumberLow: 10, warnNumberTop: 900 })
  // Both periods are stored in hours: 3 months of 30 days are 3 × 30 × 24 = 2160, and 10 days are
  // 10 × 24 = 240.
  expect(readSku(app.shops.web, id).goodsExtraVO).toMatchObject({
    batchEnable: 1,
    shelfLife: 2160,
    expiredWarning: 240,
  })

  await app.open('eventmenu.goodEdit', { id })
  await flip(app.screen, '批次管理')
  await app.answer('是否需要关闭批次', '取消')
  await expect(app.screen.getByRole('switch', { name: '批次管理' })).toBeChecked()
})

test('serial numbers are scanned, generated and removed without moving stock', async ({
  app,
  page,
}) => {
  const { id } = GOODS.speaker
  const held = () => readSerialNos(app.shops.web, id, main.id)
  const [first = '', second = '', third = '', ...others] = held()
  const stock = stockOf(app, id)
  await app.open('eventmenu.goodEdit', { id })
  await tap(app.screen, /^在库序列号/)
  // As many numbers are held as the stock allows, so one more is refused. Removing three makes
  // room for the three that follow: one scanned and two generated.
  await field(app.window, '序列号').fill('ONE-TOO-MANY')
  await tap(app.window, '添加')
  await expect(app.toast).toContainText('不能超过库存数量')
  await field(app.window, '序列号').fill('')
  for (const gone of [first, second, third]) await tap(app.window, `删除${gone}`)
  await scanWithGun(page, 'SCANNED1')
  await tap(app.window, '批量生成')
  // Counting up keeps the width of three digits, so two numbers from here are 099 and 100.
  await field(app.window, '起始号').fill('099')
  await field(app.window, '个数').fill('2')
  await tap(app.window, '生成')
  await tap(app.window, '完成')
  await save(app)
  expect(held().sort()).toEqual(['099', '100', ...others, 'SCANNED1'].sort())
  expect(stockOf(app, id)).toBe(stock)
})
