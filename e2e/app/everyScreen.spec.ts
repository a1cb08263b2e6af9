import type { ScreenName } from '@/foundation/platform/screens'
import type { App } from '../support/app'
import { addOffer } from '../../backend/session/maker/slots'
import { expectNoBarriers } from '../support/barriers'
import { EMPTY_SHOP, openEmptyShop } from '../support/emptyShop'
import { textsCutThrough, useLargeText } from '../support/largeText'
import { movesWhile } from '../support/moves'
import { expect, test } from '../support/test'
import { sampleVisits } from '../support/visits'
import { SUBJECTS } from './subjects'

/** Each walk takes every so many-th screen, so that the walks run side by side. */
const WALKS = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9]

/** The screens of one walk, each with what a visit needs. */
async function screensOf(app: App, walk: number, { withSamples = true } = {}) {
  const visits = new Map<string, object>(withSamples ? Object.entries(sampleVisits(app)) : [])
  const linkable = await app.page.evaluate(() => window.corvio.linkableScreens())
  for (const name of linkable) visits.set(name, {})
  const names = [...visits.keys()].filter((name) => !isEnteredElsewhere(name))
  return names
    .filter((_name, position) => position % WALKS.length === walk)
    .map((name): [string, object] => [name, visits.get(name) ?? {}])
}

/** These are only entered from another: an order of its kind, and an account that may chat. */
const isEnteredElsewhere = (name: string) => /sub_saleOrder|timMessageList|timChartList/.test(name)

async function visit(app: App, [name, params]: [string, object]) {
  await app.open(name as ScreenName, params as never)
  if (await app.dialog.isVisible()) await app.pressBack()
  await app.settle()
}

/** A record that the shop lacks is a proper answer. A missing right is told before a screen opens. */
const REFUSAL = /不存在|删除/

async function expectSound(app: App, name: string) {
  const failure = app.screen
    .locator('.empty-state', { hasText: '加载失败' })
    .filter({ hasNotText: REFUSAL })
  await expect.soft(failure, name).toHaveCount(0, { timeout: 3000 })
  const beyondEdge = await app.screen.evaluate((screen) => screen.scrollWidth - screen.clientWidth)
  expect.soft(beyondEdge, `${name} is wider than the phone`).toBeLessThanOrEqual(1)
  const cutTexts = await app.screen
    .locator('.page__footer .van-button__content')
    .evaluateAll((buttons) =>
      buttons
        .filter((button) => button.scrollWidth > button.clientWidth + 1)
        .map((button) => button.textContent),
    )
  expect.soft(cutTexts, `${name} has buttons too narrow for their texts`).toEqual([])
  expect.soft(await app.screen.innerText(), name).not.toMatch(/undefined|NaN|\[object|Invalid Date/)
}

/**
 * Answers only what each screen is about, and everything else with `reply`. Gives the screens that
 * asked for more than that.
 */
async function visitWithout(
  app: App,
  screens: [string, object][],
  reply: { status?: number; json?: object },
) {
  const dependent = new Set<[string, object]>()
  for (const screen of screens) {
    const [name] = screen
    let subject = SUBJECTS[name as ScreenName]?.split(' ')
    await app.page.route(/\.ac/, (route) => {
      const [, action = ''] = /(\w+)\.ac/.exec(route.request().url()) ?? []
      subject ??= [action]
      if (subject.includes(action)) return route.fallback()
      dependent.add(screen)
      return route.fulfill(reply)
    })
    await visit(app, screen)
    await expectSound(app, name)
    await app.page.unroute(/\.ac/)
  }
  return [...dependent]
}

/** What the maker may show on any day. */
const BANNERS = [
  'clientManageBanner',
  'myMiniProBanner',
  'payRunningBanner',
  'saleBillBanner',
  'saleReportBanner',
] as const

/**
 * The shop's home has money to be settled and the maker's tips between its cards, and the assistant begins
 * with what suits the shop's trade. The categories of a point rule are known from the list that leads to it.
 * Printers are listed as the phone finds them.
 */
const MAY_MOVE = /brdMain|aiAssistant$|clientPointEdit|bluetoothPrintList/

for (const walk of WALKS) {
  test(`every screen recovers from a lost connection, without barriers (${walk + 1})`, async ({
    app,
  }) => {
    test.setTimeout(300_000)
    await app.signIn()
    for (const [name, params] of await screensOf(app, walk)) {
      await app.page.route(/\.ac/, (route) => route.abort())
      await visit(app, [name, params])
      await app.page.unroute(/\.ac/)
      const retry = app.screen.getByRole('button', { name: '重试', exact: true })
      if (await retry.first().isVisible()) {
        // One retry may serve several places.
        await retry.evaluateAll((buttons: HTMLElement[]) =>
          buttons.forEach((button) => button.click()),
        )
        await app.settle()
      } else await visit(app, [name, params])
      await expectSound(app, name)
      await expectNoBarriers(app, name)
    }
  })

  test(`every screen shows what it is about, whatever becomes of the rest (${walk + 1})`, async ({
    app,
  }) => {
    test.setTimeout(300_000)
    await app.signIn()
    const screens = await screensOf(app, walk)
    const dependent = await visitWithout(app, screens, { status: 500 })
    await visitWithout(app, dependent, { json: {} })
  })

  test(`no screen moves a control away from the finger while it opens (${walk + 1})`, async ({
    app,
  }) => {
    test.setTimeout(300_000)
    for (const slot of BANNERS) addOffer(app.shops.web, slot, { name: '活动', leadsTo: '/site' })
    await app.signIn()
    for (const [name, params] of await screensOf(app, walk)) {
      const moves = await movesWhile(app, () => app.open(name as ScreenName, params as never))
      if (!MAY_MOVE.test(name)) expect.soft(moves, name).toEqual([])
      if (await app.dialog.isVisible()) await app.pressBack()
    }
  })

  // Her phone is set to large text, so that a box which does not grow with its text is found too.
  test(`every screen opens for a salesperson, or is refused (${walk + 1})`, async ({ app }) => {
    test.setTimeout(300_000)
    await useLargeText(app)
    await app.signIn('salesperson')
    for (const screen of await screensOf(app, walk)) {
      await visit(app, screen)
      await expectSound(app, screen[0])
      expect.soft(await textsCutThrough(app.screen), `${screen[0]} cuts through texts`).toEqual([])
    }
  })

  test(`every screen opens in an empty shop, on a narrow phone (${walk + 1})`, async ({ app }) => {
    test.setTimeout(300_000)
    openEmptyShop(app)
    await app.page.setViewportSize({ width: 320, height: 640 })
    await app.signIn(EMPTY_SHOP)
    for (const screen of await screensOf(app, walk, { withSamples: false })) {
      await visit(app, screen)
      await expectSound(app, screen[0])
    }
  })
}
