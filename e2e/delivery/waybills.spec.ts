/*
 * Follows a delivery from the form where it is entered, through the sale, to the row stored with
 * it, along with the authorisation and tracing that waybills need. startSale opens a sale with one
 * item, chooseWaybill then fills in its delivery, and authoriseOutside grants the rights on a
 * separate page. Several tests change the database while a form is open; saving may then overwrite
 * only what the user has changed. setAccredit has to run before a sale whose waybill should be
 * left without a number.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { CLIENTS } from '../../backend/books/seed/fixed'
import { ACCREDIT, setAccredit } from '../../backend/delivery/shipping/courier'
import { saveClientDelivery } from '../../backend/delivery/shipping/deliveries'
import type { ExpressOrderRow } from '../../backend/delivery/shipping/expressOrders'
import { DELIVERY_COMPANIES } from '../../backend/delivery/shipping/seed'
import type { App } from '../support/app'
import { button, field, flip, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { chooseFromMenu } from '../support/orders'
import { chooseClient, expectDue, expectSold, SAVE_PATH, signInAndOpenSale } from '../support/sale'
import { expect, test } from '../support/test'

const { freight, unlinked, zto } = DELIVERY_COMPANIES
const { plain, prepaid } = CLIENTS

/**
 * Takes the newest row of the whole shop, so it means the test's own parcel only after its sale
 * has been stored.
 */
const latestParcel = (app: App) =>
  app.shops.web.get<ExpressOrderRow>('SELECT * FROM expressOrderRows ORDER BY id DESC')

/**
 * Picks a radio button in the open window, unlike the helper of the same name in the controls. The
 * name need only begin the label, which may go on with other details, and it is used as a pattern.
 */
const choose = (app: App, name: string) =>
  app.window.getByRole('radio', { name: new RegExp(`^${name}`) }).click()

async function paste(app: App, text: string) {
  // The browser refuses access to the clipboard without these rights, so they come before the text
  // is written. A window with the address form must already be open.
  await app.page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await app.page.evaluate((copied) => navigator.clipboard.writeText(copied), text)
  await tap(app.window, '粘贴地址，智能识别')
  await tap(app.window, '确定使用')
}

async function startSale(app: App) {
  await signInAndOpenSale(app)
  await scanWithGun(app.page, GOODS.chips.barCode)
  // Waiting for the price of the one item makes sure that the scan has arrived before the test
  // goes on.
  await expectDue(app, '6.50')
}

async function chooseWaybill(app: App) {
  await tap(app.screen, /^发货方式/)
  await tap(app.window, '电子面单')
  await expect(app.window).toContainText(/(中通|顺丰)电子面单/)
  // Confirmed once while still empty, to show that a recipient is required. The window stays open,
  // so the address can be pasted into it.
  await tap(app.window, '确定')
  await expect(app.toast).toHaveText('收件人不能为空')
  await paste(app, '李梅 13812345678 广东省深圳市南山区科技园路1号')
  await tap(app.window, /^物流公司/)
  await choose(app, zto.name)
  await tap(app.window, '确定')
}

async function authoriseOutside(app: App, button: string) {
  // Starts to listen before the tap, since the new page could otherwise open unnoticed. It is
  // awaited only afterwards, or the test would wait for a page nobody has asked for.
  const opening = app.page.context().waitForEvent('page')
  await tap(app.screen, '去授权')
  const outside = await opening
  await outside.getByRole('button', { name: button }).click()
  // The status shows that the grant has gone through. Closing the page sooner could cut it off.
  await expect(outside.getByRole('status')).toBeVisible()
  await outside.close()
  await app.answer('是否已经完成授权？', '已完成授权')
}

test('a company with a net point and a sender is authorised outside', async ({ app }) => {
  const db = app.shops.web
  setAccredit(db, ACCREDIT.none)
  await app.signIn()
  await app.open('eventmenu.deliveryCompany')
  await tap(app.screen, '新增物流')
  await field(app.screen, '名称').fill('圆通面单')
  await tap(app.screen, /^类型/)
  await choose(app, '电子面单')
  await tap(app.screen, /^快递公司/)
  await choose(app, '圆通速递')
  await authoriseOutside(app, '部分授权')
  // A partial grant counts as none, so the form must go on asking until the full one.
  await expect(app.screen).toContainText('未授权')
  await authoriseOutside(app, '完全授权')
  await tap(app.screen, /^打印模板/)
  await choose(app, '一联单')

  await tap(app.screen, /^发件信息/)
  await tap(app.window, '新增')
  await paste(app, '王强 13700001111 浙江省宁波市海曙区中山西路8号')
  await tap(app.window, '保存')
  await expect(app.screen).toContainText('王强13700001111浙江省宁波市海曙区中山西路8号')
  await tap(app.screen, '添加网点')
  await field(app.window, '名称').fill('海曙一部')
  // The letter gets it refused. 0574-8800 passes, as digits and hyphens are allowed.
  await field(app.window, '电话').fill('0574-x')
  await tap(app.window, '确定')
  await expect(app.toast).toHaveText('电话输入值必须是数字或-！')
  await field(app.window, '电话').fill('0574-8800')
  await tap(app.window, '确定')
  await tap(app.screen, '保存')

  await app.expectState('eventmenu.deliveryCompany')
  await expect(app.screen).toContainText('电子面单 · 圆通速递')
  // The inner joins yield a row only if company, sender and net point were all saved and linked to
  // each other. A missing one gives no row, and the comparison fails.
  const saved = db.get(`
    SELECT printTemplateName, senderName, phone FROM deliveryCompanies AS company
    JOIN deliverySenders ON deliverySenders.id = deliverySenderId
    JOIN netPoints ON deliveryCompanyId = company.id WHERE company.name = '圆通面单'`)
  expect(saved).toEqual({ printTemplateName: '一联单', senderName: '王强', phone: '0574-8800' })

  await tap(app.screen, '圆通面单')
  await chooseFromMenu(app, '删除')
  await app.answer('您确认要删除该物流？', '确认')
  await app.answer('删除成功')
  await app.expectState('eventmenu.deliveryCompany')
  await expect(app.screen).not.toContainText('圆通面单')
})

test('a pasted address is sold by waybill, traced, cancelled and revoked', async ({
  app,
  page,
}) => {
  await startSale(app)
  await chooseWaybill(app)
  await tap(app.screen, '出售')
  await expectSold(app)
  const deliverySn = latestParcel(app)?.deliverySn ?? ''
  expect(deliverySn).toMatch(/^ZTO\d+$/)
  await expect(app.screen).toContainText(deliverySn)
  await expect(app.screen).toContainText('广东省深圳市南山区科技园路1号')

  const outside = await page.context().newPage()
  await outside.goto(`${app.address}/outside`)
  await tap(outside.getByRole('listitem').filter({ hasText: deliverySn }), '下一站')
  await expect(outside.getByRole('status')).toContainText('已揽收')
  await outside.close()
  // Set up before the tap, so that the request cannot slip by. Its body must carry the recipient's
  // number from the pasted address, 13812345678.
  const query = page.waitForRequest(/getLogisticsInfo/)
  await tap(app.screen, '物流跟踪')
  expect((await query).postData()).toBe(`expCode=ZTO&expNo=${deliverySn}&cellphone=13812345678`)
  await expect(app.window.getByRole('listitem').first()).toContainText('快递员已揽收')
  await app.pressBack()

  await chooseFromMenu(app, '撤销单据')
  await app.answer('是否确认撤销该单据', '确认')
  // A waybill with a number asks a second question. Its number has to be given up along with the
  // revocation, which leaves deliverySn empty and the status at 9.
  await app.answer('是否取消订阅再撤销', '取消订阅并撤销')
  await expect(app.toast).toHaveText('撤销成功！')
  expect(latestParcel(app)).toMatchObject({ deliverySn: '', businessStatus: 9 })
  await expect(app.screen).toContainText('未订阅')
})

test('a failed subscription is put right from the detail', async ({ app }) => {
  // With partial rights the sale itself goes through and only the subscription fails, which leaves
  // a parcel without a number to be put right.
  setAccredit(app.shops.web, ACCREDIT.partly)
  await startSale(app)
  await chooseWaybill(app)
  await tap(app.screen, '出售')
  await expect(app.toast).toContainText('电子面单订阅失败')
  await expectSold(app)

  await tap(app.screen, '订阅')
  await app.answer('还未授权菜鸟', '前往授权')
  await authoriseOutside(app, '完全授权')
  await expect(app.screen).toContainText('已授权')
  await app.pressBack()
  await tap(app.screen, /^发货方式/)
  await field(app.window, '收件人').fill('李小梅')
  await tap(app.window, '保存')
  // The number is issued but the page is not told. It must still turn up on the screen, with the
  // corrected recipient in the row.
  await app.loseNextAnswer('/subscribeExpressOrder.ac')
  await tap(app.screen, '订阅')
  await expect(app.screen).toContainText(/ZTO\d+/)
  expect(latestParcel(app)).toMatchObject({ recipientName: '李小梅' })
})

test('who corrects the address of a delivery keeps the driver whom a colleague has named', async ({
  app,
}) => {
  await startSale(app)
  await tap(app.screen, /^发货方式/)
  await tap(app.window, '送车')
  await paste(app, '李梅 13812345678 广东省深圳市南山区科技园路1号')
  await tap(app.window, '确定')
  await tap(app.screen, '出售')
  await expectSold(app)

  await tap(app.screen, /^发货方式/)
  const db = app.shops.web
  // The delivery just sold has the highest id. On an empty table max gives null and the id becomes
  // 0.
  const id = db.value<number>('SELECT max(id) FROM deliveries') ?? 0
  const driver = { driverName: '周师傅', carNumber: '粤B12345' }
  // Written while the window is open, so the form does not know of the driver. Saving the new
  // address must not empty the two fields.
  db.update('deliveries', id, driver)
  await field(app.window, '详细地址').fill('科技园路2号')
  await tap(app.window, '保存')
  await expect(app.toast).toHaveText('保存成功')
  // A function, because the row is read again after each save.
  const stored = () => db.get('SELECT * FROM deliveries WHERE id = ?', id)
  expect(stored()).toMatchObject({ ...driver, toPoint: '科技园路2号', contact: '李梅' })

  await tap(app.screen, '改单')
  await expectDue(app, '6.50')
  db.update('deliveries', id, { driverName: '吴师傅' })
  await tap(app.screen, /^发货方式/)
  await field(app.window, '收货人').fill('李小梅')
  await tap(app.window, '确定')
  // Here the request itself is lost, so nothing is stored and the user has to save again.
  await app.loseNextRequest(SAVE_PATH)
  await tap(app.screen, '保存修改')
  await expect(app.toast).toContainText('请重试')
  // The driver changes once more between the two tries. The second must not send along 吴师傅, who
  // was named when the window was opened.
  db.update('deliveries', id, { driverName: '郑师傅' })
  await tap(app.screen, '保存修改')
  await expectSold(app)
  expect(stored()).toMatchObject({ driverName: '郑师傅', contact: '李小梅' })
})

test('a new receiver outlasts a waybill that is subscribed meanwhile and cancelled again', async ({
  app,
}) => {
  // Without rights the sale leaves the parcel with no number, so the one number it gets comes from
  // subscribe below.
  setAccredit(app.shops.web, ACCREDIT.none)
  await startSale(app)
  await chooseWaybill(app)
  await tap(app.screen, '出售')
  await expectSold(app)
  await tap(app.screen, '改单')
  await expectDue(app, '6.50')
  const correct = async (receiver: string) => {
    await tap(app.screen, /^发货方式/)
    await field(app.window, '收件人').fill(receiver)
    await tap(app.window, '确定')
  }
  const subscribe = (deliverySn: string) =>
    app.shops.web.update('expressOrders', latestParcel(app)!.id, { deliverySn })
  await correct('李小梅')
  // With a number in place the change of recipient is refused. Once the number is empty again,
  // saving succeeds, and the row must hold the later name 李小红, not the one refused first.
  subscribe('Z1')
  await tap(app.screen, '保存修改')
  await app.answer('请先取消订阅再修改发货方式')
  await correct('李小红')
  subscribe('')
  await tap(app.screen, '保存修改')
  await expectSold(app)
  expect(latestParcel(app)).toMatchObject({ recipientName: '李小红', deliverySn: '' })
})

test('a waybill that was subscribed meanwhile outlasts a backup and another client', async ({
  app,
  page,
}) => {
  setAccredit(app.shops.web, ACCREDIT.none)
  await signInAndOpenSale(app)
  await chooseClient(app, plain.clientName)
  await scanWithGun(page, GOODS.chips.barCode)
  await tap(app.screen, /^发货方式/)
  await tap(app.window, '电子面单')
  await paste(app, '李梅 13812345678 广东省深圳市南山区科技园路1号')
  await tap(app.window, '确定')
  // The sale is stored though its answer never comes, so there is a parcel whose row can be
  // changed further down.
  await app.loseNextAnswer(SAVE_PATH)
  await tap(app.screen, '出售')
  await expect(app.toast).toContainText('电子面单订阅失败')
  await tap(app.screen, '改单')
  await app.expectState('eventmenu.saleEdit')
  await expect(app.screen).toContainText('共 1 行')
  // The second line is an unsaved change, which gives the page something to keep as a backup
  // through the reload.
  await scanWithGun(page, GOODS.water.box.barCode)
  await expect(app.screen).toContainText('共 2 行')

  await page.reload()
  const db = app.shops.web
  // Changed after the backup was made. The restored sale must show 王五 and Z1 from the database,
  // not 李梅 from the backup.
  db.update('expressOrders', latestParcel(app)?.id ?? 0, {
    recipientName: '王五',
    deliverySn: 'Z1',
  })
  await tap(app.screen, /开销售单/)
  await app.dialog.getByRole('button').last().click()
  await expect(app.screen).toContainText('电子面单 · 王五')
  await chooseClient(app, prepaid.clientName)
  // Another client would bring a delivery of its own. Keeping the present one must leave the
  // subscribed waybill as it is.
  await app.answer('客户重新做了选择', '保留当前')
  await tap(app.screen, /^发货方式.*王五/)
  await expect(field(app.window, '物流单号')).toHaveValue('Z1')
})

test('her next order takes a client’s default delivery, and keeps it through a crash', async ({
  app,
  page,
}) => {
  await app.signIn()
  await app.open('eventmenu.clientEdit', { id: plain.id })
  await field(app.screen, '详细地址').fill('新搬的地址')
  await tap(app.screen, /^默认发货方式/)
  await tap(app.window, '物流')
  // The address has been typed but not saved, so the window must take it from the form and not
  // from the stored client.
  await expect(field(app.window, '详细地址')).toHaveValue('新搬的地址')
  await tap(app.window, /^物流公司/)
  await choose(app, unlinked.name)
  // Going to waybills and back shows that each kind of delivery keeps its own company: the one
  // chosen for 物流 is hidden, not lost.
  await tap(app.window, '电子面单')
  await expect(button(app.window, /^物流公司/)).not.toContainText(unlinked.name)
  await tap(app.window, '物流')
  await expect(button(app.window, /^物流公司/)).toContainText(unlinked.name)
  await paste(app, '张姐 13812340000 浙江省宁波市海曙区中山西路8号')
  await tap(app.window, '确定')
  await tap(app.screen, '保存')
  // The form was opened without the detail page beneath it, so saving leads to the main page.
  await app.expectState('eventmenu.main')

  await tap(app.screen, /开销售单/)
  await chooseClient(app, plain.clientName)
  await scanWithGun(page, GOODS.chips.barCode)
  await tap(app.screen, /^发货方式.*城际专线 · 张姐/)
  await field(app.window, '物流单号').fill('ZX1001')
  await tap(app.window, '物流跟踪')
  await choose(app, '安能物流')
  await expect(app.toast).toContainText('暂无物流轨迹')
  await flip(app.window, '同步至客户地址')
  await app.answer('将会同步至客户地址')
  await tap(app.window, '确定')
  // Comes after the window is confirmed and before the sale. The parcel number and the wish to
  // update the client's address must both survive it, as the two checks after the sale show.
  await page.reload()
  await tap(app.screen, /开销售单/)
  await app.dialog.getByRole('button').last().click()
  await tap(app.screen, '出售')
  await expectSold(app)
  // The county was recognised from the pasted text. The client must get the same 330203, while
  // addressDetail keeps the address in full.
  expect(latestParcel(app)).toMatchObject({ deliverySn: 'ZX1001', recipientCountyId: 330203 })
  const place = 'SELECT countyId, addressDetail FROM clients WHERE id = ?'
  expect(app.shops.web.get(place, plain.id)).toEqual({
    countyId: 330203,
    addressDetail: '浙江省宁波市海曙区中山西路8号',
  })

  // No courier is asked for this time, so the choice made before the reload was kept with the
  // parcel.
  await tap(app.screen, '物流跟踪')
  await expect(app.window).toContainText('等待揽收')
})

test('who corrects a client’s default delivery keeps the driver whom a colleague has named', async ({
  app,
}) => {
  const db = app.shops.web
  const usual = { deliveryType: 3, contact: '刘哥', toPoint: '中山西路8号' }
  saveClientDelivery(db, plain.id, usual)
  await app.signIn()
  await app.open('eventmenu.clientEdit', { id: plain.id })
  await tap(app.screen, /^默认发货方式/)
  // Repeats the usual delivery with a driver added while the window is open. The form changes only
  // the address, so all three values must end up together in the row.
  saveClientDelivery(db, plain.id, { ...usual, driverName: '周师傅' })
  await field(app.window, '详细地址').fill('中山西路9号')
  await tap(app.window, '确定')
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.main')
  const stored = db.get('SELECT * FROM clientDeliveries WHERE clientId = ?', plain.id)
  expect(stored).toMatchObject({ driverName: '周师傅', contact: '刘哥', toPoint: '中山西路9号' })
})

test('a late default delivery of the client before changes nothing', async ({ app, page }) => {
  saveClientDelivery(app.shops.web, plain.id, { deliveryType: 4, deliveryId: freight.id })
  saveClientDelivery(app.shops.web, prepaid.id, { deliveryType: 2, contact: '刘哥' })
  let release = () => {}
  // The resolver is handed over at once, while the promise is being created, so release already
  // lets the request go by the time it is called.
  const released = new Promise<void>((resolve) => (release = resolve))
  // Holds back the answer for the first client alone. The one for the second passes, so it arrives
  // first.
  await page.route(`**/clientDeliveryGet.ac?clientId=${plain.id}`, async (route) => {
    await released
    await route.continue()
  })
  await signInAndOpenSale(app)
  const asked = page.waitForRequest(/clientDeliveryGet/)
  await chooseClient(app, plain.clientName)
  // The first request must be on its way before the client changes, or there would be no late
  // answer to test.
  await asked
  await chooseClient(app, prepaid.clientName)
  await scanWithGun(page, GOODS.chips.barCode)
  await expect(app.screen).toContainText('送到指定地点 · 刘哥')
  // The late answer makes the page look up companies. Waiting for that shows that it has been
  // received before the sale is made, and the listener has to be there before release.
  const lookUp = page.waitForResponse(/getDeliveryCompanys/)
  release()
  await lookUp
  await tap(app.screen, '出售')
  await expectSold(app)
  await expect(app.screen).toContainText('送到指定地点')
})

test('closing the phone’s in-app browser checks the authorisation again', async ({ app, page }) => {
  // Runs before the page's own scripts, so the app finds the bridge as soon as it starts.
  await page.addInitScript(() => {
    window.phoneBridge = {
      platform: 'android',
      services: ['Browser'],
      // Reports success with the same device data whatever is called.
      exec: (success) => success({ model: 'M9', version: '13' } as never),
      on(service, event, hear) {
        // Turns a bridge event into a window event named after service and event. Browser's exit
        // becomes Browser.exit, which the test can then fire itself.
        window.addEventListener(`${service}.${event}`, () => hear(null as never))
        return () => {}
      },
    }
  })
  setAccredit(app.shops.web, ACCREDIT.none)
  await app.signIn()
  await app.open('eventmenu.deliveryCompanyEdit', { id: zto.id })
  await expect(app.screen).toContainText('未授权')
  // The screen has shown 未授权 by now, so the first check is over. The page learns of the new rights
  // only by asking again when the browser closes.
  setAccredit(app.shops.web, ACCREDIT.fully)
  await page.evaluate(() => window.dispatchEvent(new Event('Browser.exit')))
  await expect(app.screen).toContainText('已授权')
})
