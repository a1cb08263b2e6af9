/*
 * Puts sales, a low stock limit and a missing serial number straight into the web shop's database,
 * then looks for them on the screens for stock, batches, serial numbers and the journal. `sell`
 * books out of the main warehouse and returns the number under which the sale must be found again.
 * These bookings come before the screen is opened, so that they are there when it loads. Exports
 * are parsed as spreadsheets, which checks their contents along with their names. One test goes
 * the other way and makes a warehouse and a location on the screen.
 */
import { readFile } from 'node:fs/promises'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { MILK_BATCHES, SPEAKER_SERIAL_NOS, STOREHOUSES } from '../../backend/books/seed/fixed'
import { bookDocument, readDocument } from '../../backend/books/documents'
import { bookSerialNos } from '../../backend/books/stock'
import { DIRECTION, type NewLine } from '../../backend/books/types'
import { ACCOUNTS } from '../../backend/session/accounts'
import { readSpreadsheet } from '../../tools/readFiles'
import type { App } from '../support/app'
import { button, choose, field, flip, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { expect, test } from '../support/test'

const { water, chips, milk, speaker, tissue } = GOODS
const { main, backRoom } = STOREHOUSES

const rows = (app: App) => app.screen.locator('.list-row')
const tick = (app: App, name: string) => app.window.getByRole('checkbox', { name }).click()

/**
 * The type keeps callers from passing a direction, because the lines of a sale go out.
 * `bookDocument` returns an id, so the document is read again for its number.
 */
function sell(app: App, lines: Omit<NewLine, 'direction'>[]) {
  const sold = lines.map((line) => ({ ...line, direction: DIRECTION.out }))
  const sale = { kind: 'sale', storehouseId: main.id, lines: sold } as const
  const id = bookDocument(app.shops.web, sale, { id: ACCOUNTS.owner.id })
  return readDocument(app.shops.web, id).ordersSn
}

test('a warehouse is made from a sale, gets a location with goods, and is found by it', async ({
  app,
}) => {
  await app.signIn()
  // The choice made here is remembered: when this screen is opened again further down, its button
  // bears the name of this warehouse.
  await app.open('eventmenu.stockSearch')
  await tap(app.screen, '全部仓库')
  await choose(app, main.name)
  await app.open('eventmenu.saleEdit')
  await tap(app.screen, new RegExp(main.name))
  await tap(app.window, '管理')
  await tap(app.screen, '新增仓库')
  // This name is already taken. The first save stops at the missing person in charge, the second
  // at the name, and the third, with its answer lost, must still leave a single row.
  await field(app.screen, '名称').fill(main.name)
  await tap(app.screen, '保存')
  await expect(app.toast).toContainText('需要选择仓库负责人')
  await tap(app.screen, /负责人/)
  await choose(app, ACCOUNTS.owner.name)
  await tap(app.screen, '保存')
  await app.answer('仓库名称重复')
  await field(app.screen, '名称').fill('冷库')
  await app.loseNextAnswer('storehouseAddorUpdate.ac')
  await tap(app.screen, '保存')
  await app.answer('保存成功')
  await expect(rows(app).filter({ hasText: '冷库' })).toHaveCount(1)
  await app.pressBack()
  await choose(app, '冷库')
  await expect(button(app.screen, /冷库/)).toBeVisible()

  await app.open('eventmenu.storageLocationList')
  await tap(app.screen, main.name)
  await choose(app, '冷库')
  await tap(app.screen, '新增库位')
  // An ampersand has a meaning of its own in HTML and in query strings, so this name shows whether
  // it comes through unchanged.
  await app.dialog.getByRole('textbox').fill('L&1')
  await app.answer('新增库位', '确认')
  await tap(app.screen, 'L&1')
  for (const goods of [water, chips]) {
    await tap(app.screen, '关联商品')
    await app.window.getByRole('searchbox').fill(goods.goodsSn)
    await expect(app.window.getByRole('checkbox')).toHaveCount(1)
    await tick(app, goods.name)
    await tap(app.window, /保存/)
    await expect(rows(app).filter({ hasText: goods.name })).toBeVisible()
  }
  await expect(rows(app)).toHaveCount(2)
  await tap(app.screen, '关联商品')
  await app.window.getByRole('searchbox').fill('棉语')
  // Waits for the new results; selecting everything sooner would tick what the previous search had
  // listed.
  await expect(app.window.getByRole('checkbox').first()).toHaveAccessibleName(/棉语/)
  await tap(app.window, '全选')
  // Counts the same goods in the database: with 5 of them the button must say 7, as the two linked
  // before stay counted. Inverting the selection takes the found ones out again and leaves those
  // 2.
  const clothes = app.shops.web.value<number>(`SELECT count(*) FROM goods WHERE name LIKE '棉语%'`)
  await expect(button(app.window, `保存(${2 + (clothes ?? 0)})`)).toBeVisible()
  await tap(app.window, '反选')
  await tap(app.window, '保存(2)')

  await app.open('eventmenu.stockSearch')
  await tap(app.screen, main.name)
  await choose(app, '冷库')
  await tap(app.screen, '有库存')
  await choose(app, '零库存')
  await tap(app.screen, /筛选/)
  await tap(app.window, /^库位/)
  await choose(app, 'L&1')
  await tap(app.window, '确定')
  await expect(rows(app)).toHaveText([/薯片.*库位 L&1/, /矿泉水.*库位 L&1/])
})

test('search, warnings and batches, and a serial number back to its document', async ({
  app,
  page,
}) => {
  const serialNo = SPEAKER_SERIAL_NOS.at(-1) ?? ''
  const ordersSn = sell(app, [{ goodsId: speaker.id, unitQuantity: 1, serialNos: [serialNo] }])
  sell(
    app,
    [MILK_BATCHES.old, MILK_BATCHES.fresh].map(({ id, goodsId }) => ({
      goodsId,
      unitQuantity: 3,
      batchId: id,
    })),
  )
  // The lower limit of 9000 lies above the stock, which brings up the warning, and `null` takes
  // the upper limit away.
  app.shops.web.update('skus', tissue.id, { warnNumberLow: 9000, warnNumberTop: null })
  await app.signIn()
  await app.open('eventmenu.stockSearch')
  await expect(rows(app).first()).toBeVisible()
  await scanWithGun(page, tissue.barCode)
  await expect(rows(app)).toHaveCount(1)
  await tap(app.screen, '库存预警')
  await expect(rows(app)).toHaveText([/抽纸.*不足.*下限 9000/])
  await app.pressBack()

  await app.screen.getByRole('searchbox').fill(milk.name)
  await expect(rows(app)).toHaveCount(1)
  await tap(app.screen, milk.name)
  await choose(app, '批次查询')
  await expect(rows(app)).toHaveText([/临期.*MY2401.*保质期 180天/, /MY2402/])

  await app.open('eventmenu.batchFlow')
  await tap(app.screen, '选择仓库')
  await choose(app, main.name)
  await tap(app.screen, '批次')
  await expect(app.toast).toContainText('请选择商品')
  await tap(app.screen, '商品')
  await choose(app, milk.name)
  await tap(app.screen, '批次')
  await choose(app, MILK_BATCHES.old.batchSn)
  // Three of the old batch were sold above, so the 37 that remain were 40 before.
  await expect(rows(app)).toHaveText([/销售.*MY2401.*-3盒.*结存 37/])

  await app.open('eventmenu.serialNoList')
  await app.screen.getByRole('searchbox').fill(serialNo)
  await expect(rows(app)).toHaveText([/销售/, /期初库存/])
  await rows(app).last().click()
  await app.answer('无相关单据')
  await rows(app).first().click()
  await app.expectState('eventmenu.saleDetail')
  await expect(app.screen).toContainText(ordersSn)
})

test('a count that only corrected a serial number says so', async ({ app }) => {
  const lost = { goodsId: speaker.id, storehouseId: main.id, number: -1 }
  bookSerialNos(app.shops.web, { ...lost, serialNos: [SPEAKER_SERIAL_NOS[0]!] }, ACCOUNTS.owner)
  await app.signIn()
  await app.open('eventmenu.serialNoList')
  await rows(app).first().click()
  await app.expectState('eventmenu.storeDetail')
  await expect(app.screen).toContainText('只更正了序列号')
})

test('the journal is rearranged and exported', async ({ app, page }) => {
  sell(app, [{ goodsId: water.id, unitQuantity: 30 }])
  const records = app.screen.locator('.journal-row')
  await app.signIn()
  await app.open('eventmenu.goodStoreQuery')
  await expect(records.first()).toContainText('-30瓶')
  await tap(app.screen, '仓库')
  await choose(app, backRoom.name)
  await expect(records.first()).toContainText(backRoom.name)

  await tap(app.screen, '设置')
  const mark = (name: string) => app.screen.getByRole('checkbox', { name, exact: true })
  await expect(mark('显示数量')).toBeDisabled()
  // Hiding the warehouse also lifts its filter: the sale was booked in the main one, and it leads
  // the list again after saving although the back room stays chosen.
  await mark('显示仓库').first().click()
  await mark('导出成本价').click()
  const handle = (label: string) =>
    app.screen.locator('.row', { has: page.getByLabel(`导出${label}`) }).locator('.handle')
  // The drag goes in 12 small moves, so that the list sees the pointer pass over its rows.
  // Dropping 4 pixels below the upper edge puts the row before the goods name and not after it.
  await handle('业务类型').dragTo(handle('商品名称'), {
    steps: 12,
    targetPosition: { x: 20, y: 4 },
  })
  await flip(app.screen, '单位换算')
  // Answers the first save with a failure and then steps aside, so the second tap reaches the
  // server with the settings still as they were made on the screen.
  await page.route(/saveOrUpdateBatch\.ac/, (route) => route.fulfill({ json: { statusCode: 0 } }), {
    times: 1,
  })
  await tap(app.screen, '保存')
  await expect(app.toast).toContainText('保存显示设置失败')
  await tap(app.screen, '保存')

  // The warehouse is still chosen, but hidden.
  await expect(records.first()).toContainText('-1箱6瓶')
  await tap(app.screen, '导出')
  const download = page.waitForEvent('download')
  await tap(app.window, '导出')
  const file = await download
  const { rows: sheet } = await readSpreadsheet(await readFile(await file.path()))
  // The first row of the sheet is the header, so a sheet of 21 rows is named 1-20. The 30 bottles
  // appear as one case of 24 and 6 loose ones, in the file as on the screen.
  expect(file.suggestedFilename()).toBe(`库存流水(1-${sheet.length - 1}).xlsx`)
  expect(sheet[0]?.slice(0, 3)).toEqual(['业务类型', '商品名称', '数量'])
  expect(sheet[0]).not.toContain('成本价')
  expect(sheet[1]?.slice(0, 3)).toEqual(['销售', water.name, '-1箱6瓶'])
})

test('a scanned code narrows the journal, which follows a correction of the stock', async ({
  app,
  page,
}) => {
  sell(app, [{ goodsId: chips.id, unitQuantity: 1 }])
  const records = app.screen.locator('.journal-row')
  await app.signIn()
  await app.open('eventmenu.goodStoreQuery')
  await expect(records.first()).toBeVisible()
  await scanWithGun(page, chips.barCode)
  await expect(records.filter({ hasNotText: chips.name })).toHaveCount(0)
  await app.open('eventmenu.goodScanMain', { code: chips.id, goodsSn: chips.goodsSn })
  await tap(app.screen, '盘点库存')
  await field(app.window, '实际数量').fill('7')
  await tap(app.window, '保存')
  await expect(app.toast).toHaveText('库存调整成功！')
  // The window must be gone before going back, or the back press could close it instead of leaving
  // the screen.
  await expect(app.window).toHaveCount(0)
  await app.pressBack()
  await expect(records.first()).toContainText(/库存数量7袋.*盘点/)

  const download = page.waitForEvent('download')
  await tap(app.screen, '导出')
  const file = await download
  const { rows: sheet } = await readSpreadsheet(await readFile(await file.path()))
  // Here the tap alone starts the export, and the name of the file has no range. The count arrives
  // as the number 7, not as text with its unit.
  expect([file.suggestedFilename(), sheet[1]?.[2]]).toEqual(['库存流水.xlsx', 7])
})
