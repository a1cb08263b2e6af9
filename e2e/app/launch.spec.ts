/*
 * Checks what may come between starting the app and using it: new packages, downloaded code, the
 * company's picture and advertisements. A fake phone, installed before the page's own code runs,
 * answers the native calls and records them, so tests can count calls and send events. What the
 * app remembers between starts is read from local storage, and a reload stands for the next start.
 */
import { type FakePhoneOptions, installFakePhone } from '@/foundation/plugins/phone/fakePhone'
import { addPicture } from '../../backend/files/pictures'
import { writeSetting } from '../../backend/frame/settings'
import type { App } from '../support/app'
import { field, tap } from '../support/controls'
import { PICTURE_FILE } from '../support/devices'
import { expect, test } from '../support/test'

const callsOf = ({ page }: App, action: string) =>
  page.evaluate((name) => window.fakePhone.callsOf(name).length, action)

/**
 * A key that was never written or has been removed gives undefined, which differs from one emptied
 * to ''.
 */
const stored = ({ page }: App, key: string) => page.evaluate((name) => localStorage[name], key)

/**
 * The phone must be in place before signing in loads the app. Init scripts run again on every
 * reload, so it is there at later starts too.
 */
async function signInOn(app: App, phone: FakePhoneOptions) {
  await app.page.addInitScript(installFakePhone, phone)
  await app.signIn()
}

async function checkByHand(app: App) {
  await app.open('eventmenu.accountMain')
  await tap(app.screen, /^检查更新/)
}

test('a newer package is offered at the start, and again when asked for', async ({ app }) => {
  const versions = [{ verName: '5.31.1', updateContent: [{ string: '开单更快了', mark: true }] }]
  await signInOn(app, {
    services: ['AppUpdate'],
    answers: {
      'AppUpdate.getAppVersion': { result: '5.31' },
      'AppUpdate.getServerVerInfo': { result: versions },
      'AppUpdate.startUpdate': { error: 'open failed: Permission denied' },
    },
  })
  await app.answer('开单更快了', '稍后更新')
  expect(await stored(app, 'UpdatedPrompt')).toBeDefined()
  expect(await callsOf(app, 'AppUpdate.startUpdate')).toBe(0)

  await checkByHand(app)
  await app.answer('开单更快了', '立即更新')
  await app.answer('可能是没有手机存储权限')
})

test('code that was downloaded at the start takes effect after a restart', async ({
  app,
  page,
}) => {
  // The update prompt is marked as shown just now. The download still has to begin by itself,
  // without anyone agreeing to it.
  await page.addInitScript(() => localStorage.setItem('UpdatedPrompt', String(Date.now())))
  await signInOn(app, {
    platform: 'ios',
    services: ['HotUpdate'],
    answers: {
      'HotUpdate.checkForUpdate': { result: { description: '修复了打印问题' } },
      'HotUpdate.sync': 'never',
    },
  })
  await expect.poll(() => callsOf(app, 'HotUpdate.sync')).toBe(1)
  await checkByHand(app)
  await app.answer('修复了打印问题', '立即更新')
  await tap(page.getByRole('status'), '关闭')
  await tap(app.screen, /^检查更新/)
  await expect(app.toast).toContainText('正在下载安装包！')

  await app.open('eventmenu.clientEdit')
  await field(app.screen, '名称').fill('王阿姨')
  await page.evaluate(() => window.fakePhone.emit('HotUpdate.status', 'UPDATE_INSTALLED'))
  await app.settle()
  // The installation is finished, but a restart would lose the name just typed. The message waits
  // until the form has been left, and only then does the app restart.
  await expect(app.dialog).toBeHidden()
  await app.pressBack()
  await app.answer('还未保存', '放弃修改')
  await app.answer('增量更新安装完成')
  await expect.poll(() => callsOf(app, 'HotUpdate.restartApplication')).toBe(1)
})

test('the company’s picture covers the start until the company removes it', async ({
  app,
  page,
}) => {
  const picture = {
    name: 'start',
    module: 'startPage',
    type: 'image/png',
    bytes: PICTURE_FILE.buffer,
  }
  writeSetting(app.shops.web, 'startPageImg', addPicture(app.shops.web, picture).url)
  const startPage = page.getByRole('dialog', { name: '启动页' })
  await app.signIn()
  await tap(startPage, /^跳过/)

  writeSetting(app.shops.web, 'startPageImg', '')
  await page.reload()
  // The picture kept on the device covers one more start, even though the company has removed it.
  // During that start the copy is emptied, so later ones go without.
  await tap(startPage, /^跳过/)
  await expect.poll(() => stored(app, 'startPageImgBase64')).toBe('')
})

test('an advertisement is shown at the next starts, until it is tapped', async ({ app, page }) => {
  const exposures = () => stored(app, 'advertisementHaveShowTimes_1001')
  const advertisement = page.getByRole('dialog', { name: '广告' })
  await page.request.post(`${app.address}/outside/campaigns/publish`, {
    form: { place: 'advertisement', name: '年终盘点季' },
    headers: { Origin: app.address },
  })
  await page.clock.install()
  await app.signIn()
  // The first start only fetches the advertisement and notes three showings; it appears from the
  // next start on.
  await expect.poll(exposures).toBe('3')

  // It keeps off what she has opened by the time its picture arrives.
  let arrive = () => {}
  const isAsked = new Promise<void>((asked) => {
    void page.route(
      /shape=page/,
      (route) => {
        // asked() comes before arrive is set, but both happen in one uninterrupted run, so whoever
        // waits for isAsked finds arrive ready.
        asked()
        return new Promise<void>((resolve) => (arrive = resolve)).then(() => route.continue())
      },
      { times: 1 },
    )
  })
  await page.reload()
  await isAsked
  await tap(app.screen, /^搜索商品/)
  await expect(app.window.getByRole('searchbox')).toBeVisible()
  const isThere = page.waitForResponse(/shape=page/)
  arrive()
  await isThere
  await app.settle()
  await expect(advertisement).toBeHidden()

  await page.reload()
  await expect(advertisement).toBeVisible()
  await page.clock.runFor(5000)
  // Three became two: the start at which the picture came too late did not use up a showing.
  await expect.poll(exposures).toBe('2')

  await page.reload()
  await tap(advertisement, '查看详情')
  await app.expectState('eventmenu.commonIFrame')
  await expect.poll(() => app.shops.web.value('SELECT count(*) FROM slotReads')).toBe(1)
  // A tap ends the advertisement: the read is recorded once in the shop, and the remaining
  // showings are forgotten.
  expect(await exposures()).toBeUndefined()
})
