import type { App } from './app'

/**
 * The page goes while a request to this path is under way: it is carried out all the same, unless it
 * `isLost` as well.
 */
export async function losePageDuring(
  { page }: App,
  path: string,
  start: () => Promise<unknown>,
  { isLost = false } = {},
): Promise<void> {
  const leaving = new Promise<void>((leave) =>
    page.route(
      (url) => url.pathname.endsWith(path),
      async (route) => {
        if (!isLost) await route.fetch()
        leave()
      },
      { times: 1 },
    ),
  )
  await start()
  await leaving
  await page.goto('about:blank')
}
