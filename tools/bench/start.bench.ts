import { medians, report, slowDown, test } from './support'
import { timeToUsable, watchStart, withBarePage } from './support/start'

withBarePage()

test('start', async ({ app, page }) => {
  await app.signIn()
  await page.addInitScript(watchStart)
  await slowDown(page)

  const bareAddress = `${app.address}/bare/`
  async function timeOf(address: string) {
    // Both start from the same quiet page, so that neither pays for taking the other down.
    await page.goto(`${bareAddress}index.html`, { waitUntil: 'networkidle' })
    return timeToUsable(page, address)
  }
  const { home, bare } = await medians({
    home: () => timeOf(app.address),
    bare: () => timeOf(bareAddress),
  })

  report({
    ratio: home / bare,
    atMost: 2,
    what: `${home.toFixed(0)} ms from the entry page to a signed-in home, ${bare.toFixed(0)} ms for a bare page`,
  })
})
