/*
 * Checks for three kinds of save that a page reloaded in the middle of saving tells the user,
 * after it starts again, whether the save went through. Each entry of SAVES drives its own screens
 * up to the last tap, and names the request to intercept and the table whose rows show what was
 * booked. The generated test runs submit twice: first the request is held back, so nothing is
 * booked; then it is delivered but its answer never reaches the page.
 */
import type { Route } from '@playwright/test'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { CLIENTS } from '../../backend/books/seed/fixed'
import type { App } from '../support/app'
import { choose, tap } from '../support/controls'
import { findInPicker } from '../support/sale'
import { expect, test } from '../support/test'

async function chooseClient(app: App, opener: RegExp) {
  await tap(app.screen, opener)
  await app.window.getByRole('searchbox').fill(CLIENTS.member.clientName)
  // Waits until the search has narrowed the list to one row, so the click cannot land on a list
  // that is still changing.
  await expect(app.window.getByRole('listitem')).toHaveCount(1)
  await app.window.getByRole('checkbox', { name: CLIENTS.member.clientName }).click()
  await tap(app.window, '确定')
}

const PARTS = [
  ['添加组合件', GOODS.unused],
  ['添加子件', GOODS.chips],
] as const

/** Each goes up to the tap after which the request leaves. */
const SAVES = [
  {
    title: '按模板群发',
    path: '/sendSmBatch.ac',
    table: 'smsBatches',
    async submit(app: App) {
      await app.open('eventmenu.smBatchSending')
      await tap(app.screen, /^短信模板/)
      await choose(app, '到货通知')
      await chooseClient(app, /^客户/)
      await tap(app.screen, '发送')
      await app.answer('对已选择的客户发送短信', '确认')
    },
  },
  {
    title: '智能短信',
    path: '/batchSendSms.ac',
    table: 'smsBatches',
    async submit(app: App) {
      await app.open('eventmenu.smsSetting')
      await app.screen.getByRole('tab', { name: '活动营销' }).click()
      await tap(app.screen, '节日活动')
      await chooseClient(app, /^选择客户/)
      await tap(app.screen, '发送')
      await app.answer('将给 1 位客户发送短信', '发送')
    },
  },
  {
    title: '组装拆卸单',
    path: '/confirmAssemblyOrders.ac',
    table: 'documents',
    async submit(app: App) {
      await app.open('eventmenu.assemblyEdit')
      for (const [opener, { name }] of PARTS) {
        await tap(app.screen, opener)
        await tap(await findInPicker(app, name), '增加')
        await tap(app.window, '选好了')
      }
      await tap(app.screen, '组装')
    },
  },
]

for (const { title, path, table, submit } of SAVES) {
  test(`a page that goes while it saves (${title}) tells once what became of it`, async ({
    app,
    page,
  }) => {
    // Counts in the database itself, so the check does not depend on what the page claims.
    const count = () => app.shops.web.value<number>(`SELECT count(*) FROM ${table}`) ?? 0
    const before = count()
    const startAgain = async () => {
      await page.reload()
      await app.expectState('eventmenu.main')
    }
    await app.signIn()

    // The first attempt is still on its way when the page goes.
    const stuck = new Promise<Route>((held) => page.route(`**${path}*`, held, { times: 1 }))
    await submit(app)
    // Waiting for the route proves that the request has left; a reload before that would test a
    // save that never began.
    const late = (await stuck).request()
    await startAgain()
    await app.answer(`「${title}」没有成功，如仍需要请重新操作`)
    // Delivers the held request after the user was told that it failed. It must book nothing now,
    // or doing the work again would book it twice.
    await page.request.fetch(late)
    expect(count()).toBe(before)

    // The second is booked, but its answer finds nobody.
    await page.route(`**${path}*`, (route) => route.fetch(), { times: 1 })
    await submit(app)
    // submit returns at the tap, before the row exists. With 3 rows at the start, this waits for
    // 4, and only then may the page go.
    await expect.poll(count).toBe(before + 1)
    await startAgain()
    await app.answer(`「${title}」已经成功，请不要重复操作`)
    await startAgain()
    // toBeHidden passes at once while no dialog has come up yet, so the app is left to settle
    // first.
    await app.settle()
    await expect(app.dialog).toBeHidden()
  })
}
