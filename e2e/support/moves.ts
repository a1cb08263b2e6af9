import type { Route } from '@playwright/test'
import type { App } from './app'

declare global {
  interface Window {
    /** Where each control stood when it could last be tapped. */
    places?: Map<Element, { left: number; top: number }>
  }
}

/**
 * Notes where the controls stand that can be tapped now. Gives those that stood elsewhere before, or whose
 * place another has taken.
 */
const noteMoves = ({ page }: App): Promise<string[]> =>
  page.locator('.screen--shown').evaluate((screen) => {
    const TOLERANCE_PX = 20
    const CONTROLS = 'button, a, input, textarea, [tabindex="0"]'

    /** Scrolling moves nothing away. */
    function placeOf(control: Element) {
      let { left, top } = control.getBoundingClientRect()
      for (let box = control.parentElement; box; box = box.parentElement) {
        left += box.scrollLeft
        top += box.scrollTop
      }
      return { left, top }
    }
    function hitAt(control: Element) {
      const { left, top, width, height } = control.getBoundingClientRect()
      return document.elementFromPoint(left + width / 2, top + height / 2)
    }
    const canBeTapped = (control: Element) => control.contains(hitAt(control))
    /** A window may lie over its screen, but nothing of the same page. */
    function isCovered(control: Element) {
      const taker = hitAt(control)?.closest(CONTROLS)
      const isRelated = !taker || taker.contains(control) || control.contains(taker)
      return !isRelated && taker.closest('.page') === control.closest('.page')
    }

    const moves: string[] = []
    for (const [control, before] of window.places ?? []) {
      if (!screen.contains(control) || control.getClientRects().length === 0) continue
      const name = control.ariaLabel ?? control.textContent?.trim()
      const now = placeOf(control)
      const distance = Math.hypot(now.left - before.left, now.top - before.top)
      if (distance >= TOLERANCE_PX) moves.push(`${name}: ${Math.round(distance)} px`)
      else if (isCovered(control)) moves.push(`${name}: covered`)
    }
    const controls = screen.querySelectorAll(CONTROLS)
    const tappable = [...controls].filter(canBeTapped)
    window.places = new Map(tappable.map((control) => [control, placeOf(control)]))
    return moves
  })

/**
 * The controls that move away from the finger while something opens on a phone's line, where an answer
 * takes so long that she may tap before it. No clock decides that, as it would on a busy machine: what
 * the page asks for is held until it asks for no more, and then answered all at once.
 */
export async function movesWhile(app: App, open: () => Promise<void>): Promise<string[]> {
  const { page, server } = app
  const held: Route[] = []
  // A stream has no end to wait for.
  const isData = ({ pathname }: URL) => !/\.(js|css|html|woff2)$|\/stream$/.test(pathname)
  await page.route(isData, (route) => void held.push(route))

  async function answerAll() {
    const answers = held.splice(0).map(async (route) => {
      await route.continue()
      await (await route.request().response())?.finished()
    })
    await Promise.all(answers)
  }

  let isOpen = false
  const opening = open().then(() => (isOpen = true))

  /** The page has drawn what it has, and waits for answers or for nothing. */
  async function rest() {
    let asked: number
    do {
      asked = held.length
      await page.evaluate(async () => {
        const frame = () => new Promise((goOn) => requestAnimationFrame(() => setTimeout(goOn)))
        await frame()
        await frame()
      })
    } while (held.length > asked || !server.isQuietFor(50) || !(isOpen || held.length > 0))
  }

  await rest()
  await page.evaluate(() => delete window.places)
  const moves = await noteMoves(app)
  while (held.length > 0) {
    await answerAll()
    await rest()
    moves.push(...(await noteMoves(app)))
  }
  await opening
  await page.unroute(isData)
  // What was asked for since then.
  await answerAll()
  return moves
}
