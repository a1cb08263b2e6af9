/*
 * Measures the frame time while a long answer of the assistant is typed out. The chat request gets
 * a prepared event stream holding the whole reply, so no real service takes part. Frames are
 * sampled inside the page while the shown text grows between two marks, and their median is
 * reported.
 */
import { expect, FRAME, report, slowDown, test } from './support'

const PARAGRAPH = `## 怎么做
1. 列出三个月没来的客户，**先写名字**，再写上次买了什么
2. 周三发一条问候，附上到店小礼，不用长，三句话就够

| 时间 | 事情 | 谁来做 |
| --- | --- | --- |
| 周末 | 店内试用，第二件半价 | 全体 |

`
const [FROM, TO] = [3000, 4000]

test('ai-typing', async ({ app, page }) => {
  // At least 8,000 characters, twice the end mark, so that typing still reaches 4,000 shown
  // characters although the markup is not shown.
  const reply = PARAGRAPH.repeat(Math.ceil((2 * TO) / PARAGRAPH.length))
  const event = { statusCode: 1, object: { reply, status: 1, taskId: '1' } }
  await page.route('**/ths/zel/ai/aiChat.ac', (route) =>
    route.fulfill({ contentType: 'text/event-stream', body: `data: ${JSON.stringify(event)}\n\n` }),
  )
  await app.signIn()
  await app.open('eventmenu.aiAssistant', { tabId: 3 })
  await app.window.getByRole('button', { name: '确定' }).click()
  await slowDown(page)
  await app.screen.getByRole('button', { name: '老客回店' }).click()
  await expect(app.screen.locator('.plan')).toBeVisible()

  const frame = await app.screen.locator('.plan').evaluate(
    async (plan, [from, to]) => {
      const nextFrame = () => new Promise<number>(requestAnimationFrame)
      // Marks are typed too, but not shown, so a little more has been typed than this.
      const typed = () => plan.textContent.length
      while (typed() < from) await nextFrame()
      const frames: number[] = []
      for (let last = await nextFrame(); typed() < to;) {
        const now = await nextFrame()
        frames.push(now - last)
        last = now
      }
      // The middle of the sorted frame times, or NaN if the text passed both marks before a frame
      // could be taken.
      return frames.sort((a, b) => a - b)[Math.floor(frames.length / 2)] ?? NaN
    },
    [FROM, TO] as const,
  )
  report({
    ratio: frame / FRAME,
    atMost: 2,
    what: `${frame.toFixed(1)} ms a frame while a plan's characters ${FROM} to ${TO} are typed, in frames`,
  })
})
