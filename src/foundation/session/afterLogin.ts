import { AppContext, onSessionEnd } from '@/foundation/core/appContext'
import { getCompanyConfigs } from '@/foundation/core/commonDataInterface'
import { RequestError } from '@/foundation/core/http'
import {
  findScreen,
  interceptNavigation,
  nextPaint,
  offered,
  withSpinner,
} from '@/foundation/platform'
import {
  getUserCompanyConfigList,
  industryRouter,
  loadCertificate,
  obeyKeptTree,
} from './industry/industryConfig'
import { getPayConfigs, getUserConfigs } from './personalSettings'
import { commonConfigLoaded } from '@/foundation/core/commonDataInterface/publishedConfig'
import { untilItSucceeds } from '@/foundation/core/http/untilItSucceeds'
import { sleep } from '@/foundation/core/time/clock'

export type Loader = () => unknown

/** A content server that does not answer must not keep the shop from selling. */
const PATIENCE_MS = 5000

/** Settled once the industry's settings are in force, or have been waited for long enough. */
let industrySettled: Promise<unknown> | undefined
/** How long the screens of this session may still wait for them, in all. */
let industryPatience = 2 * PATIENCE_MS

async function waitFor(reading: Promise<unknown>): Promise<void> {
  const startedAt = Date.now()
  await Promise.race([reading.catch(() => undefined), sleep(industryPatience)])
  industryPatience -= Date.now() - startedAt
}

/** They decide which screens open, so a device that has never had them waits for them longer. */
const industry = untilItSucceeds(() => {
  const reading = getUserCompanyConfigList()
  industrySettled = obeyKeptTree() ? undefined : waitFor(reading)
  return reading
})
const personal = untilItSucceeds(getUserConfigs)

/** What all screens go by. The next one asks again for whatever was lost. */
const settings = [
  industry,
  personal,
  untilItSucceeds(loadCertificate),
  untilItSucceeds(getPayConfigs),
]
const settingsLoaders: Loader[] = [commonConfigLoaded, ...settings.map(({ loaded }) => loaded)]

onSessionEnd(() => {
  for (const { forget } of settings) forget()
  industryPatience = 2 * PATIENCE_MS
})

const loaders = [...settingsLoaders]

/**
 * Runs after each sign-in, once the settings of company and user are in force. Screens wait for
 * it, but not for long. When it fails, its area keeps its defaults and nothing else is held up.
 */
export function onAfterLogin(load: Loader): void {
  loaders.push(load)
}

async function runLoader(load: Loader): Promise<void> {
  try {
    await load()
  } catch (error) {
    if (!(error instanceof RequestError)) console.error(error)
  }
}

async function afterLogin(): Promise<void> {
  await Promise.all([getCompanyConfigs(), runLoader(personal.loaded)])
  // Home is being drawn at this moment, and needs nothing of what follows.
  await nextPaint()
  await new Promise((goOn) => {
    const timer = setTimeout(goOn, PATIENCE_MS)
    void Promise.all([...loaders, ...offered('afterLogin')].map(runLoader))
      .then(goOn)
      .then(() => clearTimeout(timer))
  })
}

const configuration = untilItSucceeds(afterLogin)
onSessionEnd(configuration.forget)

/** Loads the configuration once for each session, or again what has failed of it. */
export async function configurationLoaded(): Promise<void> {
  if (!AppContext.mainUserInfo) return
  await configuration.loaded()
  settingsLoaders.forEach(runLoader)
  await industrySettled
}

/** Only home opens ahead of the configuration: an order must not be priced by default settings. */
export function holdScreensUntilConfigured(): void {
  interceptNavigation(async ({ name, params }) => {
    if (name === 'eventmenu.main' || findScreen(name)?.isOpen) return undefined
    const isByIndustry = name === industryRouter.saleEdit
    await withSpinner(configurationLoaded())
    // The industry may have become known only now.
    const inForce = isByIndustry ? industryRouter.saleEdit : name
    return inForce === name ? undefined : { name: inForce, params }
  })
}
