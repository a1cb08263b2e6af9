/*
 * Works on clients through the pages in a browser, then reads the shop's database to see what was
 * really stored. Most changes start from editClient and are made in pickers, which hand their
 * choice back to the form. routesOf and positionOf read the tables directly, so a test first waits
 * for the page or toast that follows a save.
 */
import { CLIENTS } from '../../backend/books/seed/fixed'
import { ROUTES } from '../../backend/clients/routes'
import type { App } from '../support/app'
import { button, field, flip, tap } from '../support/controls'
import { expect, test } from '../support/test'

/**
 * The query names no order, so comparing with more than one expected route would depend on how the
 * database happens to return the rows.
 */
const routesOf = (app: App, clientId: number) =>
  app.shops.web
    .all<{ name: string }>(
      'SELECT name FROM clientRoutes JOIN logisticsRoutes ON id = routeId WHERE clientId = ?',
      clientId,
    )
    .map(({ name }) => name)
const positionOf = (app: App, clientId: number) =>
  app.shops.web.get('SELECT longitude, latitude FROM clientPositions WHERE clientId = ?', clientId)

/**
 * The detail page is opened first so that it lies beneath the form: a save then leads back to it,
 * and its state tells a test that saving is over.
 */
async function editClient(app: App, id: number) {
  await app.signIn()
  await app.open('eventmenu.clientDetail', { id })
  await app.open('eventmenu.clientEdit', { id })
}

test('a client is pinned, put on a new route and navigated to', async ({ app, page }) => {
  const { id } = CLIENTS.plain
  const mapRequests: Record<string, string>[] = []
  page.on('request', (sent) => sent.url().includes('/map/') && mapRequests.push(sent.headers()))
  await editClient(app, id)

  const typed = await field(app.screen, '详细地址').inputValue()
  await tap(app.screen, /^地图位置/)
  await expect(app.window.getByRole('radio').first()).toContainText('当前位置')
  await expect(field(app.window, '详细地址')).toHaveValue(typed)
  await app.window.getByRole('searchbox').fill('运河')
  await app.window.getByRole('radio', { name: /运河食品市场/ }).click()
  await expect(field(app.window, '详细地址')).toHaveValue('拱宸桥街道运河食品市场')
  await page.mouse.move(80, 280)
  await page.mouse.down()
  await page.mouse.move(40, 240, { steps: 4 })
  await page.mouse.up()
  await expect(app.window.getByRole('group', { name: '地图' })).toContainText(/约\d+米/)
  await tap(app.window, '确定')
  await expect(field(app.screen, '详细地址')).toHaveValue('拱宸桥街道运河食品市场')
  // Playwright gives header names in lower case, hence the spelling of the key. Map requests must
  // not carry the session.
  expect(mapRequests.filter((headers) => 'zelsessionsid' in headers)).toEqual([])

  await tap(app.screen, /^线路/)
  await tap(app.window, '新增')
  // The spaces show that the name is trimmed before it is compared with the existing routes.
  await field(app.window, '线路名称').fill(` ${ROUTES.west.name} `)
  await tap(app.window, '保存')
  await expect(app.toast).toHaveText('线路已存在')
  await field(app.window, '线路名称').fill('运河线')
  // The route is stored but the page never hears of it. The picker must still offer it, and just
  // once, since a click on two matching boxes fails.
  await app.loseNextAnswer('/saveLogisticsRoute.ac')
  await tap(app.window, '保存')
  await app.window.getByRole('checkbox', { name: '运河线' }).click()
  await tap(app.window, /^确定/)
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.clientDetail')
  expect(routesOf(app, id)).toEqual(['运河线'])
  expect(positionOf(app, id)).toMatchObject({ longitude: 120.1472, latitude: 30.3201 })

  await expect(button(app.screen, /^地址/)).toContainText('浙江省杭州市拱墅区拱宸桥街道')
  await app.settle()
  await tap(app.screen, /^地址/)
  await tap(app.window, '高德地图')
  // The stored pair 120.1472, 30.3201 becomes about 120.151, 30.317 in the link, so the position
  // is converted for the navigation app and not handed on as stored.
  await expect(app.window).toContainText(/androidamap:\/\/navi.*lat=30\.317\d+&lon=120\.151\d+/)
})

test('a route deleted in the picker leaves the client, also without confirming', async ({
  app,
}) => {
  await editClient(app, CLIENTS.member.id)
  await tap(app.screen, /^线路/)
  await tap(app.window, `编辑${ROUTES.west.name}`)
  await app.window.getByText('删除').click()
  await app.answer('线路删除后')
  await expect(app.toast).toHaveText('删除成功')
  // The picker is closed without confirming, so the form has to drop the deleted route by itself
  // before it is saved.
  await tap(app.window, '关闭')
  await tap(app.screen, '保存')
  await expect(app.toast).toHaveText('保存成功')
  expect(routesOf(app, CLIENTS.member.id)).toEqual([ROUTES.north.name])
})

test('what failed to load is not wiped, and an address is typed without a map', async ({
  app,
  page,
}) => {
  const { id } = CLIENTS.debtor
  // Must be in place before the form opens, as that is when these loads start. Saving may then not
  // write the form's empty values over the stored route and position.
  await page.route(/\/map\/|getClientExtraByClientId|getClientLogisticsRouteList/, (route) =>
    route.abort(),
  )
  await editClient(app, id)
  await tap(app.screen, /^地图位置/)
  await field(app.window, '详细地址').fill('文一路9号')
  await tap(app.window, '确定')
  await expect(field(app.screen, '详细地址')).toHaveValue('文一路9号')
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.clientDetail')
  expect(routesOf(app, id)).toEqual([ROUTES.west.name])
  expect(positionOf(app, id)).toBeDefined()

  const json = { statusCode: 0, content: '失败' }
  await page.route('**/bindClientLogisticsRoute.ac', (route) => route.fulfill({ json }))
  await app.open('eventmenu.clientEdit', { id })
  await tap(app.screen, /^线路/)
  await tap(app.window, /^确定/)
  await tap(app.screen, '保存')
  await expect(app.toast).toHaveText('绑定线路异常')
})

test('a visit records the position only once it is known', async ({ app, page, context }) => {
  await app.signIn()
  await app.open('eventmenu.clientDetail', { id: CLIENTS.plain.id })
  async function addVisit(text: string, prepare: () => Promise<unknown>) {
    await tap(app.screen, '添加回访')
    await field(app.window, '回访内容').fill(text)
    await prepare()
    await tap(app.window, '保存')
    await expect(app.screen).toContainText(text)
  }

  await page.route('**/map/localCity*', (route) => route.abort())
  await addVisit('还没定位', () => flip(app.window, '记录当前位置'))
  await context.grantPermissions(['geolocation'])
  await context.setGeolocation({ longitude: 120.1238, latitude: 30.2786 })
  // Waiting for the building's name before saving matters: a visit saved earlier stores null, as
  // the first one does.
  await addVisit('到店了', () => expect(app.window.getByRole('status')).toContainText('文华大厦'))

  await expect(button(app.screen, /文三路478号/)).toBeVisible()
  const sql = 'SELECT longitude FROM clientVisits WHERE clientId = ? ORDER BY id'
  expect(app.shops.web.all(sql, CLIENTS.plain.id)).toEqual([
    { longitude: null },
    { longitude: 120.1238 },
  ])
})
