/*
 * Takes the official account from its authorisation to fans, automatic replies and the menu. What
 * happens on the platform's side is played by actOutside, such as granting access or a fan writing
 * in. The outcome is checked in the tables fans, fanMessages and accountMenu. The first test
 * withdraws the authorisation before signing in, so that the app has to ask for it.
 */
import { FANS } from '../../backend/clients/fans'
import { CLIENTS } from '../../backend/books/seed/fixed'
import { field, tap } from '../support/controls'
import { actOutside } from '../support/outside'
import { expect, test } from '../support/test'

test('the account is authorised, and a fan linked to a client', async ({ app }) => {
  await actOutside(app, 'officialAccount/withdraw')
  await app.signIn()
  await app.open('eventmenu.weChatPlatform')
  await tap(app.screen, '粉丝管理')
  await tap(app.window, '授权公众号')
  await tap(app.screen, '已完成授权')
  // Saying that it is done is not enough: without the grant the page has to stay and allow a
  // second try.
  await expect(app.toast).toContainText('公众号还未授权')
  await actOutside(app, 'officialAccount/grant')
  await tap(app.screen, '已完成授权')
  await expect(app.window).toContainText('公众号授权成功')
  await tap(app.window, '我知道了')

  await tap(app.screen, '粉丝管理')
  const fan = app.screen.locator('.list-row', { hasText: FANS.free.nickname })
  await tap(fan, '关联客户')
  await field(app.window, '名称/电话').or(app.window.getByRole('searchbox')).fill('王秀英')
  await app.window.getByText('王秀英').first().click()
  // The client already belongs to another fan, and accepting this question moves the link.
  await app.answer(`该客户已关联粉丝：${FANS.linked.nickname}`)
  await expect(fan).toContainText(`已关联客户：${CLIENTS.member.clientName}`)
  const linked = 'SELECT id FROM fans WHERE clientId IS NOT NULL'
  // Exactly one row: the free fan has gained the client and the linked fan has lost it, so the
  // client is not tied to two.
  expect(app.shops.web.all(linked)).toEqual([{ id: FANS.free.id }])

  // Opened for one fan, the search still finds the others.
  await app.open('eventmenu.fansManagement', { keyWord: FANS.free.id, useIdSearch: true })
  await expect(app.screen.locator('.list-row')).toHaveCount(1)
  await app.screen.getByRole('searchbox').fill(FANS.linked.nickname)
  await expect(app.screen.locator('.list-row')).toContainText(FANS.linked.nickname)
})

test('a keyword is answered, and a menu published', async ({ app, page }) => {
  await app.signIn()
  // The tap comes before the list.
  await page.route(/getAutoReplyList/, (route) => setTimeout(() => route.continue(), 1000), {
    times: 1,
  })
  await app.open('eventmenu.autoReply')
  await tap(app.screen, '新增回复')
  // The page has to wait for the delayed list before it can tell that such a reply exists.
  await app.answer('已存在被关注回复,请编辑')
  await app.screen.getByText('关键词', { exact: true }).click()
  await tap(app.screen, '新增回复')
  await field(app.window, '关键词').fill('新品')
  await field(app.window, '回复内容').click()
  await page.keyboard.type('您好')
  // Two returns leave an empty line, which must come out as two line breaks in the stored text.
  await page.keyboard.press('Enter')
  await page.keyboard.press('Enter')
  await page.keyboard.type('今天到货：')
  await tap(app.window, '插入超链接')
  await field(app.window, '链接地址').fill('https://shop.example/new?a=1&b=2')
  await field(app.window, '链接名称').fill('点这里')
  await tap(app.window, '确定')
  await expect(field(app.window, '回复内容')).toContainText('今天到货：点这里')
  await tap(app.window, '保存')
  await expect(app.screen).toContainText('今天到货：点这里')
  await actOutside(app, 'wechatFan/write', { fanId: String(FANS.free.id), text: '新品' })
  const reply = 'SELECT content FROM fanMessages ORDER BY id DESC LIMIT 1'
  expect(app.shops.web.value(reply)).toBe(
    '您好<br/><br/>今天到货：<a href="https://shop.example/new?a=1&b=2">点这里</a>',
  )

  await app.open('eventmenu.wechatMenu')
  await tap(app.screen, '添加一级菜单')
  await field(app.window, '菜单名称').fill('官网')
  await tap(app.window, /^点击后/)
  await app.window.getByRole('radio', { name: '打开网页' }).click()
  await field(app.window, '网页链接').fill('https://shop.example')
  await tap(app.window, '确定')
  await app.pressBack()
  // Leaving with an unpublished menu raises a question, and 取消 keeps the page open for publishing.
  await app.answer('未发布到微信公众平台', '取消')
  await tap(app.screen, /发布菜单/)
  await app.answer('预计5分钟后在公众号显示')
  const menu = JSON.parse(app.shops.web.value<string>('SELECT json FROM accountMenu') ?? '[]')
  // The two entries in front may hold anything, but there must be three in all, with the new one
  // last.
  expect(menu).toMatchObject([{}, {}, { name: '官网', type: 'view', key: null }])
})
