import { expect } from '@playwright/test'
import type { App } from './app'
import { tap } from './controls'

export const countRow = (app: App, name: string) =>
  app.window.getByRole('group', { name, exact: true })

export const totals = (app: App) => app.window.locator('.totals')

/** Makes the browser a handheld terminal from its next start on. */
export const asHandheld = (app: App) =>
  app.page.addInitScript(() => localStorage.setItem('browserHandheld', 'on'))

/** All goods are copied to the device, which takes its time on a busy one. */
export async function goOffline(app: App, timeout = 30_000): Promise<void> {
  await app.answer('是否进入离线盘点模式?', '是')
  await expect(app.dialog).toContainText('处理离线数据成功', { timeout })
  await app.answer('处理离线数据成功')
}

export async function submitCount(app: App): Promise<void> {
  await tap(app.window, '提交盘点')
  await app.answer('将按此盘点结果调整商品库存数量', '确认')
}

/** From the window in which she counts to the booked count. */
export async function finishCount(app: App): Promise<void> {
  await tap(app.window, '保存草稿')
  await tap(app.screen, '汇总提交')
  await submitCount(app)
  await app.expectState('eventmenu.storeDetail')
}

export const shelfCode = (index: number) => `77${String(index).padStart(11, '0')}`

/** Adds plain goods with the barcodes `shelfCode(1)` and on, far faster than the seed would. */
export function addShelfGoods({ shops }: App, count: number): void {
  const each = (insert: string, values: string) => `
    WITH RECURSIVE shelf(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM shelf WHERE i < ${count})
    INSERT INTO ${insert} SELECT ${values} FROM shelf;`
  shops.web.exec(
    each('spus (id, name, createTime, updateTime)', `500000 + i, '货架商品' || i || '号', 0, 0`) +
      each('skus (id, spuId, goodsSn)', `500000 + i, 500000 + i, 'HJ' || i`) +
      each('goodsUnits (goodsId, unitId, main, barCode)', `500000 + i, 1, 1, printf('77%011d', i)`),
  )
}
