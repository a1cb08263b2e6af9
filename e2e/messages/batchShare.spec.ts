/*
 * Carries one changed price through selecting, repricing, adding goods, sharing and quoting. A
 * single test drives the whole path in one session, since each step starts from the state the step
 * before it left: the selection and the changed price must outlive the page changes in between.
 */
import { button, field, tap } from '../support/controls'
import { expect, test } from '../support/test'

test('goods are repriced, added to, shared, and quoted at the same prices', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.wechatSelfOrderPageView')
  await app.window.getByRole('button', { name: '立即体验' }).click()
  await tap(app.screen, '开始推款')
  await app.expectState('eventmenu.wechatSelectGoodsList')

  const tick = (name: string) => app.screen.getByRole('checkbox', { name: `选择${name}` }).click()
  await tick('清泉山 天然矿泉水')
  await tap(app.screen, '下一步')
  const price = (unit: string) => button(app.screen, new RegExp(`^${unit} ¥`))
  await price('瓶').click()
  // Two decimal points make no number, so the dialog has to stay open for a second attempt.
  await field(app.dialog, '临时改价').fill('1.5.55')
  await tap(app.dialog, '确认')
  await expect(app.dialog).toContainText('请输入正确的价格')
  await field(app.dialog, '临时改价').fill('1.555')
  await tap(app.dialog, '确认')
  await expect(price('瓶')).toContainText('¥1.55')
  // 37.32 is 24 times the typed 1.555, while 24 times the shown 1.55 would be 37.20. The case
  // price therefore comes from the full value, not from the shortened one.
  await expect(price('箱')).toContainText('¥37.32')

  await tap(app.screen, '添加商品')
  await expect(app.screen.locator('.selection-bar')).toContainText('已选 1')
  await tick('柔云 抽纸')
  await tap(app.screen, '下一步')
  await app.expectState('eventmenu.modifyPriceSharing')
  await expect(price('提')).toBeVisible()
  await expect(price('瓶')).toContainText('¥1.55')

  await tap(app.screen, '分享到小程序')
  await tap(app.window, '完成')
  await app.answer('客户可直接点击小程序链接看款、下单', '知道了')
  const outside = await app.page.request.get(`${app.address}/outside`)
  expect(await outside.text()).toContain('清泉山 天然矿泉水 ¥37.32/箱')

  await tap(app.screen, '生成报价单')
  await expect(app.window).toContainText('报价单已生成')
  await tap(app.window, '查看报价单')
  await app.expectState('eventmenu.orderQuotationDetail')
  await expect(app.screen).toContainText('37.32')
})
