/*
 * Stock transfers between warehouses are driven here through the app's own pages, and the outcome
 * is checked on the screen, on printed paper and in the back end's books. A test prepares
 * settings, rights or documents straight in the shop's database before it signs in, then fills a
 * transfer by picker or bar code and saves or commits it. Rows changed after that point play the
 * part of another user or of a change behind an open page. Lost requests and altered answers have
 * to be set up before the tap that causes them, so the order of those lines matters.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { readDocument } from '../../backend/books/documents'
import { MILK_BATCHES, SPEAKER_SERIAL_NOS, STOREHOUSES } from '../../backend/books/seed/fixed'
import { STATE } from '../../backend/books/types'
import { readBatchStock, readSerialNos, readStock } from '../../backend/books/stock'
import { writeSetting } from '../../backend/frame/settings'
import { fixedPurchaseSn } from '../../backend/purchases/seed/purchases'
import { bookSale, seedLine } from '../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../backend/session/accounts'
import { grantOnly } from '../../backend/session/rights'
import type { App } from '../support/app'
import { button, choose, field, tap } from '../support/controls'
import { choosePictures, scanWithGun } from '../support/devices'
import { chooseFromMenu, expectPrinted, orderHead } from '../support/orders'
import { choosePrinter, takePaper } from '../support/printer'
import { expect, test } from '../support/test'

const { water, chips, milk, speaker } = GOODS
const { backRoom, main } = STOREHOUSES

const rowOf = (app: App, name: string) => app.screen.getByRole('group', { name })
/**
 * Reads the books and not the page, and for the back room alone. In the first test two boxes of 24
 * bottles give 48 here, and revoking the transfer brings the figure back to 0.
 */
const arrived = (app: App, goodsId: number) =>
  readStock(app.shops.web, [goodsId], backRoom.id)(goodsId).number

async function sendToBackRoom(app: App) {
  await app.expectState('eventmenu.storeTransferEdit')
  await tap(app.screen, /调入仓库/)
  await choose(app, backRoom.name)
}

/**
 * Walks the string character by character and taps the key of that name, so '-891' is four taps
 * beginning with the minus key. The last argument is the label of the confirming key, which
 * differs between the number pads.
 */
async function type(app: App, keys: string, confirm: string) {
  for (const key of keys) await tap(app.window, key)
  await tap(app.window, confirm)
}

async function attachPicture(app: App) {
  await tap(app.screen, /图片/)
  await tap(app.screen, /添加图片/)
  await choosePictures(app.page, () => tap(app.window, /相册/))
  // The picture must show as attached before the page is left, or going back could overtake its
  // processing.
  await expect(app.screen.getByRole('button', { name: '查看图片' })).toBeVisible()
  await app.pressBack()
}

test('a draft with a picture, short of stock, is committed, printed, sold and revoked', async ({
  app,
  page,
}) => {
  writeSetting(app.shops.web, 'saleNegativeStore', 2)
  writeSetting(app.shops.web, 'storeTransferOrderPrice', 'factoryPrice')
  await app.signIn()
  await app.open('eventmenu.storeTransferList')
  await tap(app.screen, '开调拨单')
  await sendToBackRoom(app)
  await tap(app.screen, '添加商品')
  await app.window.getByRole('searchbox').fill(water.name)
  // Waiting for a single hit makes sure that the search has narrowed the list before the goods are
  // clicked.
  await expect(app.window.getByRole('listitem')).toHaveCount(1)
  await app.window.getByText(water.name).click()
  await expect(app.window).toContainText('各单位数量')
  await tap(app.window.getByRole('group', { name: '箱' }), '数量')
  await type(app, '2', '确定')
  await expect(app.window).toContainText('合计 48瓶')
  const piece = app.window.getByRole('group', { name: '瓶' })
  // One bottle is added and its number then cleared. The total has to return to 48瓶, so an emptied
  // number counts as zero and leaves the two boxes alone. The first 确定 that follows belongs to the
  // number pad, the next one to the window with the units.
  await tap(piece, '增加')
  await tap(piece, '数量')
  await tap(app.window, '清除')
  await tap(app.window, '确定')
  await expect(app.window).toContainText('合计 48瓶')
  await tap(app.window, '确定')
  await scanWithGun(page, chips.barCode)
  await expect(app.window).toContainText('2种，数量3')
  await tap(app.window, '选好了')
  await rowOf(app, chips.name).getByText(chips.name).click()
  // What is typed is added to the row's number and does not replace it: the scanned bag and 900
  // more make the 901 that the shortage message must name.
  await type(app, '900', '添加')
  await expect(rowOf(app, chips.name)).toContainText(/库存不足.*901/)

  await attachPicture(app)
  // Both ways of saving warn about the shortage, in different words. After the first warning the
  // page is still being edited, and the second is answered by saving the draft all the same.
  await tap(app.screen, '调拨')
  await app.answer('有商品库存不足，如需继续调拨')
  await tap(app.screen, '草稿')
  await app.answer('调出仓库商品库存不足', '继续保存')
  await expect(app.screen).toContainText('调拨草稿')
  await app.settle()
  await app.pressBack()

  // Lines may name their goods by the number alone.
  await page.route('**/storeTransferOrderGet.ac*', async (route) => {
    // The real answer is fetched and passed on without goodId in its lines. The row must still be
    // found by the name of its goods afterwards, and the route is lifted once that has succeeded.
    const json = await (await route.fetch()).json()
    for (const line of json.orderGoods) delete line.goodId
    await route.fulfill({ json })
  })
  await app.expectState('eventmenu.storeTransferList')
  // The draft is recognised by its total: 48 bottles and 901 bags make 949.
  await app.screen.getByRole('listitem').filter({ hasText: '数量 949' }).click()
  await rowOf(app, chips.name).getByText(chips.name).click()
  await page.unroute('**/storeTransferOrderGet.ac*')
  // A negative entry lowers the number: 901 - 891 leaves 10 bags, the number expected in the
  // detail and in the back room.
  await type(app, '-891', '添加')
  await tap(app.screen, '调拨')
  await app.expectState('eventmenu.storeTransferDetail')
  // These are the prices that the factoryPrice setting selects. The sale copied from the same
  // transfer shows ¥45.00 a box instead, so the transfer's price is not carried over.
  await expect(app.screen).toContainText(/2箱 × ¥26.40.*10袋 × ¥4.20/)
  await expect(app.screen.getByRole('button', { name: '查看图片' })).toBeVisible()
  expect([arrived(app, water.id), arrived(app, chips.id)]).toEqual([48, 10])

  await tap(app.screen, '打印')
  await choosePrinter(app)
  const [paper = ''] = await takePaper(app)
  expect(paper).toContain(backRoom.name)
  await app.expectState('eventmenu.storeTransferDetail')
  await expectPrinted(app, 1)

  await chooseFromMenu(app, '复制单据', '复制为销售单')
  await app.expectState('eventmenu.saleEdit')
  await expect(app.screen).toContainText(/门市仓.*¥45.00\/箱.*2/)
  // By now the page shows a new sale, so the transfer is opened again by the number read from its
  // own printout.
  await app.open('eventmenu.storeTransferDetail', { orderNo: /DB\d+/.exec(paper)?.[0] ?? '' })
  await chooseFromMenu(app, '撤销单据')
  await app.answer('还原调入、调出库存', '确认')
  await expect(orderHead(app)).toContainText('已撤销')
  expect(arrived(app, water.id)).toBe(0)
})

test('a batch and serial numbers move along once, though the answer is lost', async ({
  app,
  page,
}) => {
  const db = app.shops.web
  const [first = '', second = ''] = SPEAKER_SERIAL_NOS
  // What a sale's draft names is still there to be moved.
  writeSetting(db, 'isSupportBatchStoreDeductionDraftOrder', 1)
  // The draft sale names 200 of the very batch that the transfer needs. It is booked before the
  // page opens, so the batch is offered with that claim already in place.
  const held = { ...seedLine(milk, 200), batchId: MILK_BATCHES.fresh.id }
  bookSale(db, { lines: [held], state: STATE.draft }, ACCOUNTS.owner)
  await app.signIn()
  await app.open('eventmenu.storeTransferEdit')
  await sendToBackRoom(app)
  await scanWithGun(page, milk.barCode, speaker.barCode)
  // Works just while the row still asks for a batch, because it taps that prompt. Its second call
  // below therefore also proves that the earlier choice was dropped.
  const chooseBatch = async () => {
    await tap(app.screen, /请选择批次/)
    await app.window.getByText(MILK_BATCHES.fresh.batchSn).click()
    await expect(app.screen).toContainText(`批次 ${MILK_BATCHES.fresh.batchSn}`)
  }
  const leaveFrom = async ({ name }: { name: string }) => {
    await tap(app.screen, /调出仓库/)
    await choose(app, name)
    await expect(button(app.screen, /调出仓库/)).toContainText(name)
  }
  await chooseBatch()
  // Whether the other warehouse has the batch is asked again before a save.
  await app.loseNextRequest('/batchQueryGoodsBatch.ac')
  await leaveFrom(backRoom)
  await expect(app.toast).toContainText('网络连接失败')
  // A failed question about the batch must not cost the user her choice, so the batch stays on the
  // row although the warehouse has changed.
  await expect(app.screen).toContainText(`批次 ${MILK_BATCHES.fresh.batchSn}`)
  // Goods now leave from the back room and also go to it, which is refused even for a draft.
  await tap(app.screen, '草稿')
  await app.answer('调出仓库和调入仓库不能相同')
  await leaveFrom(main)
  await chooseBatch()
  await tap(app.screen, /序列号 0\/1/)
  await choose(app, second)
  await tap(app.window, '确定')
  // Removing the row must forget the serial number chosen on it: after the next scan the counter
  // starts again at 0/1.
  await tap(rowOf(app, speaker.name), '删除商品')
  await scanWithGun(page, speaker.barCode)
  await tap(app.screen, /序列号 0\/1/)
  // Choosing the first number and scanning the second gives 2 for a quantity of 1, and leaving the
  // window is refused. Choosing the first once more takes it off, so the second is the one that
  // moves.
  await choose(app, first)
  await scanWithGun(page, second)
  await expect(app.window).toContainText('已选 2/1')
  await app.pressBack()
  await app.answer('选择的序列号数量不符合要求')
  await choose(app, first)
  await tap(app.window, '确定')

  // The commit reaches the detail page despite the lost answer. A transfer booked twice would show
  // as 2 of the batch in the back room instead of 1.
  await app.loseNextAnswer('/storeTransfer.ac')
  await tap(app.screen, '调拨')
  await app.expectState('eventmenu.storeTransferDetail')
  expect(readBatchStock(db, MILK_BATCHES.fresh.id, backRoom.id).number).toBe(1)
  expect(readSerialNos(db, speaker.id, backRoom.id)).toEqual([second])
  await tap(app.screen, /查看序列号/)
  await expect(app.window).toContainText(second)
})

test('a draft whose warehouse is stopped leaves from no other unasked', async ({ app }) => {
  const db = app.shops.web
  // The warehouse is stopped before the draft is opened, so the page meets a source that it can no
  // longer offer.
  db.run('UPDATE storehouses SET status = 0 WHERE id = ?', main.id)
  const sql = "SELECT ordersSn FROM documents WHERE kind = 'transfer' AND state = 1"
  await app.signIn()
  await app.open('eventmenu.storeTransferEdit', { orderNo: db.value<string>(sql) })
  // The field falls back to its prompt, and no other warehouse is filled in silently. Stock reads
  // 无 and the commit is refused until the user has picked one herself.
  await expect(button(app.screen, /调出仓库/)).toContainText('请选择')
  await expect(app.screen).toContainText('调出仓 无')
  await tap(app.screen, '调拨')
  await app.answer('请选择调出仓库')
  await tap(app.screen, /调出仓库/)
  await choose(app, backRoom.name)
  await expect(button(app.screen, /调出仓库/)).toContainText(backRoom.name)
})

test('who may only save drafts writes a transfer that the shop which receives it completes', async ({
  app,
  page,
}) => {
  const db = app.shops.web
  const { keeper, salesperson } = ACCOUNTS
  const seeing = ['commodityManView', 'storeTransferOrderView', 'purchase']
  const drafting = ['storeTransferOrderSaveDraft', 'purchaseOrderSaveDraft']
  // The two roles split the work: the keeper may save drafts and has no right to commit, the
  // salesperson may commit and has no right to save drafts.
  grantOnly(db, keeper.id, [...seeing, ...drafting])
  grantOnly(db, salesperson.id, [...seeing, 'storeTransferOrderConfirm'])
  // The statement has no WHERE yet; it is added where it is run. Without it the whole staff would
  // be bound to one store.
  const bind = 'UPDATE staff SET homeStoreId = ?, viewOtherComStore = 0, editOtherComStore = 0'
  db.run(`${bind} WHERE id = ?`, STOREHOUSES.south.storeId, salesperson.id)

  await app.signIn('keeper')
  await app.open('eventmenu.purchaseList')
  await tap(app.screen, '开采购单')
  await app.expectState('eventmenu.purchaseEdit')
  await app.open('eventmenu.storeTransferList')
  await tap(app.screen, '开调拨单')
  await tap(app.screen, /调入仓库/)
  await choose(app, STOREHOUSES.south.name)
  await scanWithGun(page, chips.barCode)
  // The row has to be there before the missing button is checked, since a page that is still
  // loading has no button either.
  await expect(rowOf(app, chips.name)).toBeVisible()
  await attachPicture(app)
  await expect(button(app.screen, '调拨')).toHaveCount(0)
  await tap(app.screen, '草稿')
  await expect(app.screen).toContainText('调拨草稿')

  await app.signIn('salesperson')
  await app.open('eventmenu.storeTransferList')
  await app.screen.getByRole('listitem').filter({ hasText: '数量 1' }).click()
  // The salesperson is bound to the receiving store and may not see others, yet the draft must
  // keep the sending warehouse of its writer.
  await expect(button(app.screen, /调出仓库/)).toContainText(main.name)
  // Changes the newest document behind the open page and raises its lock version, so the version
  // held by the page is out of date. The first commit is refused and the new remark appears; the
  // second one then goes through.
  const noting = `UPDATE documents SET remark = '少发一袋', optimisticLockVersion = optimisticLockVersion + 1
    WHERE id = (SELECT max(id) FROM documents)`
  db.run(noting)
  await tap(app.screen, '调拨')
  await app.answer('刚被其他人修改，请核对后再提交')
  await expect(field(app.screen, '备注')).toHaveValue('少发一袋')
  await tap(app.screen, '调拨')
  await app.expectState('eventmenu.storeTransferDetail')
  await expect(button(app.screen, '查看图片')).toBeVisible()

  // The edit right by itself, without the right to save drafts or to commit, does not let the
  // keeper begin a transfer.
  grantOnly(db, keeper.id, [...seeing, 'storeTransferOrderEdit'])
  await app.signIn('keeper')
  await app.open('eventmenu.storeTransferList')
  await tap(app.screen, '开调拨单')
  await app.answer('权限不足')
})

test('a warehouse that is stopped while goods are on their way to it is asked for anew', async ({
  app,
  page,
}) => {
  await app.signIn()
  await app.open('eventmenu.storeTransferEdit')
  await sendToBackRoom(app)
  await scanWithGun(page, chips.barCode)
  await expect(rowOf(app, chips.name)).toBeVisible()
  // The update has to come after the warehouse was chosen and the goods were added, so that the
  // stop is noticed at the commit and not at the choice.
  app.shops.web.run('UPDATE storehouses SET status = 0 WHERE id = ?', backRoom.id)
  await tap(app.screen, '调拨')
  await app.answer('请选择调入仓库')
  await expect(button(app.screen, /调入仓库/)).toContainText('请选择')
  await tap(app.screen, /调入仓库/)
  // Finding the south warehouse first proves that the list has loaded; an empty window would pass
  // the next check for the wrong reason.
  await expect(app.window).toContainText(STOREHOUSES.south.name)
  await expect(app.window).not.toContainText(backRoom.name)
})

test('a purchase is passed on, stored out and stored in', async ({ app }) => {
  // With this setting a transfer is not finished by its commit: the goods have to be stored out
  // and then stored in.
  writeSetting(app.shops.web, 'woutOrWinStore', 1)
  writeSetting(app.shops.web, 'goodsBatchEnable', 0)
  await app.signIn()
  const purchaseSn = fixedPurchaseSn(app.shops.web, 'onCredit')
  await app.open('eventmenu.purchaseDetail', { purchaseSn })
  await chooseFromMenu(app, '复制单据', '复制为调拨单')
  await sendToBackRoom(app)
  await tap(app.screen, '调拨')
  // Both steps share their wording, so one loop serves them: 待出库 30, all stored out, 待入库 30, all
  // stored in, and then the head reads 已调拨. The order of the array is the order the document
  // demands.
  for (const way of ['出库', '入库']) {
    await expect(orderHead(app)).toContainText(`待${way} 30`)
    await tap(app.screen, `全部${way}`)
    await app.answer(`全部${way}操作`)
  }
  await expect(orderHead(app)).toContainText('已调拨')
})

test('a copied sale has one line a unit and no batch, and "转销售单" moves nothing', async ({
  app,
}) => {
  const db = app.shops.web
  const ofBatch = { ...seedLine(milk, 1), batchId: MILK_BATCHES.fresh.id }
  // Two lines of chips and one of milk become two rows: 2 + 3 bags are merged into 5, and the
  // single milk makes the total 6. The batch named by the sale is not taken along.
  const lines = [seedLine(chips, 2), seedLine(chips, 3, 50), ofBatch]
  const { ordersSn } = readDocument(db, bookSale(db, { lines }, ACCOUNTS.owner))
  await app.signIn()
  await app.open('eventmenu.saleDetail', { ordersSn })
  await chooseFromMenu(app, '复制单据', '复制为调拨单')
  await sendToBackRoom(app)
  await expect(app.screen).toContainText('共 2 行，数量 6')
  await expect(app.screen).not.toContainText(MILK_BATCHES.fresh.batchSn)
  await chooseFromMenu(app, '转销售单')
  await app.expectState('eventmenu.saleEdit')
  await expect(app.screen).toContainText('¥36.00')
  // The transfer was turned into a sale before it was committed, so the back room must have
  // received nothing.
  expect(arrived(app, chips.id)).toBe(0)
})

test('goods move at the cost of their own warehouse, though that could not be read at first', async ({
  app,
  page,
}) => {
  const db = app.shops.web
  writeSetting(db, 'storeTransferOrderPrice', 'storeCostPrice')
  await app.signIn()
  await app.open('eventmenu.storeTransferEdit')
  await tap(app.screen, /调入仓库/)
  await choose(app, STOREHOUSES.south.name)
  await scanWithGun(page, chips.barCode)
  await expect(rowOf(app, chips.name)).toContainText('¥4.20')
  // The price is moved from 4.20 to 5 while the row still shows the old one. That way a price read
  // anew can be told from one that was merely left standing.
  db.run('UPDATE goodsUnits SET factoryPrice = 5 WHERE goodsId = ?', chips.id)

  await app.loseNextRequest('/goodsExactSelectForOrder.ac')
  await tap(app.screen, /调出仓库/)
  await choose(app, backRoom.name)
  await expect(app.toast).toContainText('网络连接失败')
  await expect(rowOf(app, chips.name)).toContainText('调出仓 无')
  await tap(app.screen, '草稿')
  await app.answer('库存不足', '继续保存')
  // Saving makes up for the lost question: the row now carries ¥5.00, although the price could not
  // be read when the warehouse was changed.
  await expect(rowOf(app, chips.name)).toContainText('¥5.00')
})

test('a code of several goods asks which one is meant, and they move where no pictures are kept', async ({
  app,
  page,
}) => {
  const sql = 'UPDATE goodsUnits SET barCode = ? WHERE goodsId = ?'
  // Gives the chips the bar code of a box of water, so that one scan matches two goods and the
  // page has to ask.
  app.shops.web.run(sql, water.box.barCode, chips.id)
  await app.signIn()
  await app.open('eventmenu.storeTransferEdit')
  await sendToBackRoom(app)
  await scanWithGun(page, water.box.barCode)
  await choose(app, water.name)
  // The pattern is tied to the end of the row: the code belongs to the box, so one box is entered
  // and not one bottle.
  await expect(rowOf(app, water.name)).toContainText(/箱\s*1$/)
  await app.loseNextRequest('/storeTransferImgs.ac')
  await tap(app.screen, '调拨')
  await app.expectState('eventmenu.storeTransferDetail')
  await app.settle()
  // Checked after the page has settled, so that a late complaint about the pictures would have
  // replaced the message of success.
  await expect(app.toast).toHaveText('库存调拨成功！')
})

test('goods made from the picker are added, and survive a killed page', async ({ app, page }) => {
  await app.signIn()
  await app.open('eventmenu.storeTransferEdit')
  await sendToBackRoom(app)
  await tap(app.screen, '添加商品')
  await expect(app.window).toContainText(water.name)

  await app.settle()
  // A goods editor that does not open leaves the scans to the picker.
  await page.context().setOffline(true)
  await tap(app.window, '新增商品')
  await expect(app.toast).toContainText('页面加载失败')
  // The connection must be back before the scan, which has to land in the picker that is still
  // open.
  await page.context().setOffline(false)
  await scanWithGun(page, water.barCode)
  await expect(app.window).toContainText('1种，数量1')

  await tap(app.window, '新增商品')
  await app.expectState('eventmenu.goodEdit')
  await field(app.screen, '商品名称').fill('山楂片')
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.storeTransferEdit')
  // A list of one pattern also demands exactly one item, so the picker shows just the new goods.
  // The total of 2 proves that the water scanned earlier is still chosen.
  await expect(app.window.getByRole('listitem')).toHaveText([/山楂片/])
  await expect(app.window).toContainText('2种，数量2')

  // Signing in again starts afresh although the picker was never confirmed; what had been chosen
  // in it must be offered for recovery all the same.
  await app.signIn()
  await app.open('eventmenu.storeTransferEdit')
  await app.answer('检测到有未保存商品数据', '恢复')
  await expect(app.screen).toContainText(/门市仓.*山楂片/)
})

test('ticked goods are removed, and a moved transfer waits for its picture', async ({
  app,
  page,
}) => {
  await app.signIn()
  await app.open('eventmenu.storeTransferEdit')
  await sendToBackRoom(app)
  // The warehouse window has to be gone before scanning, so that the codes reach the order.
  await expect(app.window).toBeHidden()
  await scanWithGun(page, chips.barCode, water.box.barCode, water.barCode)
  await expect(app.screen).toContainText('2种，数量3')
  await chooseFromMenu(app, '批量移除')
  // One click on the water ticks its box and its bottle together, hence 2 chosen. Of the 3 scanned
  // pieces just the bag of chips remains.
  await app.screen.getByText(water.name).click()
  await expect(app.screen).toContainText('已选数量 2')
  await tap(app.screen, '移除')
  await expect(app.screen).toContainText('1种，数量1')
  await attachPicture(app)
  await app.loseNextRequest('/uploadStoreTransferImage.ac')
  await tap(app.screen, '调拨')
  // The upload that was lost has to be repeated by hand, and the detail page opens after that.
  await tap(app.screen, '重新上传')
  await app.expectState('eventmenu.storeTransferDetail')
  await expect(app.screen.getByRole('button', { name: '查看图片' })).toBeVisible()
})
