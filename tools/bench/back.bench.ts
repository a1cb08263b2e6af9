import { FRAME, medians, report, slowDown, tapToPainted, test } from './support'

test('back', async ({ app, page }) => {
  await app.signIn()
  await slowDown(page)

  const { back } = await medians({
    async back() {
      await app.open('gestureLock', { type: 'set' })
      await app.expectState('gestureLock')
      return tapToPainted(app.screen.getByRole('button', { name: '返回' }), {
        selector: '.screen--shown[data-state="eventmenu.main"]',
      })
    },
  })

  report({
    ratio: back / FRAME,
    atMost: 3,
    what: `${back.toFixed(0)} ms to show the live home screen again, in frames`,
  })
})
