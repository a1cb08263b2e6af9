/*
 * Exercises the lists that goods are described with: categories, specs and their values, barcode
 * rules, brands and client categories. The entries are changed partly on their own pages and
 * partly from inside the goods editor, which must keep showing what is true after a rename or a
 * deletion. Several tests drop a request or an answer first, or change the database directly, to
 * see whether the page recovers. They run as the owner.
 */
import type { Locator } from '@playwright/test'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import type { App } from '../support/app'
import { button, choose } from '../support/controls'
import { choosePictures } from '../support/devices'
import { expect, test } from '../support/test'

/**
 * The dialog's title is also the label of its text field, so one string finds both the field and
 * the dialog to confirm.
 */
async function giveName(app: App, title: string, name: string) {
  await app.dialog.getByRole('textbox', { name: title }).fill(name)
  await app.answer(title, '确认')
}

/**
 * The row's edit button opens a menu in a window, and the action is chosen there. The list can be
 * the screen itself or a window that lies over it.
 */
async function useRowMenu(app: App, list: Locator, name: string, action: string) {
  await button(list, `编辑${name}`).click()
  await button(app.window, action).click()
}

test.beforeEach(({ app }) => app.signIn('owner'))

test('a category is added with a picture, moved, and deleted once it is empty', async ({ app }) => {
  await app.open('eventmenu.goodsCategory')
  await button(app.screen, '新增分类').click()
  await app.window.getByLabel('分类名称').fill('酒水饮料')
  await button(app.window, '保存').click()
  await expect(app.toast).toHaveText('分类名称已存在！')

  await app.window.getByLabel('分类名称').fill('节日礼品')
  await button(app.window, '选择分类图片').click()
  await choosePictures(app.page, () => app.page.getByText('从相册中选择').click())
  await expect(button(app.window, '移除')).toBeVisible()
  // The category is stored although its answer gets lost, so saving must end with one entry of
  // that name and not two.
  await app.loseNextAnswer('categorySaveOrUpdate.ac')
  await button(app.window, '保存').click()
  await expect(app.screen.getByText('节日礼品')).toHaveCount(1)
  const sql = `SELECT imgUrl FROM categories WHERE name = '节日礼品'`
  expect(app.shops.web.value(sql)).toContain('/')
  await useRowMenu(app, app.screen, '节日礼品', '编辑')
  await button(app.window, '移除').click()
  // Listening starts before the save, since the request body is what is tested here: an emptied
  // picture has to be sent as an empty string.
  const sent = app.page.waitForRequest(/categorySaveOrUpdate/)
  await button(app.window, '保存').click()
  // Left out, it would stay as it is.
  expect((await sent).postDataJSON()).toMatchObject({ imgUrl: '' })

  // A subcategory is added to make the parent undeletable. The deletion goes through only after
  // the child has moved elsewhere.
  await useRowMenu(app, app.screen, '节日礼品', '新增子分类')
  await app.window.getByLabel('分类名称').fill('月饼')
  await button(app.window, '保存').click()
  await useRowMenu(app, app.screen, '节日礼品', '删除')
  await app.answer('您确认要删除节日礼品?', '确认')
  await expect(app.toast).toHaveText('删除失败，请先删除此分类的所有子类别！')

  await useRowMenu(app, app.screen, '月饼', '编辑')
  await app.window.getByRole('button', { name: '上级分类' }).click()
  await expect(app.window.getByRole('radio', { name: '节日礼品' })).toBeChecked()
  // A category must not be offered as its own parent, which would cut it off from the tree in a
  // circle.
  await expect(app.window.getByRole('radio', { name: '月饼' })).toHaveCount(0)
  await app.window.getByRole('radio', { name: '休闲食品' }).click()
  await button(app.window, '保存').click()
  // The moved entry now sits under another parent, so it no longer shows in this list.
  await expect(app.screen.getByText('月饼')).toHaveCount(0)
  await useRowMenu(app, app.screen, '节日礼品', '删除')
  await app.answer('您确认要删除节日礼品?', '确认')
  await expect(app.screen.getByText('节日礼品')).toHaveCount(0)
})

test('a spec is made and filled, its values are dragged into order, and it is deleted', async ({
  app,
  page,
}) => {
  await app.open('eventmenu.specList')
  await button(app.screen, '新增规格').click()
  await giveName(app, '新增规格', '颜色')
  // The name is taken already. The dialog stays open after the refusal, so the next call can type
  // over it.
  await expect(app.toast).toHaveText('规格名称重复!')
  await giveName(app, '新增规格', '材质')
  for (const name of ['棉', '麻', '丝']) {
    await button(app.window, '新增规格值').click()
    await app.window.getByRole('textbox', { name: '规格值' }).fill(name)
    await button(app.window, '保存').click()
    await expect(button(app.window, name)).toBeVisible()
  }

  await button(app.window, '编辑').click()
  const values = app.window.getByRole('button', { name: /^编辑/ })
  const handles = app.window.getByLabel('拖动排序')
  // Leaves the button pressed until the list itself shows the new order, because letting go
  // earlier could drop the row in its old place. Passing over the second row gives the drag a step
  // in between, and force skips the check that the dragged row would fail by covering its target.
  async function dragLastToTop() {
    await handles.last().hover()
    await page.mouse.down()
    await handles.nth(1).hover({ force: true })
    await handles.first().hover({ force: true })
    await expect(values.first()).toHaveText('丝')
    await page.mouse.up()
  }
  // The first drag is not stored, so the list has to fall back to its former order instead of
  // showing one that the shop does not have.
  await app.loseNextRequest('propertyValueMove.ac')
  await dragLastToTop()
  await expect(app.toast).toContainText('网络连接失败')
  await expect(values).toHaveText(['棉', '麻', '丝'])
  await dragLastToTop()
  await expect(app.toast).toHaveText('规格值排序成功！')
  await expect(values).toHaveText(['丝', '棉', '麻'])

  await values.first().click()
  // Set behind the window that was opened a line earlier, so the rename is sent by a page that
  // never saw the mark. It must survive, and the row then reads as name and mark together.
  app.shops.web.run("UPDATE specValues SET defaultType = 1 WHERE name = '丝'")
  await app.window.getByRole('textbox', { name: '规格值' }).fill('真丝')
  await button(app.window, '保存').click()
  await expect(values.first()).toHaveText('真丝默认')

  await app.pressBack()
  await button(app.window, '完成').click()
  await button(app.screen, '编辑').click()
  await app.screen.getByText('材质').click()
  await button(app.screen, '删除').click()
  await app.answer('你确定要删除材质', '删除')
  await expect(app.screen.getByText('材质')).toHaveCount(0)

  await button(app.screen, '导入常用规格').click()
  await button(app.window, '导入鞋码').click()
  await app.screen.getByText('鞋码').click()
  // One size from the men's group is enough to show that the import brought values in their
  // groups, not just the name of the spec.
  await expect(app.window.getByRole('region', { name: '男鞋' })).toContainText('45')
})

test('barcode rules are checked and saved, and fill the barcodes that are missing', async ({
  app,
}) => {
  // Gives the generator at least one item to fill, whose new barcode is read back below.
  app.shops.web.run('UPDATE goodsUnits SET barCode = NULL WHERE goodsId = ?', GOODS.chips.id)
  await app.open('eventmenu.generateBarCode')
  const factoryCode = app.screen.getByLabel('厂商识别码').last()
  await factoryCode.fill('6912')
  await button(app.screen, '保存').click()
  await expect(app.toast).toHaveText('请检查8位厂商识别码')

  await factoryCode.fill('69123456')
  // A code that starts with 69 is questioned first. Choosing to change it leads back to the field,
  // where one starting with 28 is typed instead.
  await button(app.screen, '保存').click()
  await app.answer('69开头', '修改')
  await factoryCode.fill('28123456')
  await app.screen.getByText('为无条码单品补充条码').click()
  await app.answer('对所有无条码单品自动生成条码', '确认生成')
  await expect(app.toast).toContainText('操作成功，共补充了')
  const barCode = app.shops.web.value('SELECT barCode FROM goods WHERE id = ?', GOODS.chips.id)
  // The eight typed digits and five further ones make a barcode of thirteen.
  expect(barCode).toMatch(/^28123456\d{5}$/)

  await button(app.screen, '保存').click()
  await expect(app.toast).toHaveText('保存成功')
})

test('the goods item follows its brand when that is made, renamed and deleted', async ({ app }) => {
  await app.open('eventmenu.goodEdit')
  const brand = app.screen.getByRole('button', { name: /^品牌/ })
  await brand.click()
  await button(app.window, '新增').click()
  // The first attempt does not get through. The dialog must keep the typed name, because the
  // second confirmation fills in nothing.
  await app.loseNextRequest('blandSaveOrUpdate.ac')
  await giveName(app, '新增品牌', '山泉')
  await expect(app.toast).toContainText('网络')
  await app.answer('新增品牌', '确认')
  await expect(brand).toContainText('山泉')

  await brand.click()
  await useRowMenu(app, app.window, '山泉', '编辑')
  await giveName(app, '编辑品牌', '山涧')
  // This brand is used by goods, so its deletion is refused, while the unused one further down can
  // go.
  await useRowMenu(app, app.window, '棉语', '删除')
  await app.answer('您确认要删除棉语?', '确认')
  await expect(app.toast).toHaveText('删除失败，不能删除已被使用的品牌！')
  await app.pressBack()
  await expect(brand).toContainText('山涧')

  await brand.click()
  await useRowMenu(app, app.window, '山涧', '删除')
  await app.answer('您确认要删除山涧?', '确认')
  await expect(app.toast).toHaveText('删除成功！')
  await app.pressBack()
  // The chosen brand no longer exists, so the editor has to drop it and ask for a choice again.
  await expect(brand).toContainText('请选择')
})

test('a tap on the brand that came with the goods confirms it, and the next one clears it', async ({
  app,
}) => {
  const spuId = app.shops.web.value<number>(`SELECT id FROM spus WHERE name = '棉语 碎花连衣裙'`)
  await app.open('eventmenu.goodEdit', { spuId })
  const brand = app.screen.getByRole('button', { name: /^品牌/ })
  // Each entry is what the field reads after one more tap on the same brand: it stays the first
  // time and is empty the second.
  for (const shown of ['棉语', '请选择']) {
    await brand.click()
    await choose(app, '棉语')
    await expect(brand).toContainText(shown)
  }
})

test('a colour that was sold stays with its goods item, and unconfirmed values are dropped', async ({
  app,
}) => {
  const spuId = app.shops.web.value<number>(`SELECT id FROM spus WHERE name = '棉语 碎花连衣裙'`)
  // A fourth spec has to exist, or there would be nothing to choose when the limit of three is
  // tested at the end.
  app.shops.web.insert('specs', { name: '材质' })
  await app.open('eventmenu.goodEdit', { spuId })
  const specs = app.screen.getByRole('button', { name: /个单品/ })
  await specs.click()
  await button(app.window, '红色').click()
  await expect(app.toast).toContainText('已有业务数据')
  // The refusal must leave the colour pressed, since unpressing it would remove SKUs that
  // documents refer to.
  await expect(button(app.window, '红色')).toHaveAttribute('aria-pressed', 'true')
  await button(app.window, '黑色').click()
  // The further colour comes in three sizes: 6 + 3 = 9. Going back without confirming must return
  // the count to 6.
  await expect(app.window).toContainText('共 9 个单品')

  await app.pressBack()
  await specs.click()
  await expect(app.window).toContainText('共 6 个单品')
  await app.window.getByRole('button', { name: '添加规格' }).click()
  await app.window.getByRole('radio', { name: '口味' }).click()
  await expect(button(app.window, '原味')).toBeVisible()
  // A spec without a chosen value would yield no SKUs, so confirming is refused until one is
  // picked.
  await button(app.window, '确定').click()
  await expect(app.toast).toHaveText('请选择口味')
  await app.window.getByRole('button', { name: '添加规格' }).click()
  await app.window.getByRole('radio', { name: '材质' }).click()
  await expect(app.toast).toHaveText('最多选择三个规格！')
})

test('a client category that is switched on gets its price in the goods editor', async ({
  app,
}) => {
  // The first request for the client categories fails, and the price window must list them
  // nevertheless.
  await app.loseNextRequest('getAllClientItems.ac')
  await app.open('eventmenu.goodEdit', { id: GOODS.unused.id })
  await app.screen.getByRole('button', { name: '客户分类价' }).click()
  await expect(app.window).toContainText('批发客户')
  await button(app.window, '客户分类').click()
  await button(app.window, '编辑批发客户').click()
  // The wholesale category is fixed: its name is locked and it cannot be deleted.
  await expect(app.window.getByLabel('名称')).not.toBeEditable()
  await expect(button(app.window, '删除')).toHaveCount(0)
  await app.pressBack()

  // The two taps go in opposite directions, one switching on and the other off, as the price rows
  // show after saving.
  await app.window.getByRole('switch', { name: '贵宾客户' }).click()
  await app.window.getByRole('switch', { name: '会员客户' }).click()
  await button(app.window, '保存').click()
  await expect(app.window).not.toContainText('会员客户')
  await expect(app.window).toContainText('贵宾客户')
})

test('a goods item can be saved after its spec was renamed and a new group was chosen', async ({
  app,
}) => {
  await app.open('eventmenu.goodEdit', { id: GOODS.shirt.id })
  await app.screen.getByRole('button', { name: /个单品/ }).click()
  await button(app.window.getByRole('region', { name: '颜色' }), '管理').click()
  await app.window.getByRole('button', { name: '规格名称' }).click()
  await giveName(app, '修改规格名称', '色号')
  await button(app.window, '新增分组').click()
  await giveName(app, '新增分组', '花色')
  await button(app.window.getByRole('region', { name: '花色' }), '新增规格值').click()
  await app.window.getByRole('textbox', { name: '规格值' }).fill('条纹')
  await button(app.window, '保存').click()
  // The new value comes back already chosen, so the test confirms without tapping it.
  await expect(button(app.window, '条纹')).toHaveAttribute('aria-pressed', 'true')
  await button(app.window, '完成').click()
  await button(app.window, '确定').click()
  await button(app.screen, '保存').click()

  // Names are built as goods name, space, colour, slash, size. The new value meets three sizes and
  // so gives three SKUs. Polling allows for the save still being under way.
  const sql = `SELECT count(*) FROM goods WHERE name LIKE '% 条纹/%'`
  await expect.poll(() => app.shops.web.value(sql)).toBe(3)
})
