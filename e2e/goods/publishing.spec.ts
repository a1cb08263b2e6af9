/*
 * These browser tests follow goods through the editor, the batch screen, the detail and the share
 * sheet as they are published to the album and listed in the web shop. Steps go through the
 * screen, while starting states and many results are written to or read from the shop's database
 * directly, so a switch that merely looks right is not enough. Several tests lean on one fixed
 * difference between the goods: apples has no picture, and chips has one.
 */
import { readSku } from '../../backend/books/catalogue/read'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { ACCOUNTS } from '../../backend/session/accounts'
import type { App } from '../support/app'
import { button, choose, field, flip, tap } from '../support/controls'
import { choosePictures } from '../support/devices'
import { addSpec, save } from '../support/goodsEditor'
import { expect, test } from '../support/test'

const { chips, apples, shirt } = GOODS

/**
 * Reads the stored row and not what a screen shows. The result may be undefined, hence the
 * optional chaining where a field of it is used.
 */
const spuOf = (app: App, id: number) =>
  app.shops.web.get<{ description: string }>('SELECT * FROM spus WHERE id = ?', id)

const switchOf = (app: App, name: string) => app.screen.getByRole('switch', { name })
const row = (app: App, name: string) => app.screen.locator('.goods-row', { hasText: name })

test('goods from a label are described, published and listed', async ({ app, page }) => {
  await app.signIn()
  await app.open('eventmenu.goodEdit')
  await tap(app.screen, '标签识别')
  await tap(app.window, '知道了')
  await field(app.window, '标签文字').fill('品名：明前龙井\n货号：LJ01\n¥128')
  await tap(app.window, '识别')
  await expect(field(app.screen, '货号')).toHaveValue('LJ01')

  await tap(app.screen, /^商品描述/)
  // Bold is switched on before typing, so the text lands inside the b tag that the stored
  // description is matched against.
  await tap(app.window, '加粗')
  await page.keyboard.type('今年新茶')
  await tap(app.window, '图片')
  await choosePictures(page, () => choose(app, '从相册中选择'))
  // Waits until the chosen picture stands in the text, so that 确定 does not close the window
  // without it.
  await expect(app.window.locator('.area img')).toBeVisible()
  await tap(app.window, '确定')

  // The switch is turned on while the item has no picture, which brings up both the reminder to
  // save and the refusal. Adding media later must clear the refusal without a second flip.
  await flip(app.screen, '发布到云相册')
  await app.answer('记得点击「保存」哦~', '知道了')
  await expect(app.screen).toContainText('商品无图片,无法发布相册')
  await tap(app.screen, '添加图片')
  await choose(app, '从云相册选择')
  await app.window.getByRole('checkbox', { name: /^视频/ }).click()
  await app.window.getByRole('checkbox', { name: /^图片/ }).first().click()
  // The count covers both kinds: one video and one picture make 2.
  await tap(app.window, '确定（2）')
  await expect(app.screen).not.toContainText('商品无图片')
  await field(app.screen, '相册文案').fill('新茶上市')
  await flip(app.screen, '上架微商城')
  await save(app)

  const sku = app.shops.web.get<{ spuId: number }>(`SELECT * FROM skus WHERE goodsSn = 'LJ01'`)
  // With no SKU found the id falls back to 0, and the next expectation fails on the undefined SKU
  // itself.
  const spuId = sku?.spuId ?? 0
  expect(sku).toMatchObject({ wechatShopOnsaleStatus: 1 })
  expect(spuOf(app, spuId)?.description).toMatch(/<b>今年新茶.*<img[^>]*goodsDesc/)
  const post = app.shops.web.get('SELECT * FROM posts WHERE spuId = ?', spuId)
  expect(post).toMatchObject({ status: 1, content: '新茶上市', videoId: expect.any(Number) })

  // A second new item starts with the listing switch on, because the choice made for the last one
  // is remembered.
  await app.open('eventmenu.goodEdit')
  await expect(switchOf(app, '上架微商城')).toBeChecked()
})

test('a description is cleaned when shown, and saved as it came until it is changed', async ({
  app,
  page,
}) => {
  // Mixes markup that the editor must not show (a handler, fixed positioning, an input, the class
  // page) with markup that must survive an edit (the alignment class and the bordered table).
  const description =
    '<div class="page ql-align-center" style="position:fixed;color:red">香脆<img src="data:," alt="图" onerror="document.title=1"><input></div><table border="1"><tbody><tr><td>净含量</td></tr></tbody></table>'
  app.shops.web.update('spus', chips.spuId, { description })
  await app.signIn()
  await app.open('eventmenu.goodEdit', { id: chips.id })
  await tap(app.screen, /^商品描述/)
  // A locator looks its element up anew on each use, so this one still works after the editor has
  // been opened a second time below.
  const area = field(app.window, '商品描述')
  await area.getByText('香脆').click()
  expect(await area.innerHTML()).not.toMatch(/onerror|fixed|input|page/)
  // Clicking into the text and onto the picture counts as no change. Confirming and saving
  // afterwards must leave the stored string exactly as it was, including the parts that were not
  // shown.
  await area.getByAltText('图').click()
  await tap(app.window, '确定')
  await save(app)
  expect(spuOf(app, chips.spuId)).toMatchObject({ description })

  await app.open('eventmenu.goodEdit', { id: chips.id })
  await tap(app.screen, /^商品描述/)
  await area.getByText('香脆').click()
  await page.keyboard.type('可口')
  // Going back with typed text must ask first, and 继续编辑 must keep what was typed.
  await app.pressBack()
  await app.answer('还未保存', '继续编辑')
  await tap(app.window, '确定')
  await save(app)
  const saved = spuOf(app, chips.spuId)?.description
  expect(saved).toContain('可口')
  // The class attribute has to hold the alignment class alone, which shows that page was dropped
  // once the text had been edited.
  expect(saved).toMatch(/class="ql-align-center".*香脆.*<table border="1"/)
})

test('list, detail and editor agree with a batch that is published and listed', async ({ app }) => {
  // Picks the three goods, runs one batch action, confirms its question and then closes the dialog
  // that reports the outcome. Leaving out the answer leaves the closing button to app.answer.
  async function forBatch(action: string, confirm: string, outcome: string, answer?: string) {
    for (const { name } of [chips, apples, shirt]) {
      await row(app, name).click()
    }
    await tap(app.screen, '更多操作')
    await choose(app, action)
    await app.answer('？', confirm)
    await app.answer(outcome, answer)
  }
  const { web } = app.shops
  // The posts and the status on the goods are both reset, so that the filter for published goods
  // starts from an empty list.
  web.run('DELETE FROM posts')
  web.run('UPDATE spus SET postStatus = 0')
  await app.signIn()
  await app.open('eventmenu.storeTab')
  await tap(app.screen, /^筛选/)
  await app.window.getByText('已发布', { exact: true }).click()
  await tap(app.window, '确定')
  await expect(app.screen.locator('.goods-row')).toHaveCount(0)

  web.run(
    'UPDATE spus SET showOrder = 0 WHERE id IN (?, ?, ?)',
    chips.spuId,
    apples.spuId,
    shirt.spuId,
  )
  await app.open('eventmenu.batchOperation')
  await forBatch('发布相册', '确认', '发布成功，赶紧分享相册给客户、下游吧~', '取消')
  // Apples was among the goods to publish but has no picture, so the update reports it as never
  // published.
  await forBatch('更新相册', '确认', `其中 ${apples.goodsSn}从未发布过相册`)
  await forBatch('上架微商城', '上架', '批量上架微商城成功')
  await app.pressBack()
  // The list still has its 已发布 filter, so going back shows just chips and shirt.
  await expect(app.screen.locator('.goods-row')).toHaveCount(2)

  await row(app, shirt.name).click()
  await expect(app.screen).toContainText('已发布已上架')
  await tap(app.screen, '编辑')
  await expect(switchOf(app, '发布到云相册')).toBeChecked()
  await tap(app.screen, /^上架状态 微商城已上架6个/)
  await app.window.getByRole('switch').first().click()
  await tap(app.window, '完成')
  await flip(app.screen, '发布到云相册')
  await tap(app.screen, '保存')
  // Waiting for this button first proves that the detail has reloaded. The negative check after it
  // would otherwise pass on a screen that is not filled yet.
  await expect(button(app.screen, '发布相册')).toBeVisible()
  await expect(app.screen).not.toContainText('已上架')
})

test('an open editor keeps what the share sheet lists, and publishes in place', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.goodEdit', { id: chips.id })
  // An unsaved change that has to outlive two trips through the share sheet. Those list and
  // publish at once, so the final save must write the origin without putting either status back.
  await field(app.screen, '产地').fill('云南')
  await tap(app.screen, '分享')
  await tap(app.window, '小程序')
  await tap(app.window, '上架微商城')
  await expect(switchOf(app, '上架微商城')).toBeChecked()
  await tap(app.screen, '分享')
  await tap(app.window, '动态卡片')
  await expect(switchOf(app, '发布到云相册')).toBeChecked()
  await save(app)
  expect(readSku(app.shops.web, chips.id).goodsExtraVO).toMatchObject({
    originAddress: '云南',
    postStatus: 1,
    wechatShopOnsaleStatus: 1,
  })
})

test('an editor keeps a listing whose answer it never got', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.goodEdit', { id: chips.id })
  await tap(app.screen, '分享')
  await tap(app.window, '小程序')
  // The answer is lost here, not the request: the shop has listed the goods although the screen
  // reports a network error. The later save must not overwrite that with the old status the editor
  // knows.
  await app.loseNextAnswer('putGoodsOnSale.ac')
  await tap(app.window, '上架微商城')
  await expect(app.toast).toContainText('网络')
  await app.pressBack()
  await save(app)
  expect(readSku(app.shops.web, chips.id).goodsExtraVO.wechatShopOnsaleStatus).toBe(1)
})

test('the album chooser takes the covers of as many goods as it has room for', async ({ app }) => {
  app.shops.web.run('UPDATE spus SET showOrder = 0 WHERE id IN (?, ?)', chips.spuId, apples.spuId)
  await app.signIn()
  await app.open('eventmenu.goodEdit')
  await tap(app.screen, '添加图片')
  await choose(app, '从云相册选择')
  await tap(app.window, '从商品选择')
  await row(app, apples.name).click()
  await tap(app.screen, '确定')
  await expect(app.toast).toContainText('所选商品没有图片')
  // Three selections follow each other. Apples alone has no cover to give, all goods together have
  // too many, and the second 全选 clears the selection so that chips alone yields one picture.
  await app.screen.getByText('全选').click()
  await app.window.getByText(/^全部商品/).click()
  await tap(app.screen, '确定')
  await expect(app.toast).toContainText('请减少')
  await app.screen.getByText('全选').click()
  await row(app, chips.name).click()
  await tap(app.screen, '确定')
  await tap(app.window, '确定（1）')
  await expect(button(app.screen, /^图片\d/)).toHaveCount(1)
})

test("a new item's SKUs get its weight, and the remembered listing unless the user chose", async ({
  app,
  page,
}) => {
  await app.signIn()
  // Remembered choices are kept per user, while the SKU weight setting below is kept per company
  // and stored as 'true' instead of '1'. Both are written before the editor opens.
  const key = `isOnWechatShopOnsaleStatus_${ACCOUNTS.owner.id}`
  await page.evaluate((name) => localStorage.setItem(name, '1'), key)
  const cid = app.shops.web.value<number>('SELECT id FROM company')
  const weights = `isOpenSkuSysAttrEnable_${cid}`
  await page.evaluate((name) => localStorage.setItem(name, 'true'), weights)
  await app.open('eventmenu.goodEdit')
  // The weight is entered while the item is still single, and must be copied to both SKUs that the
  // sizes S and M create.
  await field(app.screen, '商品重量').fill('0.5')
  await flip(app.screen, '多规格')
  await addSpec(app, '尺码', ['S', 'M'])
  await tap(app.window, '确定')
  await expect(app.screen).toContainText(/商品重量\s*已全部设置/)
  await tap(app.screen, /^上架状态/)
  await app.window.getByRole('switch').first().click()
  await tap(app.window, '完成')
  // The remembered listing turns on both SKUs and the user turns one off, which leaves 1. Opening
  // the window again must not apply the remembered value over that choice.
  await tap(app.screen, /^上架状态 微商城已上架1个/)
  await expect(app.window.getByRole('switch').first()).not.toBeChecked()
})

test('the detail publishes goods that have a picture or a video, and opens the sheet', async ({
  app,
}) => {
  await app.signIn()
  await app.open('eventmenu.goodScanMain', { code: apples.id })
  await tap(app.screen, '发布相册')
  await expect(app.toast).toContainText('商品无图片,无法发布相册')
  await app.open('eventmenu.goodScanMain', { code: chips.id })
  await tap(app.screen, '发布相册')
  await expect(app.window.getByRole('region', { name: '云相册' })).toContainText('1条动态')
  await app.pressBack()
  await expect(app.screen).toContainText('已发布')
  await tap(app.screen, '发布动态')
  await app.expectState('eventmenu.brdShopPhotoAlbumGalleryEditDynamic')
  await expect(app.screen).toContainText(chips.name)

  const videoId = app.shops.web.value<number>('SELECT id FROM videos')
  // Gives the goods refused above a video but still no picture, which is enough to publish.
  app.shops.web.insert('goodsMedia', { spuId: apples.spuId, goodsId: apples.id, videoId })
  await app.open('eventmenu.goodScanMain', { code: apples.id })
  await tap(app.screen, '发布相册')
  await expect(app.window.getByRole('region', { name: '云相册' })).toContainText('1条动态')
})
