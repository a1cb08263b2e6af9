/*
 * Follows picture search from indexing to a finished sale. The test first uploads pictures for two
 * goods, then searches with a photo twice: once from the menu, where a sale is started from the
 * result, and once from inside that sale, to add a second line. Both searches go through
 * searchWithPhoto, which hands back the region the app posted. The uploads have to come first,
 * since the later steps sell exactly those two goods.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import type { App } from '../support/app'
import { button, choose, tap } from '../support/controls'
import { choosePictures } from '../support/devices'
import { expectDue, expectSold, watchSales } from '../support/sale'
import { expect, test } from '../support/test'

const { chips, tissue } = GOODS
const rows = (app: App) => app.screen.locator('.virtual-row')
const row = (app: App, text: string) => rows(app).filter({ hasText: text })

/**
 * Needs the menu with 从相册中选择 to be open already. The result is null when the posted form has no
 * region.
 */
async function searchWithPhoto(app: App, crop?: () => Promise<void>) {
  await choosePictures(app.page, () => choose(app, '从相册中选择'))
  await expect(button(app.window, '确定')).toBeEnabled()
  await crop?.()
  // Listening starts before the tap, because a request sent earlier than the wait would be missed.
  const search = app.page.waitForRequest('**/searchGoodsByImage.ac*')
  await tap(app.window, '确定')
  await app.expectState('eventmenu.searchResult')
  return new URLSearchParams((await search).postData() ?? '').get('region')
}

test('pictures are indexed, a photo is cropped, and what it finds is sold', async ({ app }) => {
  const db = app.shops.web
  const sales = watchSales(app)
  await app.signIn()
  await tap(app.screen.getByRole('navigation'), '商品')
  await tap(app.screen, '更多')
  await choose(app, '拍照找货商品')
  // Refuses a single upload; the two in the loop below reach the backend. After the refusal the
  // chosen row must still be ticked.
  await app.page.route(
    '**/uploadGoodsImages.ac*',
    (route) => route.fulfill({ json: { statusCode: 0, content: '今天不能再上传' } }),
    { times: 1 },
  )
  // The list that was left names the same goods.
  await app.expectState('eventmenu.uploadImage')
  await row(app, chips.name).click()
  await tap(app.screen, '上传图片')
  await expect(app.toast).toHaveText('今天不能再上传')
  await expect(app.dialog).toHaveCount(0)
  await expect(app.screen).toContainText('已选 1')

  for (const { name, goodsSn } of [chips, tissue]) {
    await app.screen.getByRole('searchbox').fill(goodsSn)
    await expect(rows(app)).toHaveText([new RegExp(goodsSn)])
    await row(app, name).click()
    await tap(app.screen, '上传图片')
    await app.answer('1个商品图片正在上传中')
    await expect(row(app, name)).toContainText('上传中')
  }
  db.run('UPDATE searchImages SET uploadTime = 0')

  await app.pressBack()
  await tap(app.screen, '拍照找货')
  const region = await searchWithPhoto(app, () => tap(app.window, '全选'))
  // With 全选 the crop is the full picture, so both pairs run from 0 to 1.
  expect(region).toBe('0,1,0,1')
  await expect(app.screen).toContainText('示例结果，未比对照片')
  await tap(row(app, tissue.name), '出售')
  await expect(app.window).toContainText(tissue.name)
  await tap(app.window, '确定')
  await expectDue(app, '18.90')

  await tap(app.screen, '添加商品')
  await tap(app.window, '拍照找货')
  await searchWithPhoto(app)
  await tap(row(app, chips.name), '加入单据')
  await expect(app.window).toContainText('商品明细')
  await tap(app.window, '确定')
  await tap(app.window, '选好了')
  // 18.90 for the tissue plus 6.50 for the chips: the second search adds to the open sale and does
  // not start another.
  await expectDue(app, '25.40')
  await tap(app.screen, '出售')
  await expectSold(app)
  expect(sales()).toMatchObject([{ needAmount: 25.4 }])
})
