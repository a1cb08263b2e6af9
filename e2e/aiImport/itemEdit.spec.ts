import type { App } from '../support/app'
import { choose, field, tap } from '../support/controls'
import { expect, test } from '../support/test'

async function openPaper(app: App, title: string) {
  await app.signIn()
  await app.open('eventmenu.aiScanStoreInOrder')
  await app.screen.frameLocator('iframe').getByRole('button', { name: title }).click()
  await app.expectState('eventmenu.aiScanStoreInOrderRuler')
  await tap(app.screen, '下一步')
  await app.expectState('eventmenu.aiScanStoreInOrderDetails')
}

test('goods in a unit that the company lacks are completed', async ({ app }) => {
  await openPaper(app, '新商品')
  await app.screen.locator('.virtual-list').evaluate((list) => list.scrollTo(0, list.scrollHeight))
  await tap(app.screen, /^修改信息：晨雾/)
  await expect(app.window.getByText('还没有单位“扎”')).toBeVisible()
  await tap(app.window, /^主单位/)
  await choose(app, '新增单位“扎”')
  await expect(app.toast).toHaveText('单位新增成功！')
  await field(app.window, '销售价').fill('12')
  await tap(app.window, '确定')
  await expect(app.screen.getByRole('status')).toContainText('¥329.00')
})
