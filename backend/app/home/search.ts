import { endpoint, openEndpoint } from '../../frame/area'
import { dmsDocument } from '../../frame/published'
import { ok, paging, rowsPage } from '../../frame/replies'
import { unitRows } from '../../lines/rows'
import { findGoodsPage } from '../../lines/search'
import { HELP_PAGES } from '../../session/helpPages'

export const scanLink = (origin: string) => `${origin}/site/help/quickStart.html`

export const searchEndpoints = [
  endpoint('/admin/inner/goods/goodsSearchForHome.ac', 'goodsManView', ({ db, input, user }) => {
    const page = paging(input.number('page'))
    const context = { user }
    const { ids, count } = findGoodsPage(db, input, { bySpu: false, context, paging: page })
    const rows = unitRows(db, ids, context).filter((row) => row.main)
    return ok(rowsPage(rows, count, page))
  }),

  openEndpoint('/mms/front/openSearch/searchService.ac', ({ input, origin }) => {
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
    return ok({ result: { items, total: hits.length } })
  }),

  ...dmsDocument('mainScan', (origin: string) => ({
    scanList: [{ keyValue: scanLink(origin), linkType: 'iframe', itemTitle: '快速上手' }],
  })),
]
