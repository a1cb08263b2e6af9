/*
 * These browser tests turn a goods label into form fields through the 标签识别 window. The first fills
 * a new item twice, to see which fields a second label may change. The other reads labels on a
 * sale, where the number either finds goods, meets an unknown number, or leads on to a new item
 * that comes back to the sale.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { ACCOUNTS } from '../../backend/session/accounts'
import { button, field, tap } from '../support/controls'
import { expect, test } from '../support/test'

test('a label fills a new goods item, also without the published rules', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.goodEdit')
  // This has to be armed before 标签识别 is tapped, or the request would already have gone out.
  await app.loseNextRequest('e88778ac302a05ad71645b5ef240f2f9.json')
  await tap(app.screen, '标签识别')
  await tap(app.window, '知道了')
  await tap(app.window, '识别')
  await expect(app.toast).toContainText('已填写识别信息')
  await expect(field(app.screen, '商品名称')).toHaveValue('纯棉圆领T恤')
  await expect(field(app.screen, '销售价')).toHaveValue(/129/)

  await tap(app.screen, '标签识别')
  await field(app.window, '标签文字').fill('品名：围巾\n款号：WJ01\n¥59')
  await tap(app.window, '识别')
  // Of the second label only the 货号 arrives. Name and price already hold values from the first, so
  // 围巾 and 59 must not replace them.
  await expect(field(app.screen, '货号')).toHaveValue('WJ01')
  await expect(field(app.screen, '商品名称')).toHaveValue('纯棉圆领T恤')
  await expect(field(app.screen, '销售价')).toHaveValue(/129/)
})

test('holding the scan button of a sale switches it to labels', async ({ app }) => {
  // Kept apart from readLabel because a held scan button opens the window by itself, with no tap
  // on 标签识别.
  async function fillLabel(goodsSn: string) {
    await field(app.window, '标签文字').fill(`货号：${goodsSn}`)
    await tap(app.window, '识别')
  }
  async function readLabel(goodsSn: string) {
    await tap(app.screen, '标签识别')
    await fillLabel(goodsSn)
  }
  await app.signIn()
  // A label tells no serial number, whatever else she scans.
  await app.page.evaluate((userId) => {
    localStorage.setItem(`isSerialNumberSearchLocalStorage_${userId}`, '1')
  }, ACCOUNTS.owner.id)
  await app.open('eventmenu.saleEdit')
  // The delay is the time in milliseconds between press and release, so this is a hold and not a
  // tap.
  await button(app.screen, '扫码').click({ delay: 2300 })
  await fillLabel(GOODS.chips.goodsSn)
  await expect(app.window).toContainText(`商品明细`)
  await tap(app.window.getByRole('region', { name: '数量' }), '增加')
  await tap(app.window, '确定')
  await expect(app.screen).toContainText(GOODS.chips.name)
  await expect(button(app.screen, '数量')).toHaveText('2')

  await readLabel('NEW-77')
  await expect(app.toast).toContainText('找不到货号为 NEW-77 的商品')
  await app.open('eventmenu.saleEditForRetail')
  await readLabel('NEW-77')
  // Unlike the ordinary sale, which only shows a toast, the retail sale offers to create the
  // goods. The number is carried into the editor, and saving returns to the sale with the new
  // item's details open.
  await app.answer('找不到 NEW-77 的商品', '前往新增')
  await expect(field(app.screen, '货号')).toHaveValue('NEW-77')
  await field(app.screen, '商品名称').fill('羊绒围巾')
  await tap(app.screen, '保存')
  await expect(app.window).toContainText(/商品明细\s*羊绒围巾/)
})
