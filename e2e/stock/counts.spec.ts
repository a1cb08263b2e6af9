/*
 * Runs stock counts through the browser while colleagues, second devices and a failing network
 * interfere. The page does what the person counting does, and the test writes into the same shop
 * database what others count meanwhile. A count is a draft document with sub-orders, one person's
 * share each, whose entries hold a changed and a saved version; committing books the sum as stock.
 * Requests are dropped, held or answered falsely to fix the order of events, so each hold must be
 * in place before the tap or scan that triggers it. A renewed sign-in plays the part of a killed
 * page.
 */
import type { Route } from '@playwright/test'
import { installFakePhone } from '@/foundation/plugins/phone/fakePhone'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { MILK_BATCHES, STOREHOUSES } from '../../backend/books/seed/fixed'
import { changeHeader, readDocument } from '../../backend/books/documents'
import {
  bookCount,
  bookOpeningStock,
  readBatchStock,
  readSerialNos,
  readStock,
} from '../../backend/books/stock'
import { STATE } from '../../backend/books/types'
import { commit } from '../../backend/stock/counts/commit'
import { addSubOrder, changeHolding, keepChanges } from '../../backend/stock/counts/records'
import { ACCOUNTS } from '../../backend/session/accounts'
import { grantOnly } from '../../backend/session/rights'
import type { WireCountGoods } from '../../src/features/stock/counts/types'
import type { App } from '../support/app'
import { button, choose, field, tap } from '../support/controls'
import {
  addShelfGoods,
  asHandheld,
  countRow,
  goOffline,
  shelfCode,
  submitCount,
  totals,
} from '../support/counts'
import { scanWithGun } from '../support/devices'
import { enterOnKeypad, findInPicker } from '../support/sale'
import { expect, test } from '../support/test'

const { apples, candle, chips, giftBox, milk, speaker, stopped, tissue, water } = GOODS

/**
 * Reads warehouse 1 alone, so a count booked elsewhere does not show here.
 */
const stockOf = (app: App, id: number) => readStock(app.shops.web, [id], 1)(id).number

/**
 * Finds the seeded draft by its remark. The click needs a single match, so this works only while
 * one listed count bears that text, which is no longer so once it has been copied.
 */
async function openDraft(app: App) {
  await app.open('eventmenu.storeList')
  await app.screen.getByText('月底盘点').click()
}

/** A colleague's draft says that all is counted in another warehouse. */
function moveCount({ shops }: App, { id }: { id: number }, remark = '月底盘点') {
  const db = shops.web
  // Takes the keeper's first sub-order and the document it belongs to, so he must already have a
  // share in the count.
  const [subOrder] = db.all<{ documentId: number; his: number }>(
    'SELECT documentId, id AS his FROM countSubOrders WHERE handlerId = ?',
    ACCOUNTS.keeper.id,
  )
  const { documentId = 0, his = 0 } = subOrder ?? {}
  // The header is changed in the keeper's name, and then his sub-order's pending entries are kept,
  // so the page meets both a new header and newly saved lines.
  changeHeader(db, readDocument(db, documentId), { storehouseId: id, remark }, ACCOUNTS.keeper)
  keepChanges(db, documentId, his)
  // The returned function reads the document anew at each call, which lets a test poll it. It goes
  // by the document's id and so still finds it after the remark has changed.
  return () => {
    const { storehouseId, remark: stored, state } = readDocument(db, documentId)
    return [storehouseId, stored, state]
  }
}

test('counts by tap and scan, with units, a batch, serial numbers and new goods', async ({
  app,
  page,
}) => {
  await app.signIn()
  const db = app.shops.web
  // Noted before counting, because only the old batch is counted below and the fresh one must keep
  // its number.
  const freshMilk = readBatchStock(db, MILK_BATCHES.fresh.id, 1).number
  await app.open('eventmenu.storeList')
  await tap(app.screen, '开盘点单')
  await tap(app.screen, '开始盘点')
  await expect(app.window).toContainText('还没有盘点商品')
  // Two boxes and a bottle are 3 as counted, but 2 × 24 + 1 = 49 in the main unit.
  await scanWithGun(page, water.box.barCode, water.box.barCode, water.barCode)
  await expect(totals(app)).toHaveText(/已盘 1 种\s*数量 3\s*折合主单位 49/)

  // The same scan fails at two places. Without the look-up there is nothing to count and she is
  // told so; without the save the line stays, marked as not uploaded, and the next change to it
  // sends it again.
  await app.loseNextRequest('goodsExactSelectForOrder.ac')
  await scanWithGun(page, milk.barCode)
  await expect(app.toast).toContainText(`${milk.barCode} 没有加入单据`)
  await app.loseNextRequest('storeOrderDetailSave.ac')
  await scanWithGun(page, milk.barCode)
  await expect(countRow(app, milk.name)).toContainText('未上传')
  await tap(countRow(app, milk.name), /选择批次/)
  await app.window.getByRole('radio', { name: MILK_BATCHES.old.batchSn }).click()
  await expect(countRow(app, milk.name)).not.toContainText('未上传')

  // The number is put into stock in another warehouse first, so that typing it here is refused.
  // The field is then emptied and a number from this warehouse's list is ticked instead.
  const inSouth = { goodsId: speaker.id, storehouseId: STOREHOUSES.south.id, number: 1 }
  bookOpeningStock(db, [{ ...inSouth, serialNos: ['IN-SOUTH'] }], ACCOUNTS.owner)
  await scanWithGun(page, speaker.barCode)
  await tap(countRow(app, speaker.name), /序列号/)
  await field(app.window, '序列号').fill('IN-SOUTH')
  await tap(app.window, '添加')
  await app.answer('添加的序列号（IN-SOUTH）已存在于其他仓库')
  await field(app.window, '序列号').fill('')
  await app.window.getByText('MD880002').click()
  await app.loseNextRequest('storeOrderGoodsSnSave.ac')
  await tap(app.window, '确定')
  await expect(countRow(app, speaker.name)).toContainText('序列号 1')
  // One serial number is chosen and the quantity is 1, so lowering it would leave a number without
  // goods.
  await tap(countRow(app, speaker.name), '减少')
  await app.answer('盘点数量不能小于序列号数量')

  await tap(app.window, '添加商品')
  await tap(app.window, '按商品')
  const row = await findInPicker(app, chips.name)
  // Up and down again leaves chips counted at 0, which is not the same as not counted: the commit
  // sets their stock to 0.
  await tap(row, '增加')
  await tap(row, '减少')
  const categories = app.window.getByRole('navigation', { name: '商品分类' })
  await expect(categories.getByText('0', { exact: true })).toBeVisible()
  await tap(app.window, '新增商品')
  await field(app.window, '名称').fill('手工皂')
  await field(app.window, '盘点数量').fill('6')
  await expect(field(app.window, '货号')).not.toHaveValue('')
  // A colleague was given the same barcode, and is faster.
  const given = await field(app.window, '条码').inputValue()
  db.run('UPDATE goodsUnits SET barCode = ? WHERE goodsId = ?', given, GOODS.unused.id)
  // The insert's answer gets lost on top of the barcode clash. The list must still end with
  // exactly one soap, since an array of one pattern also demands one item.
  await app.loseNextAnswer('goodsSkuInsert.ac')
  await tap(app.window, '保存')
  await expect(app.window.getByRole('listitem')).toHaveText([/手工皂.*6/])
  await tap(app.window, '选好了')
  await app.pressBack()
  await app.answer('当前盘点存在尚未保存的商品', '保存')

  await tap(app.screen, '汇总提交')
  await app.loseNextAnswer('confirmStoreOrder.ac')
  // The windows are loaded before scripts are cut off, so the notice after the lost answer has to
  // come from what the page already holds. Scripts are let through again before the detail page is
  // opened.
  await app.loadWindows()
  await page.route('**/*.js', (route) => route.abort())
  await submitCount(app)
  await expect(app.dialog).toContainText('已保存成功')
  await page.unroute('**/*.js')
  await app.answer('已保存成功', '查看')
  await app.expectState('eventmenu.storeDetail')
  await expect(app.screen.getByRole('group', { name: water.name })).toContainText('实盘 1瓶 2箱')
  const soap = db.all<{ id: number; barCode: string }>(
    `SELECT id, barCode FROM goods WHERE name = '手工皂'`,
  )
  // The soap must exist and have a barcode other than the one the colleague took. The undefined in
  // the list makes the check fail if no soap was stored.
  expect([given, '', undefined]).not.toContain(soap[0]?.barCode)
  // Water is 49 from the scans, chips 0 from the counted zero, and soap 6 as typed.
  expect([water, chips, ...soap].map(({ id }) => stockOf(app, id))).toEqual([49, 0, 6])
  expect([1, 2].map((id) => readBatchStock(db, id, 1).number)).toEqual([1, freshMilk])
  expect(readSerialNos(db, speaker.id, 1)).toEqual(['MD880002'])
})

test('what others count meanwhile stops the commit; the rest is set to 0, copied and revoked', async ({
  app,
  page,
}) => {
  await app.signIn()
  const db = app.shops.web
  const before = stockOf(app, chips.id)
  const own = 'SELECT id FROM countSubOrders WHERE handlerId = ?'
  // Her own entries are removed so that she begins afresh, which the button shows by saying 开始盘点
  // and not 继续盘点.
  db.run(`DELETE FROM countEntries WHERE subOrderId IN (${own})`, ACCOUNTS.owner.id)
  await openDraft(app)
  await expect(button(app.screen, '开始盘点')).toBeVisible()
  // Waits for a figure before the text is noted, as the comparison after the scan would otherwise
  // be made against a button still loading.
  await expect(button(app.screen, /^未盘点商品/)).toContainText(/\d 种/)
  const notCounted = await button(app.screen, /^未盘点商品/).innerText()
  await scanWithGun(page, giftBox.barCode)
  await expect(button(app.screen, /^未盘点商品/)).not.toHaveText(notCounted)

  const colleague = app.screen.locator('.sub-order', { hasText: ACCOUNTS.keeper.name })
  const figure = await colleague.innerText()
  await colleague.click()
  await expect(totals(app)).toContainText('已盘 4 种')
  // A colleague's share opens for reading only, so it has no buttons to raise a quantity.
  await expect(button(app.window, '增加')).toHaveCount(0)
  moveCount(app, STOREHOUSES.main)
  await app.pressBack()
  await expect(colleague).not.toHaveText(figure)

  await tap(app.screen, /^未盘点商品/)
  await tap(countRow(app, milk.name), '盘点')
  await app.answer('为批次商品,请选择批次后进行盘点')

  // What is counted by "all" is what she sees, also right after another search.
  const search = app.window.getByPlaceholder('名称/货号/条码')
  // Typing and clicking happen in one go inside the page, leaving no time for the new result to
  // arrive between them. Separate Playwright steps would allow that. Chips showing up again after
  // the search is cleared proves that the click did not count them.
  await search.evaluate((input: HTMLInputElement, words) => {
    input.value = words
    input.dispatchEvent(new Event('input'))
    for (const one of document.querySelectorAll('button')) {
      if (one.textContent?.trim() === '全部盘点') one.click()
    }
  }, milk.goodsSn)
  await expect(countRow(app, chips.name)).toHaveCount(0)
  // Holds one reload of the list, so the button can be seen disabled while the rows on screen no
  // longer fit the search. Later reloads pass, as the hold is good for one request.
  const clearing = new Promise<Route>((hold) =>
    app.page.route('**/queryNotStoredGoodsList.ac', hold, { times: 1 }),
  )
  await search.fill('')
  const request = await clearing
  await expect(button(app.window, '全部盘点')).toBeDisabled()
  await request.continue()
  await expect(countRow(app, chips.name)).toBeVisible()
  const all = app.window.getByRole('checkbox', { name: '全选' })
  await all.click()
  // The back-reference demands that as many are ticked as the list has in total, whatever that
  // number is.
  await expect(app.window).toContainText(/共 (\d+) 种.*已选 \1/)
  await all.click()
  // What she finds on the shelf after all is not among the rest.
  await scanWithGun(page, tissue.barCode)
  await expect(countRow(app, tissue.name)).toHaveCount(0)
  await tap(countRow(app, apples.name), '盘点')
  await enterOnKeypad(app, '2', '添加')
  await expect(countRow(app, apples.name)).toHaveCount(0)
  // Keeps the request that sets the rest to 0 waiting while chips are scanned. The scan must win:
  // chips end at 1 and not at 0.
  const countingAll = new Promise<Route>((hold) =>
    page.route('**/storeGoods.ac*', hold, { times: 1 }),
  )
  await tap(app.window, '全部盘点')
  await enterOnKeypad(app, '0')
  const allCounted = await countingAll
  await scanWithGun(page, chips.barCode)
  await allCounted.continue()
  await expect(app.screen).toContainText('0 种')
  await expect(app.toast).toContainText(/已盘点\d+种商品/)
  // She may still give it up, with what she has counted by hand before.
  await app.settle()
  await expect(app.screen).toContainText('未保存')

  await tap(app.screen, '汇总提交')
  await expect(totals(app)).toBeVisible()
  const seenBefore = await totals(app).innerText()
  await scanWithGun(page, tissue.barCode)
  await expect(totals(app)).not.toHaveText(seenBefore)
  const countId = Number(db.value(`SELECT id FROM documents WHERE remark = '月底盘点'`))
  // The keeper joins with 7 candles after she has set candles to 0. Her commit must stop, because
  // the sum is no longer what she has seen.
  const late = addSubOrder(db, countId, ACCOUNTS.keeper)
  const lines = [{ unitId: candle.unitId, rate: 1, unitNumber: 7, batchId: null }]
  changeHolding(db, late, candle.id, () => ({ lines }))
  keepChanges(db, countId, late)
  await submitCount(app)
  await expect(app.toast).toContainText('新的改动')

  // Her other phone counts on, and has not saved.
  const seen = await totals(app).innerText()
  // Writes to her own newest sub-order without keeping the change, as another phone of hers would.
  // This stops the commit a second time; the next one goes through after the new totals have
  // appeared.
  const hers = Number(db.value('SELECT max(id) FROM countSubOrders WHERE handlerId = 1'))
  changeHolding(db, hers, water.id, () => ({
    lines: [{ unitId: water.unitId, rate: 1, unitNumber: 8, batchId: null }],
  }))
  await submitCount(app)
  await expect.poll(() => totals(app).innerText()).not.toBe(seen)
  await submitCount(app)
  await app.expectState('eventmenu.storeDetail')
  // Chips have their one scan, candles are her 0 plus the keeper's 7, and tissue was scanned
  // twice.
  expect([chips, candle, tissue].map(({ id }) => stockOf(app, id))).toEqual([1, 7, 2])

  await tap(app.screen, '更多')
  await choose(app, '撤销')
  await app.answer('是否确认撤销该单据', '确认')
  await expect(app.screen).toContainText(/陈国华 于 .* 撤销/)
  expect(stockOf(app, chips.id)).toBe(before)

  await tap(app.screen, '复制为新盘点单')
  await expect(button(app.screen, '继续盘点')).toBeVisible()
  await app.pressBack()
  await expect(app.screen.getByText('月底盘点')).toHaveCount(2)
})

test('a code is searched for while she is in the search field, and counts before and after it', async ({
  app,
  page,
}) => {
  // Must be installed before the page's own scripts run, hence ahead of sign-in. It lets the test
  // send the keyboard's hide event later on.
  await page.addInitScript(installFakePhone, { services: ['Keyboard'] })
  await app.signIn()
  await openDraft(app)
  const search = app.window.getByPlaceholder('名称/货号/条码')
  // The promise's executor runs at once, so letPass is the real release before any request can
  // come. Until it is called every look-up waits; afterwards they pass without delay.
  let letPass = () => {}
  const slowLookUp = new Promise<void>((resolve) => (letPass = resolve))
  await page.route('**/goodsExactSelectForOrder.ac', (route) =>
    slowLookUp.then(() => route.continue()),
  )
  await tap(app.screen, '汇总提交')
  await expect(totals(app)).toContainText('已盘 7 种')
  await scanWithGun(page, chips.barCode, tissue.barCode)
  await search.click()
  // With the cursor in the search field a code is a search, and the later one replaces the
  // earlier. Only the two codes scanned before count, so 7 kinds become 9, chips stay at 1 and
  // water gets no entry.
  await scanWithGun(page, water.barCode, chips.barCode)
  letPass()
  await expect(countRow(app, chips.name)).toContainText('1袋')
  await expect(search).toHaveValue(chips.barCode)
  await tap(app.window, '清除')
  await expect(totals(app)).toContainText('已盘 9 种')
  await app.settle()
  await app.pressBack()

  await tap(app.screen, /^未盘点商品/)
  await search.click()
  // The same holds in the list of what is left: the gift box replaces the candle as the search,
  // and neither is counted by the scan.
  await scanWithGun(page, candle.barCode, giftBox.barCode)
  await expect(countRow(app, candle.name)).toHaveCount(0)
  await tap(countRow(app, giftBox.name), '盘点')
  await enterOnKeypad(app, '37', '添加')
  await expect(countRow(app, giftBox.name)).toHaveCount(0)
  await search.fill(candle.goodsSn)
  await expect(countRow(app, candle.name)).toBeVisible()
  // Enter ends the search, so the next code counts again although it was typed into the same field
  // a moment ago.
  await search.press('Enter')
  await scanWithGun(page, candle.barCode)
  await expect(countRow(app, candle.name)).toHaveCount(0)
  // The phone's back button only puts the keyboard away.
  await search.click()
  await page.evaluate(() => window.fakePhone.emit('Keyboard.hide'))
  await scanWithGun(page, candle.barCode)
  await expect(app.toast).toContainText('已盘 2')
  await app.pressBack()
  await expect(app.toast).toContainText('保存成功')
  // Reads the saved version and not the pending one, so it also proves that leaving has saved the
  // lines. Goods without an entry give undefined, as water does.
  const sql = `SELECT saved ->> '$.lines[0].unitNumber' FROM countEntries WHERE goodsId = ?`
  const saved = [chips, tissue, water, giftBox, candle].map(({ id }) =>
    app.shops.web.value(sql, id),
  )
  expect(saved).toEqual([1, 1, undefined, 37, 2])
})

test('a count stays in the warehouse to which a colleague moves it, and is booked there', async ({
  app,
}) => {
  const { main, backRoom, south } = STOREHOUSES
  await app.signIn()
  await openDraft(app)
  await expect(button(app.screen, '继续盘点')).toBeVisible()
  // She has changed nothing in the header herself, so her save must not put back the warehouse and
  // remark she loaded.
  const stored = moveCount(app, backRoom, '货架已清')
  await tap(app.screen, '保存草稿')
  await expect(app.toast).toContainText('保存成功')
  await expect(app.screen).toContainText(backRoom.name)
  expect(stored()).toEqual([backRoom.id, '货架已清', STATE.draft])

  await field(app.screen, '备注').fill('三楼也盘了')
  // Both have changed the remark and he alone the warehouse. The result is merged field by field:
  // his warehouse, her remark.
  moveCount(app, south, '二楼已盘')
  await tap(app.screen, '保存草稿')
  await expect(app.screen).toContainText(south.name)
  await expect.poll(stored).toEqual([south.id, '三楼也盘了', STATE.draft])

  // The draft that moves it is saved, which she does not hear, and she thinks better of it.
  await tap(app.screen, /^仓库/)
  await choose(app, main.name)
  await app.loseNextAnswer('storeOrderTmpSaveDraft.ac')
  await tap(app.screen, '保存草稿')
  await expect.poll(stored).toEqual([main.id, '三楼也盘了', STATE.draft])
  await tap(app.screen, /^仓库/)
  // Her unheard save has already stored the main warehouse. Choosing another must count as her own
  // next change, and not lose against that stored value as if a colleague had set it.
  await choose(app, south.name)
  await tap(app.screen, '保存草稿')
  await expect(app.toast).toContainText('保存成功')
  expect(stored()).toEqual([south.id, '三楼也盘了', STATE.draft])

  await tap(app.screen, '汇总提交')
  await expect(totals(app)).toBeVisible()
  moveCount(app, main)
  await submitCount(app)
  await expect(app.toast).toContainText('新的改动')
  // The commit's answer is lost and so is the question about its outcome, which leaves the page
  // unable to tell whether the count was booked. Committing again must find the first booking and
  // not make a second.
  await app.loseNextAnswer('confirmStoreOrder.ac', () => app.loseNextRequest('/save/outcome.ac'))
  await submitCount(app)
  await app.answer('还不能确认是否已成功')
  await app.pressBack()
  await tap(app.screen, '汇总提交')
  await submitCount(app)
  await app.answer('这次没有重复提交')
  await app.expectState('eventmenu.storeDetail')
  expect(stored()).toEqual([main.id, '月底盘点', STATE.booked])
})

test('a keeper scans offline onto lines that are not loaded, and a killed page loses nothing', async ({
  app,
  page,
}) => {
  const db = app.shops.web
  addShelfGoods(app, 60)
  const his = Number(
    db.value('SELECT id FROM countSubOrders WHERE handlerId = ?', ACCOUNTS.keeper.id),
  )
  // Gives him 60 lines of 5 each that are changed but not saved, enough that the page does not
  // hold them all when he scans onto them.
  for (let id = 500_001; id <= 500_060; id++) {
    changeHolding(db, his, id, () => ({
      lines: [{ unitId: 1, rate: 1, unitNumber: 5, batchId: null }],
    }))
  }
  // Prefers the pending version over the saved one, so it gives what the server holds for him at
  // the moment. Removed goods give undefined.
  const saved = (goodsId: number) => {
    const sql = `SELECT coalesce(changed, saved) ->> '$.lines[0].unitNumber' FROM countEntries`
    return db.value(`${sql} WHERE goodsId = ?`, goodsId)
  }
  await asHandheld(app)
  await app.signIn('keeper')
  await openDraft(app)
  await goOffline(app)
  // Whoever looks at what is left sends what was scanned.
  await scanWithGun(page, shelfCode(59))
  await tap(app.screen, /^未盘点商品/)
  await expect(button(app.window, '全部盘点')).toBeVisible()
  await app.pressBack()
  await tap(app.screen, '继续盘点')
  // His 4 seeded kinds and the 60 from the shelf make 64.
  await expect(totals(app)).toContainText('已盘 64 种')

  await page.route('**/*.ac*', (route) => route.abort())
  // Item 60 is read twice in a row but goes only from 5 to 6: on the handheld an immediate repeat
  // of a code counts once.
  await scanWithGun(page, shelfCode(60), shelfCode(60), water.box.barCode, stopped.barCode)
  await app.answer(`找不到 ${stopped.barCode} 的商品`)
  await expect(button(countRow(app, '货架商品60号'), '数量')).toHaveText('6')
  await page.unroute('**/*.ac*')

  // On another device he has counted on meanwhile, and removed one of the goods.
  changeHolding(db, his, 500_060, () => ({
    lines: [{ unitId: 1, rate: 1, unitNumber: 20, batchId: null }],
  }))
  // The scan of item 59 reached the server when he opened the list of what is left, 5 + 1 = 6. It
  // is no longer waiting on the device, so restoring must not bring the goods back after their
  // removal.
  expect(saved(500_059)).toBe(6)
  changeHolding(db, his, 500_059, () => ({ lines: [] }))
  await app.signIn('keeper')
  await openDraft(app)
  // The restored scans are stored but the answer is lost. Sending them again must not add them
  // twice.
  await app.loseNextAnswer('storeOrderDetailSave.ac')
  await app.answer('您有未保存的扫码数据', '是')
  await app.answer('是否进入离线盘点模式?', '否')
  await tap(app.screen, '保存草稿')
  await expect(app.toast).toContainText('保存成功')
  // Scans are restored as additions and not as totals: the other device's 20 plus 1 gives 21,
  // where the 6 once on screen would have wiped out its work.
  expect([500_059, 500_060, water.id].map(saved)).toEqual([undefined, 21, 1])

  await tap(app.screen, '汇总提交')
  await expect(app.toast).toContainText('您没有盘点单的盘点权限')
  await app.pressBack()
  await app.screen.getByText('月底盘点').click()
  await app.answer('是否进入离线盘点模式?', '否')
})

test('scans of a count never saved go to her next one, and a stopped load leaves the mode off', async ({
  app,
  page,
}) => {
  await asHandheld(app)
  await app.signIn()
  // This count starts in warehouse 2 and is never saved. The next new count must take over that
  // warehouse together with the scan.
  await app.open('eventmenu.storeEdit', { goods: { storehouseId: 2 } })
  await goOffline(app)
  await scanWithGun(page, chips.barCode)
  await expect(app.screen).toContainText('未保存')

  // So many goods that they are loaded in several parts, which leaves time to stop the load
  // halfway.
  addShelfGoods(app, 3000)
  await app.signIn()
  await app.open('eventmenu.storeEdit')
  await app.answer('您有未保存的扫码数据', '是')
  await expect(app.screen).toContainText(/门市仓.*数量 1/)
  let letPass = () => {}
  const stoppedLoad = new Promise<void>((resolve) => (letPass = resolve))
  await page.route('**/getAllGoodsSkus.ac', async (route) => {
    // Follow-up requests carry a scroll id and are held; the first has none and passes. The load
    // is thus certain to be under way when it is stopped.
    if (/scrollId=\d/.test(route.request().postData() ?? '')) await stoppedLoad
    await route.continue()
  })
  await app.answer('是否进入离线盘点模式?', '是')
  await page.getByRole('button', { name: /停止|终止/ }).click()
  letPass()
  await app.answer('已终止任务')
  await expect(app.screen).not.toContainText('离线盘点')

  await tap(app.screen, '继续盘点')
  await tap(app.window, '添加商品')
  await tap(app.window, /^已选商品/)
  await tap(app.window, '删除商品')
  // With its last goods gone the sub-order goes too, and the window closes with it.
  await app.answer('删除最后一个单品后子盘点单将会被删除', '确认')
  await expect(app.window).toHaveCount(0)
  await expect(app.screen.locator('.sub-order')).toHaveCount(0)
})

test('scans that were booked just before the app was killed are not offered again', async ({
  app,
  page,
}) => {
  await asHandheld(app)
  await app.signIn()
  await app.open('eventmenu.storeEdit')
  await goOffline(app)
  await scanWithGun(page, chips.barCode)
  await expect(app.screen).toContainText('未保存')
  await tap(app.screen, '汇总提交')
  // Fetching without fulfilling lets the server book the count while the page never gets its
  // answer. Stock is polled before the new sign-in, so the page is not killed until the booking is
  // done.
  await page.route('**/confirmStoreOrder.ac*', (route) => route.fetch(), { times: 1 })
  await submitCount(app)
  await expect.poll(() => stockOf(app, chips.id)).toBe(1)
  await app.signIn()
  await app.open('eventmenu.storeEdit')
  // The offline question is the one to be answered here. An offer to restore scans would mean that
  // the booked bag could be counted again.
  await app.answer('是否进入离线盘点模式?', '否')
})

test('who may only commit looks at what others have counted, and books it', async ({ app }) => {
  // Leaves the keeper with viewing goods and committing. Counting on is refused, but the commit of
  // what others have entered goes through.
  grantOnly(app.shops.web, ACCOUNTS.keeper.id, ['commodityManView', 'storeOrderConfirm'])
  await app.signIn('keeper')
  await openDraft(app)
  await tap(app.screen, '继续盘点')
  await expect(app.toast).toContainText('没有盘点单的草稿权限')
  await tap(app.screen, '汇总提交')
  await submitCount(app)
  await app.expectState('eventmenu.storeDetail')
})

test('goods that are handed over or ticked are counted, and changes can be given up', async ({
  app,
  page,
}) => {
  await app.signIn()
  await app.open('eventmenu.storeEdit', { goods: { goodsSn: chips.goodsSn } })
  await tap(app.window, '3')
  await tap(app.window, '添加')
  await tap(app.window, '保存草稿')

  await tap(app.screen, /^未盘点商品/)
  await tap(app.window, /筛选/)
  await field(app.window, '规格型号').fill('8包')
  await tap(app.window, '确定')
  await expect(countRow(app, candle.name)).toHaveCount(0)
  // The filter must outlast leaving the list: on return the candle is still hidden, until the
  // filter is reset.
  await app.pressBack()
  await tap(app.screen, /^未盘点商品/)
  await expect(countRow(app, tissue.name)).toBeVisible()
  await expect(countRow(app, candle.name)).toHaveCount(0)
  await tap(app.window, /筛选/)
  await tap(app.window, '重置')
  await tap(app.window, '确定')
  await app.window.getByRole('checkbox', { name: candle.name }).click()
  await tap(app.window, '盘点已选')
  await enterOnKeypad(app, '4')
  await expect(countRow(app, candle.name)).toHaveCount(0)
  await app.pressBack()
  // 3 bags handed over and 4 candles make 7.
  await expect(app.screen.locator('.sub-order')).toHaveText(/我的\s*\d.*数量 7/)

  await tap(app.screen, '继续盘点')
  await expect(totals(app)).toContainText('已盘 2 种')
  await app.window.getByPlaceholder('名称/货号/条码').fill(chips.barCode)
  await expect(countRow(app, candle.name)).toHaveCount(0)
  await tap(countRow(app, chips.name), '删除商品')
  await expect(totals(app)).toContainText('已盘 1 种')
  await scanWithGun(page, water.barCode)
  // Without the chips, 4 candles and 1 bottle make 5. Giving the changes up must bring back the
  // saved 7.
  await expect(totals(app)).toContainText('数量 5')
  await app.pressBack()
  await app.answer('当前盘点存在尚未保存的商品', '确认放弃')
  await expect(app.screen.locator('.sub-order')).toHaveText(/我的\s*\d.*数量 7/)

  await tap(app.screen, /^仓库/)
  await choose(app, '门市仓')
  await expect(app.screen).toContainText('门市仓')
  // Stock is booked in the newly chosen warehouse only after the switch, so the 7 sent along as
  // the number before counting cannot come from the earlier one.
  bookCount(app.shops.web, [{ goodsId: chips.id, storehouseId: 2, number: 7 }], { id: 1 })
  await tap(app.screen, '继续盘点')
  // The wait starts before the tap, since the request could otherwise be gone by the time anyone
  // listens. The body is a form whose goods field holds JSON.
  const save = page.waitForRequest('**/storeOrderDetailSave.ac')
  await tap(countRow(app, chips.name), '增加')
  const [line] = JSON.parse(new URLSearchParams((await save).postData() ?? '').get('goods') ?? '')
  expect(line.beforeNumber).toBe(7)
  await app.pressBack()
  await app.answer('当前盘点存在尚未保存的商品', '确认放弃')
  // The window has to be gone before back is pressed again, or that press would go to the window
  // and not to the draft.
  await expect(totals(app)).toBeHidden()
  await app.pressBack()
  await app.answer('草稿单未保存，确认要退出?', '继续退出')
  await app.expectState('eventmenu.main')
})

test('codes that come while her sub-order opens are in its first save, and looking at it changes nothing', async ({
  app,
  page,
}) => {
  const db = app.shops.web
  const hers = Number(db.value('SELECT max(id) FROM countSubOrders WHERE handlerId = 1'))
  addShelfGoods(app, 60)
  for (let id = 500_001; id <= 500_060; id++) {
    const lines = [{ unitId: 1, rate: 1, unitNumber: 5, batchId: null }]
    changeHolding(db, hers, id, () => ({ lines }))
  }
  const scarf = Number(db.value(`SELECT max(id) FROM goods WHERE name LIKE '%羊毛围巾%'`))
  const unitId = Number(db.value('SELECT unitId FROM goods WHERE id = ?', scarf))
  const scarfLines = [{ unitId, rate: 1, unitNumber: 5, batchId: null }]
  // A single SKU is counted here, which the picker must later show as chosen under the name shared
  // by its siblings.
  changeHolding(db, hers, scarf, () => ({ lines: scarfLines }))
  const unsaved = () => db.value('SELECT count(*) FROM countEntries WHERE changed IS NOT NULL')

  // Her other device has not saved these yet.
  await app.signIn()
  await openDraft(app)
  await tap(app.screen, '继续盘点')
  // 60 shelf goods and the scarf are pending, and 3 kinds were hers already.
  await expect(totals(app)).toContainText('已盘 64 种')
  await app.pressBack()
  const more = { lines: [{ unitId: 1, rate: 1, unitNumber: 9, batchId: null }] }
  changeHolding(db, hers, 500_001, () => more)
  await tap(app.screen, '继续盘点')
  await expect(button(countRow(app, '货架商品1号'), '数量')).toHaveText('9')
  await app.pressBack()
  await app.settle()
  await app.pressBack()
  await app.expectState('eventmenu.storeList')
  // Opening twice and leaving has neither saved nor dropped anything: the 60 shelf goods and the
  // scarf are still pending.
  expect(unsaved()).toBe(61)

  await app.screen.getByText('月底盘点').click()
  const notCounted = button(app.screen, /^未盘点商品/)
  await expect(notCounted).toContainText(/\d 种/)
  const figure = await notCounted.innerText()
  // From here on the server names no figure for what is left. The button must keep the last one it
  // had, as compared at the end.
  await page.route('**/queryNotStoredGoodsCount.ac', (route) => route.fulfill({ json: {} }))
  let letPass = () => {}
  const slowOpening = new Promise<void>((resolve) => (letPass = resolve))
  // The opening is held back, so the three codes arrive before her lines are there. They must wait
  // and then be added.
  await page.route('**/storeOrderCategoryTotals.ac', (route) =>
    slowOpening.then(() => route.continue()),
  )
  await tap(app.screen, '继续盘点')
  await scanWithGun(page, water.barCode, water.barCode, chips.barCode)
  letPass()
  await expect(button(countRow(app, water.name), '数量')).toHaveText('2')
  await tap(app.window, '添加商品')
  await tap(app.window, '按商品')
  await expect(await findInPicker(app, '羊毛围巾')).toContainText('已选 5')
  await expect(button(await findInPicker(app, '货架商品60号'), '数量')).toHaveText('5')
  await tap(app.window, /^已选商品/)
  // A virtual list draws only the rows near the visible part and can grow as more arrive.
  // Scrolling to the end is therefore repeated, with a short wait each time, until the row
  // appears.
  await expect(async () => {
    const picked = app.window.locator('.virtual-list')
    await picked.evaluate((list) => (list.scrollTop = list.scrollHeight))
    await expect(picked.getByText('货架商品59号')).toBeVisible({ timeout: 200 })
  }).toPass()
  await tap(app.window, '确定')
  await tap(app.window, '选好了')
  await tap(app.window, '保存草稿')
  await expect(app.toast).toContainText('保存成功')
  // The save took in all pending lines, also those that were never touched on this page.
  expect([unsaved(), await notCounted.innerText()]).toEqual([0, figure])
})

test('who counts on two phones in one sub-order has the sum, or is told and sees what is stored', async ({
  app,
  page,
}) => {
  const db = app.shops.web
  const hers = Number(db.value('SELECT max(id) FROM countSubOrders WHERE handlerId = 1'))
  // Overwrites one line of her sub-order as her second phone would, leaving it pending. Chips are
  // the default goods, and serial numbers not passed are cleared.
  const countElsewhere = (unitNumber: number, { id, unitId } = chips, chosen: string[] = []) =>
    changeHolding(db, hers, id, () => ({
      lines: [{ unitId, rate: 1, unitNumber, batchId: null }],
      serialNos: chosen.map((serialNo) => ({ serialNo, remark: '' })),
    }))
  countElsewhere(3)
  countElsewhere(2, speaker)
  await app.signIn()
  await openDraft(app)
  await tap(app.screen, '继续盘点')
  await expect(button(countRow(app, chips.name), '数量')).toHaveText('3')
  countElsewhere(8)
  await tap(countRow(app, chips.name), '增加')
  // The page still showed 3 when the other phone stored 8. The tap must add to what is stored, 8 +
  // 1 = 9, and not send 3 + 1 = 4.
  await expect(button(countRow(app, chips.name), '数量')).toHaveText('9')
  const sql = `SELECT changed ->> '$.lines[0].unitNumber' FROM countEntries
    WHERE subOrderId = ? AND goodsId = ?`
  await expect.poll(() => db.value(sql, hers, chips.id)).toBe(9)
  countElsewhere(2, speaker, ['MD880002'])
  await tap(countRow(app, speaker.name), /序列号/)
  // The window must show the number ticked on the other phone, one chosen for a quantity of two.
  await expect(app.window).toContainText('已选 1/2')
  await app.pressBack()
  // Nothing of hers is waiting to be added now, so saving would settle a figure she has not seen.
  // She is told, sees the stored 5, and must save again.
  countElsewhere(5)
  await tap(app.window, '保存草稿')
  await app.answer('在其他设备上也盘点过')
  await expect(button(countRow(app, chips.name), '数量')).toHaveText('5')
  // Deleting is held to the same rule: candles counted elsewhere stop it and are shown to her.
  countElsewhere(4, candle)
  await tap(app.window, '更多')
  await page.getByText('删除子单', { exact: true }).click()
  await app.answer('您确认要删除此盘点子单吗?', '确认')
  await expect(app.toast).toContainText('在其他设备上也盘点过')
  await expect(button(countRow(app, candle.name), '数量')).toHaveText('4')
  await tap(app.window, '保存草稿')
  await expect(app.toast).toContainText('保存成功')
  await expect(app.window).toHaveCount(0)

  // The commit, too, first tells her what the other phone has added since her last save.
  countElsewhere(6)
  await tap(app.screen, '汇总提交')
  await app.answer('在其他设备上也盘点过')
  await expect(countRow(app, chips.name)).toContainText('6')
})

test('a line that brings only its counted unit takes the others, and neither waiting nor unsaved scans are lost', async ({
  app,
  page,
}) => {
  await app.signIn()
  const hers = Number(app.shops.web.value('SELECT max(id) FROM countSubOrders WHERE handlerId = 1'))
  for (const { id, unitId } of [water, candle]) {
    const lines = [{ unitId, rate: 1, unitNumber: 2, batchId: null }]
    changeHolding(app.shops.web, hers, id, () => ({ lines }))
  }
  // Passes on the real answer with the units that have no number taken out, so each line arrives
  // with its counted unit alone. The page has to get the others from elsewhere before it can offer
  // them.
  await page.route('**/storeOrderDetailGetMore.ac', async (route) => {
    const json = await (await route.fetch()).json()
    for (const row of json.rows as WireCountGoods[]) {
      row.unitList = row.unitList.filter((unit) => unit.number !== '')
    }
    await route.fulfill({ json })
  })
  await openDraft(app)
  await tap(app.screen, '继续盘点')
  await countRow(app, candle.name).getByText(candle.name).click()
  await expect(button(app.window, '增加')).toHaveCount(3)
  await app.pressBack()
  await expect(totals(app)).toBeVisible()

  let letPass = () => {}
  const slowLookUp = new Promise<void>((resolve) => (letPass = resolve))
  await page.route('**/goodsExactSelectForOrder.ac', (route) =>
    slowLookUp.then(() => route.continue()),
  )
  await scanWithGun(page, water.box.barCode, water.box.barCode)
  await tap(app.window, '保存草稿')
  // A save at this point would leave out the two boxes still being looked up, so it is refused
  // until they are in.
  await expect(app.toast).toContainText('正在查找扫到的商品')
  letPass()
  // Bottles and boxes keep a quantity each: the 2 bottles from before and the 2 boxes just
  // scanned.
  await expect(button(countRow(app, water.name), '数量')).toHaveText(['2', '2'])

  // The page is killed. Her lines are in the cloud, but not saved: leaving asks before it drops them.
  const sql = `SELECT changed ->> '$.lines[1].unitNumber' FROM countEntries WHERE goodsId = ?`
  await expect.poll(() => app.shops.web.value(sql, water.id)).toBe(2)
  await app.signIn()
  await openDraft(app)
  await expect(app.screen).toContainText('未保存')
  await app.pressBack()
  await app.answer('当前盘点存在尚未保存的商品', '保存')
  await app.expectState('eventmenu.storeList')
  await app.screen.getByText('月底盘点').click()
  await tap(app.screen, '继续盘点')
  await expect(button(countRow(app, water.name), '数量')).toHaveText(['2', '2'])
  await app.pressBack()
  await expect(app.window).toHaveCount(0)
})

test('offline scans outlast a message, a full device, a colleague’s visit and a failed restore', async ({
  app,
  page,
}) => {
  const KEPT = '您有未保存的扫码数据'
  await asHandheld(app)
  await app.signIn('keeper')
  await openDraft(app)
  await goOffline(app)
  await tap(app.screen, '继续盘点')
  await expect(totals(app)).toBeVisible()

  await scanWithGun(page, '4040404')
  await expect(app.dialog).toContainText('找不到')
  // Scanned while the message about the unknown code is still open, and must count all the same.
  await scanWithGun(page, chips.barCode)
  // Moves the clock on by a second, so the next read of the same code counts as a second bag and
  // not as a repeat.
  await page.clock.setSystemTime(Date.now() + 1000)
  await scanWithGun(page, chips.barCode)
  await app.answer('找不到')
  await expect(button(countRow(app, chips.name), '数量')).toHaveText('2')

  await page.evaluate(() => {
    // Every write to the device's database now fails. A scan that cannot be kept is not counted:
    // his 4 kinds and chips make 5, without the water. The replacement lasts until the page is
    // loaded anew.
    IDBObjectStore.prototype.put = () => {
      throw new DOMException('full', 'QuotaExceededError')
    }
  })
  await scanWithGun(page, water.barCode)
  await app.answer('本机存储空间不足')
  await expect(totals(app)).toContainText('已盘 5 种')

  // Another account on the same device is asked about offline mode, but not offered the keeper's
  // scans.
  await app.signIn()
  // The text ends in a comma because the page puts its own ending after it, as the expected
  // message shows.
  const json = { statusCode: 1401, content: '商品数量过多，' }
  await page.route('**/getAllGoodsSkus.ac', (route) => route.fulfill({ status: 500, json }))
  await openDraft(app)
  await app.answer('是否进入离线盘点模式?', '是')
  await app.answer('商品数量过多，离线盘点功能将自动关闭！')

  await app.signIn('keeper')
  await openDraft(app)
  await expect(app.dialog).toContainText(KEPT)
  // A notice leads her elsewhere, where she dismisses it. Without an answer she cannot count.
  await app.open('eventmenu.storeList')
  await app.pressBack()
  await expect(app.dialog).toHaveCount(0)
  await app.pressBack()
  await app.expectState('eventmenu.storeList')
  await page.route('**/storeOrderDetailGetMore.ac', (route) => route.abort())
  moveCount(app, STOREHOUSES.backRoom)
  await app.screen.getByText('月底盘点').click()
  await expect(app.dialog).toContainText(KEPT)
  // Listening for the failure starts together with the answer, so it cannot be overlooked. Only
  // after it are requests let through, and the same question must then come again with the scans
  // intact.
  await Promise.all([page.waitForEvent('requestfailed'), app.answer(KEPT, '是')])
  await page.unroute('**/storeOrderDetailGetMore.ac')
  await app.answer(KEPT, '是')
  await app.answer('是否进入离线盘点模式?', '否')
  await expect(app.screen).toContainText(STOREHOUSES.backRoom.name)
  await tap(app.screen, '继续盘点')
  // Both bags are there after the failed attempt, although the count has meanwhile moved to
  // another warehouse.
  await expect(button(countRow(app, chips.name), '数量')).toHaveText('2')

  // What she has not saved stays on the device, until a colleague ends the count.
  const db = app.shops.web
  const countSn = db.value<string>(`SELECT ordersSn FROM documents WHERE remark = '月底盘点'`)
  const header = { storehouseId: 1, remark: '月底盘点' }
  // The owner books the count directly in the database, so the bags on the device have no draft
  // left to go to. The keeper is told which goods were left out.
  commit(db, readDocument(db, countSn ?? ''), header, { id: ACCOUNTS.owner.id })
  await app.signIn('keeper')
  await openDraft(app)
  await app.answer(`您在本机扫码的1种商品没有计入：${chips.name}`)
})
