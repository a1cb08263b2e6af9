import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { writeSetting } from '../../backend/frame/settings'
import { ownPostOf } from '../../backend/goods/posts'
import { fixedOrderSn } from '../../backend/sales/seed/fixedSales'
import type { App } from '../support/app'
import { scanPicture } from '../support/codes'
import { button, choose, tap } from '../support/controls'
import { chooseFromMenu, openFixedOrder } from '../support/orders'
import { actOutside } from '../support/outside'
import { lineOf } from '../support/sale'
import { expect, test } from '../support/test'

const group = (app: App, name: string) => app.window.getByRole('region', { name, exact: true })
const picture = (app: App) => app.window.getByRole('img', { name: '分享的图片' })

/** Waits for what would be sent, and closes it. */
async function expectSent(app: App, title: string, text?: string | RegExp) {
  const heading = app.window.getByRole('heading', { name: title, exact: true })
  await expect(heading).toBeVisible()
  if (text) await expect(app.window).toContainText(text)
  await tap(app.window, '完成')
  await expect(heading).toHaveCount(0)
}

async function expectPictureSent(app: App) {
  await expect(picture(app)).toHaveJSProperty('complete', true)
  const { width, height } = await picture(app).evaluate((shown: HTMLImageElement) => ({
    width: shown.naturalWidth,
    height: shown.naturalHeight,
  }))
  expect(Math.min(width, height)).toBeGreaterThan(300)
  await expectSent(app, '分享')
}

test('an order goes out as both pictures, and the button repeats the way that was kept', async ({
  app,
}) => {
  await app.signIn()
  const ordersSn = await openFixedOrder(app, 'yesterday')
  await tap(app.screen, '分享单据')
  await tap(group(app, '图片（有商品图）'), '微信图片')
  await expectPictureSent(app)

  await tap(app.screen, '分享单据')
  await app.window.getByRole('checkbox').click()
  await tap(group(app, '图片'), '微信图片')
  await expectPictureSent(app)
  await tap(app.screen, '微信图片')
  await expectPictureSent(app)
  await expect(app.screen).toContainText('打印次数未打印')

  // Without the tick the way is forgotten, but this visit keeps its button.
  await chooseFromMenu(app, '分享单据')
  await tap(group(app, '图片'), '企微图片')
  await expectPictureSent(app)
  await expect(button(app.screen, '微信图片')).toBeVisible()
  await app.pressBack()
  await app.expectState('eventmenu.main')
  await app.open('eventmenu.saleDetail', { ordersSn })
  await expect(button(app.screen, '分享单据')).toBeVisible()
})

test('an order is sent as a card or a link, its client invited, and both tickets lead back to it', async ({
  app,
  page,
}) => {
  await app.signIn()
  const ordersSn = await openFixedOrder(app, 'yesterday')
  const shareAs = async (way: string) => {
    await tap(app.screen, '分享单据')
    await tap(group(app, '小程序'), way)
  }
  const codeOnTicket = async () => {
    await shareAs('电子小票')
    const ticket = app.window.getByRole('img', { name: '电子小票' })
    const { text } = await scanPicture(page, (await ticket.getAttribute('src')) ?? '')
    await app.pressBack()
    await expect(ticket).toHaveCount(0)
    return text ?? ''
  }

  // Nothing is chosen yet, so the ticket carries the short link of the web page.
  const reply = await page.request.get(await codeOnTicket())
  expect(await reply.text()).toContain(ordersSn)

  await shareAs('微信小程序')
  await tap(app.window, '邀请客户关注')
  await expectSent(app, '发送给微信好友', /邀请您关注，请接受[^]*type=appShare/)

  await shareAs('微信小程序')
  await app.window.getByRole('checkbox').click()
  await tap(app.window, '直接分享单据')
  await expectSent(app, '打开小程序', `"ordersSn":"${ordersSn}"`)
  await shareAs('微信小程序')
  await expectSent(app, '发送给微信好友', 'goPage=offlineDetail')
  expect(await codeOnTicket()).toMatch(new RegExp(`uuid=[\\w-]+&ordersSn=${ordersSn}$`))

  await shareAs('企微小程序')
  await expectSent(app, '打开小程序', '"shareType":"wwx"')
  await shareAs('服务小程序')
  await expectSent(app, '发送给微信好友', `offlineOrderDetail/index?cid=1001&ordersSn=${ordersSn}`)
  await shareAs('原网页')
  await tap(app.window, '分享原网页')
  await app.answer('确认离开当前APP', '确认')
  await expectSent(app, '发送给微信好友', '打开分享的链接')
})

test('a ticket is drawn where fonts and late pictures are waited for in vain', async ({
  app,
  page,
}) => {
  await page.addInitScript(() => {
    // Of a frame, iOS 13 may never tell that its fonts are ready.
    if (window !== top) {
      Object.defineProperty(FontFaceSet.prototype, 'ready', { value: new Promise(() => undefined) })
    }
    // On iOS 15, the copy of a picture that loads late never does.
    const { cloneNode } = Node.prototype
    Node.prototype.cloneNode = function (isDeep) {
      const copy = cloneNode.call(this, isDeep)
      if (this instanceof HTMLImageElement && this.loading === 'lazy') {
        Object.defineProperties(copy, {
          complete: { value: false },
          onload: { set: () => undefined },
        })
      }
      return copy
    }
  })
  await app.signIn()
  await openFixedOrder(app, 'yesterday')
  await expect(app.screen.locator('img[loading=lazy]').first()).toBeVisible()
  await tap(app.screen, '分享单据')
  await tap(group(app, '小程序'), '电子小票')
  await expect(app.window.getByRole('img', { name: '电子小票' })).toBeVisible()
})

test('a company with a mini program of its own is advised once to share through it', async ({
  app,
}) => {
  await actOutside(app, 'miniProgram/release', { version: '2.7.7' })
  writeSetting(app.shops.web, 'receiptWholesaleAvailable', 1)
  await app.signIn()
  await openFixedOrder(app, 'yesterday')
  await tap(app.screen, '分享单据')
  await app.answer('建议将分享销售单的类型设置为“专属品牌小程序”', '确认更改')
  await tap(group(app, '小程序'), '微信小程序')
  await tap(app.window, '直接分享单据')
  await expectSent(app, '打开小程序', 'gh_shop1001')

  await app.open('eventmenu.personSetting', {})
  await expect(app.screen).toContainText(/分享销售单（电子小票）\s*自有小程序/)
})

test('a changed draft, a return and a sale at the till are shared', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.saleEdit', { ordersSn: fixedOrderSn(app.shops.web, 'draft') })
  await tap(lineOf(app, GOODS.tissue.name), '增加')
  await chooseFromMenu(app, '微信图片(有商品图)')
  await app.answer('单据有未保存的修改', '保存并分享')
  await expectPictureSent(app)

  await app.open('eventmenu.saleReturnDetail', {
    ordersSn: fixedOrderSn(app.shops.web, 'returned'),
  })
  await tap(app.screen, '分享单据')
  await expect(group(app, '图片（有商品图）')).toHaveCount(0)
  await tap(group(app, '图片'), '保存图片')
  await expect(app.toast).toContainText('已将单据图片保存到您的手机相册中！')
  await tap(app.screen, '分享单据')
  await tap(group(app, '小程序'), '电子小票')
  await expect(app.window.getByRole('img', { name: '电子小票' })).toBeVisible()

  const ordersSn = fixedOrderSn(app.shops.web, 'yesterday')
  await app.open('eventmenu.saleSuccessModal', { ordersSn })
  await tap(app.screen, '分享单据')
  await tap(group(app, '图片'), '企微图片')
  await expectPictureSent(app)
})

test("an order's goods are published in the album, and its tip leads to the online payment", async ({
  app,
}) => {
  writeSetting(app.shops.web, 'barpayAppOpen', 0)
  await app.signIn()
  await openFixedOrder(app, 'yesterday')
  await chooseFromMenu(app, '发布到云相册')
  await choose(app, '一键发布本单商品')
  await app.answer('发布成功，赶紧分享相册给客户、下游吧，提升商品曝光~', '取消')
  expect(ownPostOf(app.shops.web, GOODS.tissue.spuId)).toMatchObject({ status: 1 })

  await tap(app.screen, /开启在线支付/)
  await tap(app.window, '开启电子小票在线支付')
  await expect(app.screen.getByRole('switch', { name: '电子小票支持在线支付' })).toBeInViewport()
})
