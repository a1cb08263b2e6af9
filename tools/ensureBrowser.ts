import { spawnSync } from 'node:child_process'
import { chromium } from '@playwright/test'
import { findChromium } from './browser'

function hasChineseFont(): boolean {
  if (process.platform !== 'linux') return true
  return Boolean(spawnSync('fc-list', [':lang=zh'], { encoding: 'utf8' }).stdout?.trim())
}

/** As root, or through a `sudo` that asks for no password. */
function apt(...args: string[]): boolean {
  const asRoot = process.getuid?.() === 0 ? [] : ['sudo', '--non-interactive']
  const command = [...asRoot, 'apt-get', '--quiet=2', ...args]
  return (
    spawnSync('env', ['DEBIAN_FRONTEND=noninteractive', ...command], { stdio: 'inherit' })
      .status === 0
  )
}

/** Brings a browser of its own. */
function playwright(...options: string[]) {
  spawnSync('npx', ['playwright', 'install', ...options, 'chromium'], { stdio: 'inherit' })
}

/** The machine's browser, or Playwright's own, which starts only where the machine has its libraries. */
async function hasBrowser(): Promise<boolean> {
  if (findChromium()) return true
  const browser = await chromium.launch().catch(() => undefined)
  await browser?.close()
  return browser !== undefined
}

const findMissing = async () => [
  ...(hasChineseFont() ? [] : ['fontconfig', 'fonts-noto-cjk']),
  ...((await hasBrowser()) ? [] : ['chromium-headless-shell']),
]

const missing = await findMissing()
if (missing.length > 0) {
  console.log(`Installing ${missing.join(', ')} for the journeys…`)
  const mayInstall = apt('update')
  // One by one: Ubuntu has the font, but not the browser.
  for (const name of missing) apt('install', '--yes', '--no-install-recommends', name)
  // This also brings the libraries. Without the right to do so it would wait for a password.
  if (mayInstall && !(await hasBrowser())) playwright('--with-deps')
  if (!(await hasBrowser())) playwright()
}

const stillMissing = await findMissing()
if (stillMissing.length > 0) {
  console.error(`
The journeys need Chromium and a Chinese font, and they could not be installed from here.
On Debian:  sudo apt-get install ${stillMissing.join(' ')}
Elsewhere:  install such a font, and Chrome or Chromium. CHROMIUM names its program if it is not on the path.`)
  process.exit(1)
}
