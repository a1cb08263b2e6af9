/*
 * Serves one page without scripts, whose forms play the parties outside a shop. A GET picks the
 * shop from the address, runs `catchUp` on its database and then renders the sections. A form
 * posts to the route of its section's action, which runs in a transaction and redirects back to
 * the page. The chosen shop and the action's outcome travel in the address, the outcome under the
 * section's id, so nothing is kept here between requests.
 */
import type { Context, Hono } from 'hono'
import { csrf } from 'hono/csrf'
import { html, raw } from 'hono/html'
import {
  type OutsideSection,
  type SampleShop,
  type SectionView,
  shopNamed,
  type ShopName,
  type Shops,
  shopsIn,
} from './area'
import type { Database } from './database'
import { Input } from './input'
import { Refusal } from './replies'

export const OUTSIDE_PATH = '/outside'

/**
 * `satisfies` demands a name for each sample shop, while the wider declared type lets other keys
 * be looked up; those fall back to the company's name.
 */
const SHOP_NAMES: Record<string, string> = {
  web: '正式账号',
  experience: '体验账号',
  retail: '零售店',
  warehouse: '仓储店',
} satisfies Record<SampleShop, string>

const STYLE = `
  body { max-width: 720px; margin: 0 auto; padding: 16px; background: #f4f5f7; color: #1b1f23; font: 15px/1.6 sans-serif }
  h1 { margin: 8px 0; font-size: 22px }
  h2 { margin: 0 0 8px; font-size: 17px }
  section { margin-top: 16px; padding: 16px; border-radius: 8px; background: #fff }
  a { display: inline-block; padding: 10px 16px 10px 0; color: #077a7b }
  a[aria-current=true] { color: inherit; font-weight: bold; text-decoration: none }
  ul { margin: 0; padding: 0; list-style: none }
  li { padding: 8px 0; border-top: 1px solid #ebedf0; overflow-wrap: anywhere }
  small { display: block; color: #687078 }
  input, select, button { box-sizing: border-box; max-width: 100%; min-height: 44px; margin: 4px 8px 4px 0; padding: 0 12px; font: inherit }
  button { border: 0; border-radius: 6px; background: #33cbcc; color: #06393a }
  [role=status] { padding: 8px 12px; border-radius: 6px; background: #e6f8f8 }`

/**
 * The page's styles stand in an inline block, which the policy has to allow; `no-store` makes a
 * reload show the current records.
 */
const HEADERS = {
  'Cache-Control': 'no-store',
  'Content-Security-Policy': `default-src 'self' data:; script-src 'none'; style-src 'unsafe-inline'; frame-ancestors 'none'`,
}

/** Links from within the app name their shop by its company, as everything that it shares does. */
function shopOf({ req }: Context, shops: Shops): ShopName {
  // Without a `cid` the comparison is with NaN, which equals nothing, so an address that names no
  // shop ends at `web`.
  const isAsked = ({ shop, db }: { shop: ShopName; db: Database }) =>
    shop === req.query('shop') ||
    db.value<number>('SELECT id FROM company') === Number(req.query('cid'))
  return shopsIn(shops).find(isAsked)?.shop ?? 'web'
}

function renderPage(context: Context, shops: Shops, sections: OutsideSection[]) {
  const shop = shopOf(context, shops)
  const { origin, searchParams } = new URL(context.req.url)

  // Sections may share an id. They all render inside one element, under the title of the first,
  // because the page calls this once for each id.
  function renderSection({ id, title }: OutsideSection) {
    const form: SectionView['form'] = (action, button, fields) =>
      html`<form method="post" action="${OUTSIDE_PATH}/${id}/${action}?shop=${shop}">
        ${fields}<button>${button}</button>
      </form>`
    // This text comes from the address, so it must go through `html`, which escapes it, and not
    // through `raw`.
    const notice = searchParams.get(id)
    return html`<section id="${id}" aria-label="${title}">
      <h2>${title}</h2>
      ${notice && html`<p role="status">${notice}</p>`}
      ${sections
        .filter((section) => section.id === id)
        .map(({ render }) => render({ db: shopNamed(shops, shop), origin, form }))}
    </section>`
  }

  const shopLinks = shopsIn(shops).map(({ shop: key, db }) => {
    const name = SHOP_NAMES[key] ?? db.value<string>('SELECT comName FROM company')
    return html`<a href="?shop=${key}" aria-current="${String(key === shop)}">${name}</a>`
  })
  return html`<!doctype html>
    <html lang="zh-CN">
      <meta name="viewport" content="width=device-width, initial-scale=1" />
      <link rel="icon" href="data:," />
      <title>店外的世界</title>
      ${raw(`<style>${STYLE}</style>`)}
      <h1>店外的世界</h1>
      <small>试用环境不连接外部服务。与店铺往来的各方都在这一页模拟，刷新可看到最新内容。</small>
      <nav>${shopLinks}</nav>
      ${sections
        .filter(({ id }, index) => sections.findIndex((section) => section.id === id) === index)
        .map(renderSection)}
    </html>`
}

/** The one page on which everybody outside the shop is played. */
export function mountOutside(
  app: Hono,
  shops: Shops,
  sections: OutsideSection[],
  catchUp: (db: Database) => void,
): void {
  app.get(OUTSIDE_PATH, (context) => {
    catchUp(shopNamed(shops, shopOf(context, shops)))
    return context.html(renderPage(context, shops, sections), 200, HEADERS)
  })

  for (const { id, actions = {} } of sections) {
    for (const [name, act] of Object.entries(actions)) {
      // The page needs no session, so no other site's form may post to it.
      app.post(`${OUTSIDE_PATH}/${id}/${name}`, csrf(), async (context) => {
        const shop = shopOf(context, shops)
        const { origin, searchParams } = new URL(context.req.url)
        // Naming the type as a form makes `Input` read the body as fields instead of parsing it as
        // JSON.
        const input = new Input(searchParams, 'urlencoded', await context.req.text())
        const call = { db: shopNamed(shops, shop), input, origin, shop, shops }
        // The transaction lies inside `outcomeOf`, so a refusal first undoes the action's writes
        // and only then becomes the notice. The other way round, it would be caught before the
        // rollback and the writes would stay.
        const notice = outcomeOf(() => call.db.transaction(() => act(call)))
        const query = new URLSearchParams({ shop, [id]: notice })
        // A 303 makes the browser fetch the page with GET, so reloading it does not send the form
        // again.
        return context.redirect(`${OUTSIDE_PATH}?${query}#${id}`, 303)
      })
    }
  }
}

function outcomeOf(act: () => string): string {
  try {
    return act()
  } catch (error) {
    if (error instanceof Refusal) return error.message
    throw error
  }
}
