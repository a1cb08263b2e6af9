/*
 * Checks the frame around the screens: which files a phone is given, what happens when they do not
 * arrive, and how links, telephone numbers and stored values from outside are handled. Most tests
 * watch or block requests with page.route and then look at what the user gets to see. The order
 * matters in them: listeners and blocks are set before the step they concern, and lifted before
 * the app is asked to try again.
 */
import { expect, test } from '../support/test'

test('a current phone gets the shell, and loads nothing that it does not need', async ({
  app,
  page,
}) => {
  const requested: string[] = []
  // Listens from before the first page load, so the two filters below see each request of the
  // start.
  page.on('request', (request) => requested.push(request.url()))
  await app.signIn()

  await expect(page).toHaveURL(/main\.html#\/event\/main$/)
  await expect(page.locator('micro-app-host .screen--shown')).toBeVisible()
  // Comparing the filtered list with an empty one makes a failure print the addresses that should
  // not be there.
  expect(requested.filter((url) => /missingFunctions/.test(url))).toEqual([])
  expect(requested.filter((url) => !url.startsWith(app.address))).toEqual([])

  // Home waits for no file but the app's own, and so for no code of a feature.
  const others = /\/assets\/(?!mainApp-|page-|shellPage-|rolldown-runtime-)[^/]*\.js$/
  // The pattern spares four kinds of script by the start of their names: /assets/page-x.js gets
  // through, /assets/other-x.js is aborted. The user is signed in already, so the reload goes
  // straight to home.
  await page.route(others, (route) => route.abort())
  await page.reload()
  await expect(app.screen.getByRole('button', { name: '销售开单' })).toBeVisible()
})

test.describe('an old phone', () => {
  test.use({ userAgent: 'Mozilla/5.0 (Linux; Android 7.1.2) Chrome/66.0 Mobile Safari/537.36' })

  test('gets the main app alone, with the functions that it lacks', async ({ app, page }) => {
    // The user agent only claims to be old, while the browser running the test has these
    // functions. They are removed before the app's scripts run, on each page load.
    await page.addInitScript(() => {
      Reflect.deleteProperty(Array.prototype, 'toSorted')
      Reflect.deleteProperty(Object, 'fromEntries')
      Reflect.deleteProperty(window, 'ResizeObserver')
    })
    await app.signIn()
    await expect(page).toHaveURL(/app_polyfill_index\.html/)
    // ResizeObserver was deleted above, so finding a function here proves that the app brought its
    // own.
    expect(await page.evaluate(() => typeof ResizeObserver)).toBe('function')
  })
})

test('an app that could not be loaded offers to try again', async ({ app, page }) => {
  await page.route(/assets\/mainApp-.*\.js$/, (route) => route.abort())
  await page.goto(app.address)
  const again = page.getByRole('button', { name: '页面加载失败' })
  await expect(again).toBeVisible()
  // The block has to be lifted before the click, or the second attempt would fail like the first.
  await page.unrouteAll()
  await again.click()
  await expect(app.screen).toBeVisible()
})

test('a telephone number dials without opening the row around it', async ({ app, page }) => {
  await app.start()
  const heard = await page.evaluate(() => {
    const heard: unknown[] = []
    // Records the arguments instead of opening anything. The comma expression returns null, as
    // window.open does when no window was opened.
    window.open = (...target) => (heard.push(target), null)
    const row = document.body.appendChild(document.createElement('p'))
    row.innerHTML = '<span class="tellPhoneSpan"><b>13800000009</b></span>'
    row.onclick = () => heard.push('the row')
    // Clicks the inner element, so the number has to be found from a child of the marked span.
    row.querySelector('b')!.click()
    return heard
  })
  // One entry means that the click dialled and went no further; had it reached the paragraph, 'the
  // row' would be in the list too.
  expect(heard).toEqual([['tel:13800000009', '_system']])
})

test('a screen that could not be loaded opens once the network is back', async ({ app, page }) => {
  await app.signIn()
  const goods = app.screen.getByRole('button', { name: '商品', exact: true })
  await page.context().setOffline(true)
  await goods.click()
  await expect(app.toast).toHaveText('页面加载失败，请检查网络后重试')

  await page.context().setOffline(false)
  // The same button is used without a reload in between, so the failed attempt must not be
  // remembered as final.
  await goods.click()
  await expect(app.screen.getByRole('listitem').first()).toHaveCSS('position', 'absolute')
})

test('damaged values on the device do not keep the user out', async ({ app, page }) => {
  await app.signIn()
  await page.evaluate(() => {
    // These keys are named by hand so that they are damaged even if nothing has stored them yet.
    // The value is JSON cut off in the middle, on which JSON.parse throws.
    const unwritten = ['areaCode', 'defultMenus1', 'timeStampToLock', 'key_board_status_key_1']
    for (const key of [...Object.keys(localStorage), ...unwritten]) localStorage[key] = '{"a":['
    sessionStorage.password = sessionStorage.OPENINAPPURL = '{"a":['
  })
  await page.reload()
  // Consent and sign-in were kept in the damaged values, so the app greets her like a new user
  // instead of failing to start.
  await app.answer('欢迎使用TavrelCorvio', '同意')
  await app.screen.getByRole('button', { name: '跳过' }).click()
  await app.screen.getByRole('button', { name: '体验' }).click()
  await app.expectState('eventmenu.main')
})

test('a framed foreign page shows its host and cannot replace the app', async ({ app, page }) => {
  // The _top target asks the browser to put the link in place of the whole app, not just of the
  // frame.
  const body = '<a href="https://foreign.example/gone" target="_top">领奖</a>'
  await page.route('https://foreign.example/**', (route) =>
    route.fulfill({ body, contentType: 'text/html; charset=utf-8' }),
  )
  await app.signIn()
  await page.evaluate(() => window.handleOpenURL('corvio://iniframe/https://foreign.example/prize'))
  await expect(app.screen.getByRole('heading', { name: 'foreign.example' })).toBeVisible()

  // The browser reports the refusal on the console, which would fail the journey.
  page.removeAllListeners('console')
  // The wait begins before the click, as the browser may report the refusal immediately.
  const refused = page.waitForEvent('console', (message) => message.text().includes('sandboxed'))
  await app.screen.frameLocator('iframe').getByText('领奖').click()
  await refused
  await app.expectState('eventmenu.commonIFrame')
})

test('screens open although the user configuration is refused', async ({ app, page }) => {
  // A refusal with HTTP status 200: only statusCode 0 in the body tells it from a success.
  await page.route('**/getUserConfigs.ac', (route) => route.fulfill({ json: { statusCode: 0 } }))
  await app.signIn()
  await app.open('eventmenu.clientList')
  await app.expectState('eventmenu.clientList')
  await expect(app.toast).toBeHidden()
})

test('the sale editor opens with few files', async ({ app, page }) => {
  await app.signIn()
  // Files that home still fetches on its own must not be counted against the editor. The set
  // counts an address once, however often it is asked for.
  await app.settle()
  const files = new Set<string>()
  page.on('request', (request) => request.url().includes('/assets/') && files.add(request.url()))
  await app.open('eventmenu.saleEdit')
  // A ceiling, not an exact number: 35 files pass and 36 fail.
  expect(files.size).toBeLessThanOrEqual(35)
})
