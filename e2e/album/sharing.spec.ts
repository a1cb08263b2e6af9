/*
 * Checks what a recipient gets when goods, posts or the whole album are shared: links, cards and
 * posters. Posters are judged by scanning the images themselves, so the code's text and the
 * picture's size are both read from the result. sendAndScan takes the pictures from the sending
 * window and saveAndScan takes the downloaded file. Tests that are not about listing put the goods
 * on sale directly in the database, and some cut off a request to see what the poster falls back
 * to.
 */
import { readFileSync } from 'node:fs'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { addPicture } from '../../backend/files/pictures'
import { publishGoods } from '../../backend/goods/posts'
import type { App } from '../support/app'
import { scanPicture } from '../support/codes'
import { choose, flip, tap } from '../support/controls'
import { fingerOn } from '../support/finger'
import { actOutside } from '../support/outside'
import { findInPicker, signInAndOpenSale } from '../support/sale'
import { expect, test } from '../support/test'

const { chips } = GOODS
/**
 * The sides matter: scaled to a poster width of 750, a picture of 1200 by 900 becomes 562.5 high,
 * which the tests see as 562. Another test swaps the 900 for other heights.
 */
const LANDSCAPE = `<svg xmlns="http://www.w3.org/2000/svg" width="1200" height="900">
  <rect width="1200" height="900" fill="#c97"/></svg>`

const cidOf = (app: App) => app.shops.web.value<number>('SELECT id FROM company')
const goodsPage = (app: App) =>
  `pages/start/index?goPage=goodsDetail&cid=${cidOf(app)}&goodsId=50001&salerId=1`

async function findChips(app: App) {
  await app.signIn()
  await tap(app.screen.getByRole('navigation'), '商品')
  await app.screen.getByRole('searchbox').fill(chips.goodsSn)
  // Waits for the search to leave one row, so that the share button tapped afterwards belongs to
  // these goods.
  await expect(app.screen.locator('.virtual-row')).toHaveCount(1)
}

/**
 * Looks inside the named group, because the sheet is divided into groups and a way is chosen
 * within one of them.
 */
const takeWay = (app: App, group: string, way: string) =>
  tap(app.window.getByRole('region', { name: group }), way)

async function shareFromList(app: App, group: string, way: string) {
  await tap(app.screen, '分享')
  await choose(app, '更多方式')
  await takeWay(app, group, way)
}

async function expectSent(app: App, text: string) {
  await expect(app.window).toContainText(text)
  await tap(app.window, '完成')
}

/** Sends the screen's pictures to a friend, and reads them as she would. */
async function sendAndScan(app: App) {
  await tap(app.screen.locator('footer'), '分享')
  await tap(app.window, '微信好友')
  const sent = app.window.getByAltText('分享的图片')
  await expect(sent.first()).toBeVisible()
  // The addresses must be read before the window is closed, as the images go with it.
  const addresses = await sent.evaluateAll((all) => all.map((one) => one.getAttribute('src')!))
  await tap(app.window, '完成')
  // Results come back in the order of the pictures, whichever scan ends first, so tests can
  // compare them by position.
  return Promise.all(addresses.map((address) => scanPicture(app.page, address)))
}

async function saveAndScan(app: App) {
  // Listens for the download and taps at the same time. Waiting only after the tap could miss a
  // quick download.
  const [file] = await Promise.all([app.page.waitForEvent('download'), tap(app.screen, '保存图片')])
  const bytes = readFileSync(await file.path()).toString('base64')
  return scanPicture(app.page, `data:image/png;base64,${bytes}`)
}

test('unlisted goods are listed, and shared as link, card and posters', async ({ app }) => {
  // Triples the time limit, as this test paints and scans several sets of posters.
  test.slow()
  const db = app.shops.web
  const picture = { name: '横图', module: 'goodsAlbum', type: 'image/svg+xml' }
  const { id: imgId, url } = addPicture(db, { ...picture, bytes: Buffer.from(LANDSCAPE) })
  // Leaves the cover and then adds one picture of known size. The sharing below therefore gives
  // two posters, and the second one's measurements can be calculated.
  db.run('DELETE FROM goodsMedia WHERE goodsId = ? AND cover = 0', chips.id)
  db.insert('goodsMedia', { spuId: chips.spuId, goodsId: chips.id, imgId, url, showOrder: 9 })
  await findChips(app)

  await shareFromList(app, '商品链接', '微信好友')
  await expect(app.window).toContainText('请先上架商品再分享')
  await tap(app.window, '上架微商城')
  await expect(app.toast).toContainText('上架成功')

  await tap(app.screen, '分享')
  await choose(app, '分享链接')
  await tap(app.window, '微信好友')
  await app.answer('确认离开当前APP', '确认')
  await expect(app.window.getByRole('link')).toHaveAttribute('href', /goodsId=50001&salerId=1$/)
  await expect(app.window.getByAltText('卡片图片')).toBeVisible()
  await expectSent(app, chips.name)

  await shareFromList(app, '商品链接', '小程序')
  await expectSent(app, goodsPage(app))

  await shareFromList(app, '图片', '二维码海报')
  await expect(app.screen.getByRole('switch', { name: '二维码海报' })).toBeChecked()
  const text = `${app.address}/brd/${cidOf(app)}?g=50001&s=1`
  // The second poster is 562 high for the picture plus a band of 230, making 792. The first is
  // checked for its text alone.
  expect(await sendAndScan(app)).toMatchObject([{ text }, { text, width: 750, height: 792 }])
  await tap(app.screen, '极简样式')
  // The plain style has no band beneath the picture, so the height is the bare 562.
  expect(await sendAndScan(app)).toMatchObject([{ text }, { text, height: 562 }])

  // Switching to the mini-program code changes what is scanned from a web link to a page path, and
  // this must hold in both styles.
  const coded = [{ text: goodsPage(app) }, { text: goodsPage(app) }]
  await tap(app.screen, '小程序码')
  expect(await sendAndScan(app)).toMatchObject(coded)
  await tap(app.screen, '默认样式')
  expect(await sendAndScan(app)).toMatchObject(coded)
})

test('posters go out as they were sorted and ticked', async ({ app, page }) => {
  const db = app.shops.web
  db.run('UPDATE skus SET wechatShopOnsaleStatus = 1 WHERE id = ?', chips.id)
  db.run('DELETE FROM goodsMedia WHERE goodsId = ? AND cover = 0', chips.id)
  // At a poster width of 750 these become 375, 750 and 562 high. The different heights show later
  // which pictures were sent and in what order.
  for (const height of [600, 1200, 900]) {
    const { id: imgId, url } = addPicture(db, {
      name: `${height}`,
      module: 'goodsAlbum',
      type: 'image/svg+xml',
      bytes: Buffer.from(LANDSCAPE.replaceAll('900', `${height}`)),
    })
    db.insert('goodsMedia', { spuId: chips.spuId, goodsId: chips.id, imgId, url, showOrder: 9 })
  }
  await findChips(app)
  await shareFromList(app, '图片', '二维码海报')
  await expect(app.screen.getByRole('switch', { name: '二维码海报' })).toBeChecked()
  const pictures = app.screen.getByRole('button', { name: /^查看第/ })
  await expect(pictures).toHaveCount(4)

  const finger = await fingerOn(page)
  // Takes hold of the fourth picture on each call. It waits for the hold to register before
  // moving, and for the cell to reach its new place before lifting.
  async function dragTo(position: number) {
    await finger.hold(pictures.nth(3))
    await expect(app.screen.locator('.sortable-chosen')).toBeVisible()
    await finger.dragTo(pictures.nth(position))
    await expect(app.screen.locator('.cell').nth(position)).toHaveClass(/sortable-ghost/)
    await finger.lift()
  }
  // The first place belongs to the main picture, so this drag is refused and the order stays as it
  // was. The next drag therefore still picks up the 900 picture.
  await dragTo(0)
  await expect(app.toast).toHaveText('主图不可操作排序')
  await dragTo(1)
  // After the drag the order is cover, 900, 600, 1200. Unticking the third removes the 600 and
  // leaves the two heights expected below.
  await app.screen.getByRole('checkbox', { name: '第3张' }).click()
  await expect(app.screen).toContainText('已选 3/4 张')
  const [, ...others] = await sendAndScan(app)
  // Below each picture, the default style has a band of 230.
  expect(others).toMatchObject([{ height: 562 + 230 }, { height: 750 + 230 }])
})

test('a long link grows its code, and a failed picture is told', async ({ app, page }) => {
  app.shops.web.run('UPDATE skus SET wechatShopOnsaleStatus = 1 WHERE id = ?', chips.id)
  // At 121 characters this link needs a denser code than a short one, and the poster must still
  // scan to exactly this text.
  const shortShareLink = `https://shop.example/${'x'.repeat(100)}`
  await page.route('**/getGoodsShareInfo.ac', async (route) => {
    const reply = await (await route.fetch()).json()
    await route.fulfill({ json: { ...reply, object: { ...reply.object, shortShareLink } } })
  })
  // Without an answer for the mini-program code, the poster has to do with the link, and the
  // choice between the two kinds is hidden.
  await page.route('**/createWxaQrcodeBase64.ac', (route) => route.abort())
  await findChips(app)
  await tap(app.screen, '分享')
  await choose(app, '分享图片')
  await expect(app.screen.getByRole('switch', { name: '二维码海报' })).toBeChecked()
  await expect(app.screen.getByText('小程序码')).toBeHidden()
  expect((await sendAndScan(app))[0]?.text).toBe(shortShareLink)

  // Blocks the picture requests only now, after the first posters have been painted. The change of
  // style calls for a new poster, which then fails with a message.
  await page.route(/random=/, (route) => route.abort())
  await tap(app.screen, '极简样式')
  await tap(app.screen, '保存图片')
  await expect(app.toast).toContainText('图片加载失败，无法生成海报')
})

test("with the company's own mini program, the sheet opens that", async ({ app }) => {
  app.shops.web.run('UPDATE skus SET wechatShopOnsaleStatus = 1 WHERE id = ?', chips.id)
  // The goods need a post before the album's card can be shared further down.
  publishGoods(app.shops.web, chips.spuId)
  await actOutside(app, 'miniProgram/release', { version: '2.0.9' })
  await findChips(app)
  await shareFromList(app, '商品链接', '小程序')
  await expect(app.window).toContainText(`gh_shop${cidOf(app)}`)
  // Opened in the company's own program, the path carries an extra shareModal parameter that the
  // plain goods page lacks.
  await expectSent(app, `${goodsPage(app)}&shareModal=true`)

  // The post's card becomes a poster, whose code needs a newer release than this.
  const code = app.page.waitForRequest(/shoppost\/common\/\d+\/createwxaqrcode/)
  await shareFromList(app, '云相册', '动态卡片')
  await code
  expect((await saveAndScan(app)).text).toContain('goPage=shopPost')
})

test('whoever is led to publish goods first reads why', async ({ app }) => {
  await findChips(app)
  // These goods have no post yet, so the choice leads to the publishing screen, with its album
  // switch already on and the reason in a toast.
  await shareFromList(app, '云相册', '相册卡片')
  await expect(app.screen.getByRole('switch', { name: '发布到云相册' })).toBeChecked()
  await expect(app.toast).toContainText('发布后才能分享相册~')
})

test("the album's poster is saved", async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.goodsAlbum')
  await flip(app.screen, '底部标语')
  const text = `pages/start/index?goPage=shopPost&cid=${cidOf(app)}`
  // toEqual permits no further fields, so text, width and height are the whole result of the scan.
  expect(await saveAndScan(app)).toEqual({ text, width: 1168, height: 1902 })
  await expect(app.toast).toContainText('已保存到手机相册！')
})

test('the shop has posters with and without a mini-program code', async ({ app, page }) => {
  await app.signIn()
  await app.open('eventmenu.brdShopPhotoAlbum')
  const text = `pages/start/index?cid=${cidOf(app)}&salerId=1`
  expect(await sendAndScan(app)).toEqual([{ text, width: 1136, height: 1440 }])
  await tap(app.screen, '二维码')
  expect(await saveAndScan(app)).toMatchObject({ text, width: 430 })

  // Leaves the screen and opens it again after the route is blocked, so that the code is requested
  // anew and fails this time.
  await app.pressBack()
  await page.route(/createWxaQrcodeBase64/, (route) => route.abort())
  await app.open('eventmenu.brdShopPhotoAlbum')
  const link = { text: `${app.address}/brd/${cidOf(app)}&salerId=1` }
  expect(await sendAndScan(app)).toMatchObject([link])
  // With a single kind of poster left there is nothing to switch between, and the tabs are gone.
  await expect(app.screen.getByRole('tab')).toHaveCount(0)
  await tap(app.screen, '二维码')
  expect(await sendAndScan(app)).toMatchObject([{ ...link, width: 234 }])
  // The bare code is measured apart for sending and saving: 234 wide when sent, 400 when saved,
  // against 430 for the mini-program code above.
  expect(await saveAndScan(app)).toMatchObject({ ...link, width: 400 })
})

test('a post shares its first goods, never its own id', async ({ app }) => {
  const db = app.shops.web
  db.run('UPDATE skus SET wechatShopOnsaleStatus = 1 WHERE id = ?', chips.id)
  // Dated one second ahead so that this post heads the feed, because share below presses the first
  // button it finds.
  publishGoods(db, chips.spuId, Date.now() + 1000)
  const postId = db.value('SELECT id FROM posts WHERE spuId = ?', chips.spuId)
  await app.signIn()
  await app.open('eventmenu.brdShopPhotoAlbumNews')
  // The exact name keeps out buttons whose label merely contains the word for sharing.
  const share = () => app.screen.getByRole('button', { name: '分享', exact: true }).first().click()
  await share()
  await takeWay(app, '商品链接', '小程序')
  await expectSent(app, goodsPage(app))
  await share()
  await takeWay(app, '云相册', '动态卡片')
  // The album's card names the post by its id, whereas the link before it led to the goods.
  await expectSent(app, `goPage=goodsPost&cid=${cidOf(app)}&goodsPostId=${postId}&salerId=1`)
})

test("goods are shared from their picture in a sale's picker", async ({ app }) => {
  app.shops.web.run('UPDATE skus SET wechatShopOnsaleStatus = 1 WHERE id = ?', chips.id)
  await signInAndOpenSale(app)
  await tap(app.screen, '添加商品')
  const row = await findInPicker(app, chips.name)
  await tap(row, '查看大图')
  await tap(app.window, '分享商品')
  await takeWay(app, '商品链接', '小程序')
  await expectSent(app, goodsPage(app))

  // The row can be used again, as the picker is still open behind the window that was closed.
  await tap(row, '查看大图')
  await tap(app.window.getByRole('dialog', { name: '查看图片' }), '商品详情')
  await app.expectState('eventmenu.goodScanMain')
})

test("a poster names no price while the shop's settings are unknown", async ({ app, page }) => {
  app.shops.web.run('UPDATE skus SET wechatShopOnsaleStatus = 1 WHERE id = ?', chips.id)
  // Answers with a refusal that holds no settings, leaving the app without a rule on whether
  // prices may be shown.
  await page.route('**/getWechatShopBaseConfig.ac', (route) =>
    route.fulfill({ json: { statusCode: 0, content: '没有权限' } }),
  )
  await findChips(app)
  // Replaces the canvas's text drawing with a recorder, since painted text cannot be read back
  // from the page. It must be in place before the poster is painted. The handle points to the live
  // array, so later reads include texts added in the meantime.
  const painted = await page.evaluateHandle(() => {
    const texts: string[] = []
    CanvasRenderingContext2D.prototype.fillText = (text) => void texts.push(text)
    return texts
  })
  await shareFromList(app, '图片', '二维码海报')
  await expect.poll(() => painted.jsonValue()).toContain('***')
  // Joined into one string, the texts are searched for the price anywhere inside them. On the
  // array itself, toContain would compare whole entries.
  expect((await painted.jsonValue()).join()).not.toContain('6.5')
})
