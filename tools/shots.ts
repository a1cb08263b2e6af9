/*
 * Takes pictures of the app's states and saves them under `shots/`. The arguments name the states;
 * without any, the app itself is asked for its linkable screens. One server and one browser serve
 * the whole run, with the shops' data in a temporary folder, and each state is opened after
 * signing in on its own page.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { chromium } from '@playwright/test'
import { startServer } from '../backend/server'
import { openShops } from '../backend/shops'
import { App } from '../e2e/support/app'
import { findChromium, PHONE } from './browser'

/** A state that needs parameters is written with them: `gestureLock={"type":"set"}`. */
function readTarget(argument: string): { name: string; params: object } {
  // The group keeps all that follows the first `=`, so the JSON may hold more of them. A bare name
  // leaves `params` undefined and gets `{}`.
  const [name = '', params] = argument.split(/=(.*)/)
  return { name, params: params ? JSON.parse(params) : {} }
}

async function shoot(app: App, target: ReturnType<typeof readTarget>) {
  const { page } = app
  await app.signIn('demo')
  // Signing in may already have led to the wanted state, and then `go` is not called.
  const isShown = await page.evaluate(
    ({ name, params }) => window.corvio.currentState() === name || window.corvio.go(name, params),
    target,
  )
  if (!isShown) throw new Error('it could not be opened')
  await app.settle()
  const file = `shots/${target.name}.png`
  await page.screenshot({ path: file, animations: 'disabled' })
  console.log(file)
}

const folder = mkdtempSync(path.join(tmpdir(), 'corvio-'))
const shops = openShops(folder)
const server = await startServer({ shops })
const browser = await chromium.launch({ executablePath: findChromium() })

/** Every picture gets a fresh browser page, so that no screen shows what another one left. */
async function withApp<Result>(use: (app: App) => Promise<Result>) {
  const page = await browser.newPage(PHONE)
  return use(new App(page, server, shops)).finally(() => page.close())
}

const allStates = () =>
  withApp(async (app) => {
    await app.start()
    return app.page.evaluate(() => window.corvio.linkableScreens())
  })

try {
  const named = process.argv.slice(2)
  for (const target of (named.length > 0 ? named : await allStates()).map(readTarget)) {
    // One failed picture does not stop the rest, but the run still ends with exit code 1.
    await withApp((app) => shoot(app, target)).catch((error) => {
      console.error(`${target.name}: ${error}`)
      process.exitCode = 1
    })
  }
} finally {
  await browser.close()
  await server.close()
  rmSync(folder, { recursive: true })
}
