/*
 * Tests the business card from both ends: editing and sharing it, and previewing it inside a mini
 * program. The first test works through the form and counts rows in the shop's database after the
 * saves, so duplicates and lost pictures show up there. The second writes a finished card straight
 * into the table and changes the mini program's version between taps.
 */
import { ACCOUNTS } from '../../backend/session/accounts'
import { choose, field, tap } from '../support/controls'
import { choosePictures } from '../support/devices'
import { actOutside } from '../support/outside'
import { expect, test } from '../support/test'

test('a business card is saved once, shared, and keeps a picture until it is saved without', async ({
  app,
  page,
}) => {
  const count = (table: string) => app.shops.web.value(`SELECT count(*) FROM ${table}`)
  await app.signIn()
  await tap(app.screen.getByRole('navigation'), '销售')
  await expect(app.screen).toContainText('收款二维码')
  await tap(app.screen, /智能名片/)
  await expect(field(app.screen, '其他号码')).not.toHaveValue('')
  // Sharing an unsaved card offers to save it first, and that save is refused while the region is
  // empty.
  await tap(app.screen, '分享')
  await app.answer('数据未保存，是否保存？', '保存')
  await expect(app.toast).toContainText('省市区不能为空')

  await tap(app.screen, /^地区/)
  await tap(app.window, '确认')
  await field(app.screen, '详细地址').fill('茶市街 18 号')
  await field(app.screen, '简介').fill('茶叶批发')
  await tap(app.screen, '添加图片')
  await choosePictures(page, () => choose(app, '从相册选择'))
  await expect(app.screen).toContainText('图片（1/3）')
  // The first answer to the save gets lost, yet one card and one picture must be stored, not two.
  await app.loseNextAnswer('userCard/saveOrUpdate.ac')
  await tap(app.screen, '保存')
  await expect(app.toast).toContainText('名片保存成功')
  expect([count('userCards'), count('userCardPictures')]).toEqual([1, 1])

  await tap(app.screen, '删除图片')
  await tap(app.screen, '分享')
  // Declining drops the deletion: the stored picture is back on the form, so the save below still
  // keeps one and 删除图片 can be tapped again.
  await app.answer('数据未保存，是否保存？', '取消')
  await expect(app.window).toContainText('的名片，欢迎查看')
  await tap(app.window, '完成')
  await expect(app.toast).toContainText('分享成功')
  await tap(app.screen, '保存')
  await expect(app.toast).toContainText('名片保存成功')
  expect(count('userCardPictures')).toBe(1)

  await tap(app.screen, '删除图片')
  await tap(app.screen, '名片图片')
  await app.answer('数据未保存，是否保存？', '保存')
  await expect(app.window.getByAltText('名片的小程序码')).toBeVisible()
  expect(count('userCardPictures')).toBe(0)
  // The wait and the tap start together, so a quick download is not missed.
  await Promise.all([page.waitForEvent('download'), tap(app.window, '保存图片')])
  await expect(app.toast).toContainText('保存图片成功')
})

test("the preview shows a code only in a new enough mini program of the company's own", async ({
  app,
}) => {
  const card = { companyName: '国华', userName: '陈国华', cellphone: '13800000001' }
  app.shops.web.insert('userCards', { userId: ACCOUNTS.owner.id, json: JSON.stringify(card) })
  await app.signIn()
  await app.open('eventmenu.intelligentCard')
  await actOutside(app, 'miniProgram/release', { version: '1.8.2' })
  await tap(app.screen, '预览')
  await expect(app.page.getByText(/businessCard.*origin=preview/)).toBeVisible()
  await app.pressBack()
  // As text 1.10.0 sorts before 1.8.2, so this pair tells a comparison by number from one by
  // letters.
  await actOutside(app, 'miniProgram/release', { version: '1.10.0' })
  await tap(app.screen, '分享')
  await expect(app.page.getByText(/businessCard.*origin=preview/)).toBeVisible()
  await app.pressBack()
  await tap(app.screen, '预览')
  await expect(app.toast).toContainText('截图进入微信')
  await expect(app.window.getByAltText('名片的小程序码')).toBeVisible()
})
