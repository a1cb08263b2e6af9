/*
 * Serves the help college from the shared list of help pages: tutorials that fit a screen, a paged
 * list, an HTML index and a group's QR code. `tutorials` turns help pages into links for the first
 * three, so their titles and addresses agree.
 */
import { html } from 'hono/html'
import { renderSVG } from 'uqr'
import type { Tutorial } from '@/foundation/services/help/api'
import { endpoint, openEndpoint } from '../../frame/area'
import { ok } from '../../frame/replies'
import { HELP_PAGES } from '../helpPages'

const HELP = '/mms/m/help/zel'
const GROUP_CODE = '/cdn/adviser/groupCode.svg'
/**
 * Left out of the full list, though a caller that asks for pages by name is not held to this.
 */
const NO_TUTORIALS = ['terms', 'privacy']

/** The pages that concern the screens whose states hold this word. */
const RELEVANT: Record<string, string[]> = {
  main: ['quickStart'],
  sale: ['quickStart', 'sort-in-bill', 'scanToPay'],
  good: ['quickStart', 'goodsAlbum'],
  purchase: ['scan-import', 'cost'],
  print: ['printerPairing', 'receiptCodes'],
  debt: ['write-off'],
}

/**
 * Without names it gives all tutorials, but an empty list of names gives none. The id is the
 * page's position in `HELP_PAGES`, taken before filtering, so a page has the same id in each
 * answer.
 */
function tutorials(origin: string, names?: string[]): Tutorial[] {
  return HELP_PAGES.flatMap(({ name, title }, id) => {
    const isWanted = names ? names.includes(name) : !NO_TUTORIALS.includes(name)
    return isWanted ? [{ id, title, url: `${origin}/site/help/${name}.html` }] : []
  })
}

/** The help server: the college's page, and the tutorials that a shake offers. */
export const collegeEndpoints = [
  openEndpoint(`${HELP}/getHelpByRelevantPages.ac`, ({ input, origin }) => {
    const state = input.text('relevantPages').toLowerCase()
    // A state can hold several words, and their pages add up. Repeated names do no harm, because
    // `tutorials` walks the help pages and checks each once; the result keeps the order of
    // `HELP_PAGES`. A state with no known word yields an empty list.
    const names = Object.entries(RELEVANT).flatMap(([word, pages]) =>
      state.includes(word) ? pages : [],
    )
    return ok(tutorials(origin, names))
  }),

  openEndpoint(`${HELP}/getHelpList.ac`, ({ input, origin }) => {
    const all = tutorials(origin)
    // The start counts items, not pages: start 10 with size 10 gives the items at 10 to 19. Past
    // the end the items are empty, while the total stays the full count.
    const start = input.number('pageStart') ?? 0
    const items = all.slice(start, start + (input.number('pageSize') ?? 10))
    return ok({ result: { items, total: all.length } })
  }),

  openEndpoint(`${HELP}/college.html`, ({ origin }) => {
    const links = tutorials(origin).map(
      ({ title, url }) => html`<p><a href="${url}">${title}</a></p>`,
    )
    const page = html`<!doctype html>
      <html lang="zh-CN">
        <meta name="viewport" content="width=device-width, initial-scale=1" />
        <link rel="icon" href="data:," />
        <title>帮助学院</title>
        <body style="margin: 20px; font: 15px/1.75 sans-serif">
          <h1>帮助学院</h1>
          ${links}
        </body>
      </html>`
    return new Response(String(page), { headers: { 'Content-Type': 'text/html; charset=utf-8' } })
  }),

  endpoint('/crmf/tzGroup/zel/getMyGroupCode.ac', ({ origin }) =>
    ok({ qrCode: origin + GROUP_CODE }),
  ),
  openEndpoint(
    GROUP_CODE,
    () =>
      new Response(renderSVG('Tavrel服务群（试用）'), {
        headers: { 'Content-Type': 'image/svg+xml' },
      }),
  ),
]
