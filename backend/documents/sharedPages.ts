/*
 * Stores a finished page under a random token and shows it as plain HTML to whoever opens the
 * link. `sharePage` saves the texts as JSON, so later changes to the order do not reach a page
 * already shared. The route reads the JSON back and renders it on each visit.
 */
import { randomUUID } from 'node:crypto'
import { html, raw } from 'hono/html'
import type { ShareLinkReply } from '@/foundation/services/sharing/shareLinks'
import type { Area, Call } from '../frame/area'
import { ok } from '../frame/replies'
import { companyOf } from '../session/company'
import type { Database } from '../frame/database'
import { readSetting } from '../frame/settings'

export interface SharedPage {
  title: string
  description: string
  columns: string[]
  /**
   * Each row holds its cells in the order of `columns`. A line break in the first cell is shown,
   * as the style sets `pre-line` there.
   */
  rows: string[][]
  /** Label and figure, below the table. */
  sums: Record<string, string>
}

const PATH = '/share/page'

const STYLE = `
  body { max-width: 640px; margin: 0 auto; padding: 20px; color: #1b1f23; font: 14px/1.6 sans-serif }
  h1 { margin: 0; font-size: 19px }
  small { color: #687078 }
  table { width: 100%; margin: 16px 0; border-collapse: collapse }
  th, td { padding: 8px 0 8px 8px; border-bottom: 1px solid #ebedf0; text-align: right }
  tr > :first-child { padding-left: 0; text-align: left; white-space: pre-line }
  p { display: flex; justify-content: space-between; margin: 4px 0 }`

/**
 * The `html` template escapes the texts put into it, so names and remarks cannot become markup.
 * Only the constant style goes in through `raw`.
 */
function render({ title, description, columns, rows, sums }: SharedPage) {
  return html`<!doctype html>
    <html lang="zh-CN">
      <meta name="viewport" content="width=device-width, initial-scale=1" />
      <link rel="icon" href="data:," />
      <title>${title}</title>
      ${raw(`<style>${STYLE}</style>`)}
      <h1>${title}</h1>
      <small>${description}</small>
      <table>
        <tr>
          ${columns.map((column) => html`<th>${column}</th>`)}
        </tr>
        ${rows.map(
          (cells) =>
            html`<tr>
              ${cells.map((cell) => html`<td>${cell}</td>`)}
            </tr>`,
        )}
      </table>
      ${Object.entries(sums).map(([label, figure]) => html`<p>${label}<b>${figure}</b></p>`)}
    </html>`
}

/**
 * Reads the setting once for all amounts: with 2 places, 3.5 is written "3.50".
 */
export function moneyWriter(db: Database) {
  const places = Number(readSetting(db, 'pricePrecision'))
  return (amount: number) => amount.toFixed(places)
}

/** Keeps the page as it is now, for whoever has its link. Its title gets the company's name. */
export function sharePage({ db, origin }: Call, page: SharedPage, sn?: string) {
  const token = randomUUID()
  // The mini programs are handed these, so an order's link names it too.
  const query = sn === undefined ? '' : `?${new URLSearchParams({ sn, uuid: token })}`
  const title = `${companyOf(db).comName} ${page.title}`
  // The new title must follow the spread, or the page's own would replace it.
  db.insert('sharedPages', { token, json: JSON.stringify({ ...page, title }) })
  return ok<ShareLinkReply>({
    shareLink: `${origin}${PATH}/${token}${query}`,
    shareTitle: title,
    description: page.description,
    shareImg: '',
  })
}

export const sharedPagesArea: Area = {
  schema: 'CREATE TABLE sharedPages (token TEXT PRIMARY KEY, json TEXT NOT NULL);',
  resets: [{ businessRecord: ['sharedPages'] }],
  mount(app, shops) {
    // Only the token in the path is read; the query that `sharePage` may add plays no part. The
    // link does not tell the shop, so the databases of all shops are searched.
    app.get(`${PATH}/:token`, (context) => {
      const sql = 'SELECT json FROM sharedPages WHERE token = ?'
      const json = Object.values(shops)
        .map((db: Database) => db.value<string>(sql, context.req.param('token')))
        .find(Boolean)
      return json ? context.html(render(JSON.parse(json))) : context.text('链接已失效', 404)
    })
  },
}
