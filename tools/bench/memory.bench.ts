import { expect, heapSize, report, slowDown, test } from './support'

const megabytes = (bytes: number) => `${(bytes / 2 ** 20).toFixed(1)} MB`

test('memory', async ({ app, page }) => {
  await app.signIn()
  await slowDown(page)

  async function visitAndReturn(times: number) {
    const visited = await page.evaluate(async (times) => {
      const { go, pressBack, currentState } = window.corvio
      let visited = 0
      for (let visit = 0; visit < times; visit++) {
        const wasOpened = await go('gestureLock', { type: 'set' })
        await new Promise(requestAnimationFrame)
        await pressBack()
        await new Promise(requestAnimationFrame)
        if (wasOpened && currentState() === 'eventmenu.main') visited++
      }
      return visited
    }, times)
    expect(visited).toBe(times)
    return heapSize(page)
  }

  const early = await visitAndReturn(20)
  const late = await visitAndReturn(180)

  report({
    ratio: late / early,
    atMost: 1.2,
    what: `heap of ${megabytes(late)} after 200 visits, ${megabytes(early)} after 20`,
  })
})
