import { pauseInSession } from './httpClient'

/**
 * Works through a long list page by page: the next page is read once the work on this one is done,
 * after a `pause` in milliseconds. The first failure ends it, and what was done before stays done.
 */
export async function forEachPage<Page extends { total: number }>(
  load: (page: number) => Promise<Page>,
  work: (reply: Page, page: number) => unknown,
  { pause = 0 } = {},
): Promise<void> {
  for (let page = 1, total = 1; page <= total; page++) {
    if (page > 1 && pause) await pauseInSession(pause)
    const reply = await load(page)
    await work(reply, page)
    total = reply.total
  }
}

/** The rows of all pages, for a short list that the back end gives only page by page. */
export async function allPages<Row>(
  load: (page: number) => Promise<{ rows: Row[]; total: number }>,
) {
  const all: Row[] = []
  await forEachPage(load, ({ rows }) => all.push(...rows))
  return all
}
