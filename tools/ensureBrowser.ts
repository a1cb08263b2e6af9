import { spawnSync } from 'node:child_process'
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

const missing = [
  ...(findChromium() ? [] : ['chromium-headless-shell']),
  ...(hasChineseFont() ? [] : ['fontconfig', 'fonts-noto-cjk']),
]

if (missing.length > 0) {
  console.log(`Installing ${missing.join(', ')} for the journeys…`)
  apt('update')
  if (!apt('install', '--yes', '--no-install-recommends', ...missing)) {
    console.error(`
The journeys need Chromium and a Chinese font, and they could not be installed from here.
On Debian:  sudo apt-get install ${missing.join(' ')}
Elsewhere:  install Chrome or Chromium, and name its program in CHROMIUM if it is not on the path.`)
    process.exit(1)
  }
}
