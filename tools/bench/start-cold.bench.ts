/*
 * Compares the first start of the app with that of a bare page, each with nothing cached.
 */
import { App } from '../../e2e/support/app'
import { PHONE } from '../browser'
import { medians, report, slowDown, test } from './support'
import { timeToUsable, watchStart, withBarePage } from './support/start'

withBarePage()

test('start-cold', async ({ app, browser }) => {
  /** Each start has a browser of its own, which has never seen the app's files. */
  async function timeOf(address: string) {
    const context = await browser.newContext(PHONE)
    const page = await context.newPage()
    // A new context remembers no sign-in, and script and slowdown hold for one page only, so all
    // three are set up before each visit.
    await new App(page, app.server, app.shops).rememberAccount('owner')
    await page.addInitScript(watchStart)
    await slowDown(page)
    // Closes the browser context even when the start fails.
    return timeToUsable(page, address).finally(() => context.close())
  }
  const { home, bare } = await medians({
    home: () => timeOf(app.address),
    bare: () => timeOf(`${app.address}/bare/`),
  })

  report({
    ratio: home / bare,
    atMost: 3,
    what: `${home.toFixed(0)} ms to a signed-in home, ${bare.toFixed(0)} ms for a bare page, both with an empty cache`,
  })
})
