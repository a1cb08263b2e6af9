/*
 * Answers the help search from HELP_PAGES and publishes a scan list whose one entry opens the
 * quick start page. A search filters the pages by plain substring, cuts one window out of the hits
 * and links its items under the caller's origin.
 */
import { openEndpoint } from '../../frame/area'
import { dmsDocument } from '../../frame/published'
import { ok } from '../../frame/replies'
import { HELP_PAGES } from '../../session/helpPages'

export const scanLink = (origin: string) => `${origin}/site/help/quickStart.html`

export const searchEndpoints = [
  openEndpoint('/mms/front/openSearch/searchService.ac', ({ input, origin }) => {
    // "start:20,hit:10" gives items 20 to 29; a config of another form falls back to the first
    // ten.
    const [, start = 0, hit = 10] = /^start:(\d+),hit:(\d+)$/.exec(input.text('config')) ?? []
    const words = input.text('queryString')
    const hits = HELP_PAGES.filter(({ title, introduction, sections }) =>
      [title, introduction, ...Object.values(sections).flat()].some((text) => text.includes(words)),
    )
    const items = hits
      .slice(Number(start), Number(start) + Number(hit))
      .map(({ name, title, introduction }) => ({
        title,
        summary: introduction,
        url: `${origin}/site/help/${name}.html`,
      }))
    // total counts the hits before the cut.
    return ok({ result: { items, total: hits.length } })
  }),

  ...dmsDocument('mainScan', (origin: string) => ({
    scanList: [{ keyValue: scanLink(origin), linkType: 'iframe', itemTitle: '快速上手' }],
  })),
]
