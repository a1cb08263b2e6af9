import { existsSync } from 'node:fs'
import path from 'node:path'

// The headless shell comes first: the full browser spends a second on its own bars for every page.
const NAMES = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
]
const ON_MACOS = '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome'

/**
 * The machine's Chromium: the one named by `CHROMIUM`, else the first on the path. Without any, Playwright
 * starts the one that it has brought itself.
 */
export function findChromium(): string | undefined {
  const folders = (process.env.PATH ?? '').split(path.delimiter)
  const onPath = NAMES.flatMap((name) => folders.map((folder) => path.join(folder, name)))
  return process.env.CHROMIUM ?? [...onPath, ON_MACOS].find((file) => existsSync(file))
}

export const PHONE = {
  viewport: { width: 390, height: 844 },
  isMobile: true,
  hasTouch: true,
  locale: 'zh-CN',
  timezoneId: 'Asia/Shanghai',
}
