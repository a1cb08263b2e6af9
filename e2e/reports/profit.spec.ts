/*
 * Checks what the profit report remembers between visits: which columns are shown and which shop
 * it is filtered by. Columns are hidden, the report is left and reopened, and then the request
 * that reads them is made to fail. The shop filter is tested by taking the shop away from the
 * staff while it is still chosen.
 */
import { STORES } from '../../backend/books/seed/fixed'
import { button, choose, tap } from '../support/controls'
import { expect, test } from '../support/test'

test('profit by client, with the columns as she arranges them', async ({ app, page }) => {
  await app.signIn()
  await app.open('eventmenu.profitAnalysis')
  await expect(app.screen.getByRole('listitem').first()).toBeVisible()
  await tap(app.screen, '全部')
  await choose(app, '货号')
  await expect(app.screen.getByPlaceholder('货号')).toBeVisible()
  await app.screen.getByRole('tab', { name: '客户利润' }).click()
  await expect(app.screen.getByPlaceholder('名称/手机号/会员卡号')).toBeVisible()
  await expect(app.screen.getByRole('button', { name: '客户', exact: true })).toBeVisible()

  await tap(app.screen, '列设置')
  await app.window.getByRole('checkbox', { name: '显示成本' }).click()
  // Listening starts before the tap, and the answer is awaited before going on, so that the report
  // is not reopened while the save is still under way.
  const saved = page.waitForResponse(/saveOrUpdateUserConfigNew/)
  await tap(app.window, '保存')
  await saved
  await expect(app.screen.getByRole('button', { name: '成本', exact: true })).toHaveCount(0)

  await app.pressBack()
  await app.open('eventmenu.profitAnalysis')
  await app.screen.getByRole('tab', { name: '客户利润' }).click()
  await expect(app.screen.getByRole('button', { name: '客户', exact: true })).toBeVisible()
  // Means something only after the client column is visible; an unloaded table has no cost column
  // either.
  await expect(app.screen.getByRole('button', { name: '成本', exact: true })).toHaveCount(0)

  // An arrangement that cannot be read is not changed either.
  await app.pressBack()
  const layouts = '**/getUserConfig.ac*'
  await page.route(layouts, (route) => route.abort())
  await app.open('eventmenu.profitAnalysis')
  await app.screen.getByRole('tab', { name: '客户利润' }).click()
  // With the arrangement out of reach, the default columns appear, cost included.
  await expect(app.screen.getByRole('button', { name: '成本', exact: true })).toBeVisible()
  await app.settle()
  await tap(app.screen, '列设置')
  // The settings must refuse to open here. Started from the defaults, a save would overwrite the
  // hidden cost column.
  await expect(app.toast).toContainText('网络')
  await page.unroute(layouts)
  await tap(app.screen, '列设置')
  // Still unticked once reading works again, so the stored choice came through the failure.
  await expect(app.window.getByRole('checkbox', { name: '显示成本' })).not.toBeChecked()
})

test('a shop that she may no longer see does not stay her filter', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.profitAnalysis')
  await tap(app.screen, '全部门店')
  await choose(app, STORES.south.name)
  await expect(button(app.screen, STORES.south.name)).toBeVisible()
  await app.settle()
  // There is no WHERE, so it applies to all staff: the main shop becomes home and the others are
  // closed to them. It runs after settle, when the choice of the south shop has been dealt with.
  app.shops.web.run('UPDATE staff SET homeStoreId = ?, viewOtherComStore = 0', STORES.main.id)
  await app.pressBack()
  await app.open('eventmenu.profitAnalysis')
  // That this button can be tapped at all shows that the filter has fallen back from the south
  // shop to all shops.
  await tap(app.screen, '全部门店')
  await expect(app.window.getByText(STORES.main.name)).toBeVisible()
  await expect(app.window.getByText(STORES.south.name)).toHaveCount(0)
})
