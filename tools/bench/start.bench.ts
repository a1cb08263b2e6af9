import { medians, report, slowDown, test } from './support'
import { timeToUsable, watchStart, withBarePage } from './support/start'

withBarePage()

// What home needs beyond a bare page is replies and drawing, not code. Of 245 ms, 140 pass until the
// sign-in is sent, 43 until its reply and then the rights are there, and 62 until home is painted.
// At full speed, evaluating all modules takes 4 ms of the processor, and 3 ms on the bare page.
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
    atMost: 2.5,
    what: `${home.toFixed(0)} ms from the entry page to a signed-in home, ${bare.toFixed(0)} ms for a bare page`,
  })
})
