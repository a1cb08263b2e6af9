import { spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { chromium } from '@playwright/test'
import { findChromium } from './browser'

function hasChineseFont(): boolean {
  if (process.platform !== 'linux') return true
  return Boolean(spawnSync('fc-list', [':lang=zh'], { encoding: 'utf8' }).stdout?.trim())
}

/** As root, or through a `sudo` that asks for no password. */
function apt(...args: string[]) {
  const asRoot = process.getuid?.() === 0 ? [] : ['sudo', '--non-interactive']
  const command = [...asRoot, 'apt-get', '--quiet=2', ...args]
  spawnSync('env', ['DEBIAN_FRONTEND=noninteractive', ...command], { stdio: 'inherit' })
}

/** Brings a browser of its own. Its `--with-deps` also brings the libraries, but fails without root or `apt-get`. */
function playwright(...options: string[]) {
  spawnSync('npx', ['playwright', 'install', ...options, 'chromium'], { stdio: 'inherit' })
}

const hasBrowser = () => Boolean(findChromium()) || existsSync(chromium.executablePath())

const findMissing = () => [
  ...(hasChineseFont() ? [] : ['fontconfig', 'fonts-noto-cjk']),
  ...(hasBrowser() ? [] : ['chromium-headless-shell']),
]

const missing = findMissing()
if (missing.length > 0) {
  console.log(`Installing ${missing.join(', ')} for the journeys…`)
  apt('update')
  // One by one: Ubuntu has the font, but not the browser.
  for (const name of missing) apt('install', '--yes', '--no-install-recommends', name)
  if (!hasBrowser()) playwright('--with-deps')
  if (!hasBrowser()) playwright()
}

const stillMissing = findMissing()
if (stillMissing.length > 0) {
  console.error(`
The journeys need Chromium and a Chinese font, and they could not be installed from here.
On Debian:  sudo apt-get install ${stillMissing.join(' ')}
Elsewhere:  install such a font, and Chrome or Chromium. CHROMIUM names its program if it is not on the path.`)
  process.exit(1)
}
