/*
 * Tries the ways a bar code can reach the app: a scanner that types like a keyboard, sample codes
 * to tap, and Bluetooth or built-in scanners of a phone. For the last group a fake phone is
 * installed in the page before the app starts; it answers plugin calls from a table, records them,
 * and lets the test send events as the device would. Tests that need it must add the init script
 * before signing in, because it acts on page loads that follow.
 */
import { installFakePhone, type FakePhoneOptions } from '@/foundation/plugins/phone/fakePhone'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import type { App } from '../support/app'
import { field, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { EMPTY_SHOP, openEmptyShop } from '../support/emptyShop'
import { addByTap, lineOf, openNewSale, signInAndOpenSale } from '../support/sale'
import { expect, test } from '../support/test'

const { chips, tissue } = GOODS

const SCANNER = { address: '00:11:22:33:1a:2b', name: 'TZ-Scanner' }

/**
 * Answers are keyed by plugin and method, and hold either a result or an error. A test can spread
 * this object and add its own answers.
 */
const PHONE: FakePhoneOptions = {
  services: ['Ble', 'ClassicBluetooth', 'HardwareScanner'],
  answers: {
    'Ble.connect': { result: { characteristic: 'FFF1' } },
    'ClassicBluetooth.getDevices': { result: [{ deviceAddress: 'BB:01', deviceName: '旧扫码枪' }] },
  },
}

/**
 * The event and its payload are handed over as an argument, because the function runs inside the
 * page and cannot see variables of the test.
 */
const emit = ({ page }: App, event: string, payload?: unknown) =>
  page.evaluate((sent) => window.fakePhone.emit(sent.event, sent.payload), { event, payload })

/**
 * Waits until the call has been made at least once. The record lives in the page's window, so
 * after a reload it counts from nothing.
 */
async function expectCall({ page }: App, action: string): Promise<void> {
  await page.waitForFunction((name) => window.fakePhone.callsOf(name).length > 0, action)
}

const trialCodes = (app: App) => app.screen.locator('.code')

test('in a browser, the codes of a keyboard scanner arrive one by one', async ({ app, page }) => {
  await app.signIn()
  await app.screen.getByRole('button', { name: '菜单' }).click()
  await app.window.getByText('蓝牙扫码枪').click()
  await expect(app.screen).toContainText('无需配对')
  await scanWithGun(page, '6901234567892', '6901234567892', 'SN-0001')
  // The newest code comes first, and a code scanned twice is listed twice.
  await expect(trialCodes(app)).toHaveText(['SN-0001', '6901234567892', '6901234567892'])
})

test('what is scanned right after the tap that opens an order or new goods is in it', async ({
  app,
  page,
}) => {
  await app.signIn()
  for (const state of ['eventmenu.saleEdit', 'eventmenu.saleEditForRetail'] as const) {
    // The opening is deliberately not awaited before the scan, so the code arrives while the
    // screen is still on its way. The second scan then meets the finished screen.
    const opening = app.open(state, {})
    await scanWithGun(page, chips.barCode)
    await opening
    await scanWithGun(page, tissue.barCode)
    for (const { name } of [chips, tissue]) await expect(lineOf(app, name)).toBeVisible()
    await app.expectState(state)
  }

  const opening = app.open('eventmenu.goodEdit', {})
  await scanWithGun(page, '6901234567892')
  await opening
  // The new item already carries a bar code by the time the early scan is handled, hence the
  // question about replacing it.
  await app.answer('是否替换原有条码？', '替换')
  await expect(field(app.screen, '条码')).toHaveValue('6901234567892')
})

test('in a browser, a sample code is tapped in place of a scan', async ({ app }) => {
  await signInAndOpenSale(app)
  await tap(app.screen, /扫/)
  const samples = app.page.getByRole('group', { name: '示例条码' })
  await expect(samples.getByRole('button')).toContainText(['薯片 1袋', '矿泉水 1箱', '未知条码'])
  await tap(samples, '矿泉水 1箱')
  await expect(app.page.locator('.screen--shown')).toContainText('45.00')
})

test('a new shop is offered no sample codes of another', async ({ app }) => {
  openEmptyShop(app)
  await app.signIn(EMPTY_SHOP)
  await openNewSale(app)
  await tap(app.screen, /扫/)
  const samples = app.page.getByRole('group', { name: '示例条码' })
  // The entry for an unknown code shows that the group has been drawn, which gives the check for
  // absent samples its meaning.
  await expect(samples).toContainText('未知条码')
  await expect(samples).not.toContainText(/薯片|供应商的单据/)
})

test('a scanner is paired, reads, and is found again at the next start', async ({ app, page }) => {
  await page.addInitScript(installFakePhone, PHONE)
  await app.signIn()
  await app.open('eventmenu.scaner')
  await expectCall(app, 'Ble.startScan')
  // A headset is announced as well. The locator below must match exactly one row, so the test
  // fails if the headset is offered too.
  await emit(app, 'Ble.device', { address: 'FF:FF', name: '耳机' })
  await emit(app, 'Ble.device', SCANNER)
  const row = app.screen.getByRole('button', { name: /连接|断开/ })
  // The label ends in the last two bytes of the address in capitals: 1a:2b becomes 1A2B.
  await expect(row).toHaveText(/Tavrel扫码枪_1A2B/)
  await row.click()
  await expect(row).toContainText('已连接')

  // Bluetooth data arrives in base64 and ends with a line break, which must not become part of the
  // code.
  await emit(app, 'Ble.notification', btoa('6901234567892\r\n'))
  await emit(app, 'HardwareScanner.code', 'SN-0001')
  await expect(trialCodes(app)).toHaveText(['SN-0001', '6901234567892'])
  await emit(app, 'App.backbutton')
  await app.expectState('eventmenu.main')

  // The reload starts the app and the fake phone afresh, while the browser's storage stays. The
  // scanner is then connected as soon as it is announced, without a tap.
  await page.reload()
  await app.expectState('eventmenu.main')
  await expectCall(app, 'Ble.startScan')
  await emit(app, 'Ble.device', SCANNER)
  await expectCall(app, 'Ble.startNotification')
  await app.open('eventmenu.scaner')
  await row.filter({ hasText: '已连接' }).click()
  await expect(row).not.toContainText('已连接')
})

test('a classic scanner that fails to connect can be tried again', async ({ app, page }) => {
  const answers = { ...PHONE.answers, 'ClassicBluetooth.connect': { error: 'timeout' } }
  await page.addInitScript(installFakePhone, { ...PHONE, answers })
  await app.signIn()
  await app.open('eventmenu.scaner')
  await app.screen.getByRole('tab', { name: '蓝牙 2.0' }).click()
  await app.screen.getByText('旧扫码枪').click()
  await expect(app.toast).toHaveText('蓝牙扫码枪连接失败')

  // Without its error the connect call succeeds, so tapping the same device again shows that the
  // failure has not blocked it.
  await page.evaluate(() => delete window.fakePhone.answers['ClassicBluetooth.connect'])
  await app.screen.getByText('旧扫码枪').click()
  await expect(app.toast).toHaveText('蓝牙扫码枪连接成功')
  await app.expectState('eventmenu.main')
})

test('a code that is scanned into the keypad does not become the number', async ({ app, page }) => {
  await signInAndOpenSale(app)
  await addByTap(app, GOODS.chips.name)
  const quantity = lineOf(app, GOODS.chips.name).getByRole('button', { name: /数量/ })
  await quantity.click()
  await tap(app.window, '7')
  // The scanner's digits come in like typing while the keypad is open with a 7 in it. They must be
  // turned away, and the 7 must stay.
  await scanWithGun(page, '6901234567892')
  await expect(app.window).toContainText('条码不会填入这里')
  await tap(app.window, '确定')
  await expect(quantity).toHaveText('7')
})

test('a handheld terminal names itself, takes its font and fetches newer code', async ({
  app,
  page,
}) => {
  await page.addInitScript(installFakePhone, {
    services: ['Device', 'HotUpdate'],
    answers: { 'Device.getUuid': { result: 'u-1' }, 'HotUpdate.checkForUpdate': { result: {} } },
  })
  // The wait is set up before signing in, or the request could pass unseen.
  const login = page.waitForRequest(/login\.ac/)
  await app.signIn()
  expect((await login).postDataJSON().deviceInfo).toMatchObject({ device: 'TZ-M9 Android 13' })
  await expect(page.locator('body')).toHaveClass('pdaFontFamily')
  await expectCall(app, 'HotUpdate.sync')
})
