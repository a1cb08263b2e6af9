/*
 * Draws on the canvas of the pattern lock with mouse and finger, and checks that it holds through
 * reloads, links, the back key, clock changes and a change of account. setPattern signs in and
 * turns the lock on with PATTERN. After that, reloadIntoLock or a long enough stayAway brings the
 * lock up, and draw or drawWithFinger answers it. The tries left, as read from the status line,
 * show whether earlier failures are still counted or have been cleared.
 */
import type { App } from '../support/app'
import { expect, test } from '../support/test'
import { digestOf } from '@/app/entry/gesture/pattern'
import { ACCOUNTS } from '../../backend/session/accounts'

const PATTERN = [1, 2, 3, 6]
const OTHER = [7, 8, 9, 6]

/**
 * Points are numbered 1 to 9 row by row, in cells of 100 pixels with their centres at 50. Point 6
 * has column (6 - 1) % 3 = 2 and row 1, so it lies at x + 250, y + 150. The locator matches only
 * once the canvas is no longer busy.
 */
async function centresOf(app: App, pattern: number[]) {
  const canvas = app.screen.locator('canvas[aria-busy="false"]')
  const { x, y } = (await canvas.boundingBox())!
  return pattern.map((point) => ({
    x: x + 50 + 100 * ((point - 1) % 3),
    y: y + 50 + 100 * Math.floor((point - 1) / 3),
  }))
}

async function draw(app: App, pattern: number[], answer: string) {
  const { mouse } = app.page
  for (const [place, { x, y }] of (await centresOf(app, pattern)).entries()) {
    await mouse.move(x, y)
    if (place === 0) await mouse.down()
  }
  // Released outside the canvas, as a hasty hand does.
  await mouse.move(5, 60)
  await mouse.up()
  await expect(app.screen.getByRole('status')).toHaveText(answer)
}

/**
 * Unlike draw, this reads no status line, so it suits patterns after which the lock leaves the
 * screen. Its callers check the next state or the toast instead. It needs a Chromium browser, as
 * it sends touches through a DevTools session.
 */
async function drawWithFinger(app: App, pattern: number[]) {
  const devTools = await app.page.context().newCDPSession(app.page)
  for (const [place, point] of (await centresOf(app, pattern)).entries()) {
    const type = place === 0 ? 'touchStart' : 'touchMove'
    await devTools.send('Input.dispatchTouchEvent', { type, touchPoints: [point] })
    // requestAnimationFrame is the executor here and takes the promise's resolve as its callback,
    // so a frame passes between one touch and the next.
    await app.page.evaluate(() => new Promise(requestAnimationFrame))
  }
  await devTools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
}

const lockSwitch = (app: App) => app.window.getByRole('switch', { name: '手势密码' })

async function setPattern(app: App) {
  await app.signIn()
  await app.screen.getByRole('button', { name: '菜单' }).click()
  await lockSwitch(app).click()
  await draw(app, PATTERN, '请再次绘制解锁图案')
  await draw(app, PATTERN, '已保存手势密码')
  await expect(lockSwitch(app)).toHaveAttribute('aria-checked', 'true')
}

async function reloadIntoLock(app: App) {
  await app.page.reload()
  await app.expectState('gestureUnLock')
}

async function expectLockGoneAfterSignIn(app: App) {
  await app.expectState('signin')
  await app.signIn()
  await app.screen.getByRole('button', { name: '菜单' }).click()
  await expect(lockSwitch(app)).toHaveAttribute('aria-checked', 'false')
}

test('a pattern is asked for after a reload, and nothing gets past it', async ({ app, page }) => {
  await setPattern(app)
  expect(await page.evaluate(() => Object.keys(localStorage))).not.toContain('GestureLockPassword')

  await reloadIntoLock(app)
  await app.open('eventmenu.main')
  await app.pressBack()
  await app.answer('您确定要退出', '取消')
  await draw(app, OTHER, '手势密码错误，还能输入4次')
  await reloadIntoLock(app)
  // Three and not four, because the failure from before the reload still counts. The right pattern
  // then clears the count, and the last wrong one leaves 4 again.
  await draw(app, OTHER, '手势密码错误，还能输入3次')
  await drawWithFinger(app, PATTERN)
  await app.expectState('eventmenu.main')
  await expect(app.screen).toContainText(ACCOUNTS.owner.name)
  await reloadIntoLock(app)
  await draw(app, OTHER, '手势密码错误，还能输入4次')
})

test('the pattern is changed and turned off only by who knows it', async ({ app }) => {
  await setPattern(app)
  await app.window.getByText('修改手势密码').click()
  await draw(app, OTHER, '手势密码错误，还能输入4次')
  await draw(app, PATTERN, '绘制新的解锁图案')
  await draw(app, OTHER, '请再次绘制新解锁图案')
  await draw(app, OTHER, '修改手势密码成功')

  await lockSwitch(app).click()
  await draw(app, PATTERN, '手势密码错误，还能输入4次')
  await draw(app, OTHER, '关闭手势密码成功')
  await expect(lockSwitch(app)).toHaveAttribute('aria-checked', 'false')
  await expect(app.window.getByText('修改手势密码')).toBeHidden()
})

test('five wrong patterns sign the user out and turn the lock off', async ({ app }) => {
  await setPattern(app)
  await reloadIntoLock(app)
  for (const left of [4, 3, 2, 1]) await draw(app, OTHER, `手势密码错误，还能输入${left}次`)
  await drawWithFinger(app, OTHER)
  await expect(app.toast).toHaveText('密码错误次数过多，请重新登录')
  await expectLockGoneAfterSignIn(app)
})

test('a colleague who signs in after a forgotten pattern has all her tries', async ({
  app,
  page,
}) => {
  // The salesperson gets a lock of her own before anyone signs in. The owner's failed try must not
  // be charged to her, which would leave her 3 tries instead of 4.
  const lock = { GestureLockPassword: digestOf(PATTERN), isEnableGesturePwd: true }
  const sql = `REPLACE INTO userConfig VALUES (?, 'gestureLockObj', ?)`
  app.shops.web.run(sql, ACCOUNTS.salesperson.id, JSON.stringify(lock))
  await setPattern(app)
  await reloadIntoLock(app)
  await draw(app, OTHER, '手势密码错误，还能输入4次')
  await app.screen.getByRole('button', { name: '忘记手势密码' }).click()
  await app.answer('忘记手势密码，需要重新登录', '确认')

  await app.expectState('signin')
  await app.startAsKnown('salesperson')
  // Her setting has to reach localStorage before the reload, or the page could come up without a
  // lock.
  await page.waitForFunction(() => localStorage.getItem('isEnableGesturePwd') === 'true')
  await reloadIntoLock(app)
  await draw(app, OTHER, '手势密码错误，还能输入4次')
})

test('a forgotten pattern does not come back with the next sign-in', async ({ app }) => {
  await setPattern(app)
  await reloadIntoLock(app)
  await app.screen.getByRole('button', { name: '忘记手势密码' }).click()
  await app.answer('忘记手势密码，需要重新登录', '确认')
  await expectLockGoneAfterSignIn(app)
})

async function stayAway({ page }: App, seconds: number, link?: string) {
  const setHidden = (hidden: boolean) =>
    page.evaluate((value) => {
      // A property on the document itself hides the browser's own getter, and `configurable` lets
      // the second call define it again.
      Object.defineProperty(document, 'hidden', { value, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }, hidden)
  const leftAt = new Date('2026-01-05T10:00:00').getTime()

  // The clock stands still at both moments, so the time away is exactly `seconds`, and a negative
  // number sets it back. The link is handed over in between, while the page counts as hidden.
  await page.clock.setFixedTime(leftAt)
  await setHidden(true)
  if (link) await page.evaluate((url) => window.handleOpenURL(url), link)
  await page.clock.setFixedTime(leftAt + seconds * 1000)
  await setHidden(false)
}

test('a minute away puts the lock up, and a link waits behind it', async ({ app }) => {
  const link = `corvio://iniframe/${app.address}/site/help/terms.html`
  await setPattern(app)
  await stayAway(app, 59, link)
  await app.expectState('eventmenu.commonIFrame')
  await app.pressBack()

  await stayAway(app, 60, link)
  await app.expectState('gestureUnLock')
  await drawWithFinger(app, PATTERN)
  await app.expectState('eventmenu.commonIFrame')
  await app.pressBack()
  await app.expectState('eventmenu.main')
})

test('a clock that was set back does not skip the lock', async ({ app }) => {
  await setPattern(app)
  // The time away comes out as -3600 seconds, which a plain comparison with 60 would take for a
  // short absence.
  await stayAway(app, -3600)
  await app.expectState('gestureUnLock')
})

test('the demonstration has no lock, and is no way around that of the next account', async ({
  app,
  page,
}) => {
  const visitors = { GestureLockPassword: digestOf(OTHER), isEnableGesturePwd: true }
  const sql = `INSERT INTO userConfig SELECT id, 'gestureLockObj', ? FROM staff`
  // Every account of the demonstration gets a lock with OTHER. If that lock took the place of the
  // owner's, PATTERN would not open it at the end of the test.
  app.shops.experience.run(sql, JSON.stringify(visitors))
  await setPattern(app)
  await app.loseNextRequest('/login.ac')
  await page.reload()
  await app.screen.getByRole('button', { name: '体验' }).click()
  await app.expectState('eventmenu.main')
  await page.evaluate(() => window.corvio.configurationLoaded())
  await app.window.getByRole('button', { name: '我知道了' }).click()
  await app.screen.getByRole('button', { name: '菜单' }).click()
  // Finding 蓝牙扫码枪 first shows that the menu is filled. Without it, the absence of 手势密码 would prove
  // nothing.
  await expect(app.window).toContainText('蓝牙扫码枪')
  await expect(app.window).not.toContainText('手势密码')
  await stayAway(app, 60)
  await app.expectState('eventmenu.main')

  await reloadIntoLock(app)
  await draw(app, PATTERN, '解锁成功')
})
