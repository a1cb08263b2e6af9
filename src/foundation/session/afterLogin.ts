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
import { getUserCompanyConfigList, loadCertificate } from './industry/industryConfig'
import { getPayConfigs, getUserConfigs } from './personalSettings'
import { commonConfigLoaded } from '@/foundation/core/commonDataInterface/publishedConfig'
import { untilItSucceeds } from '@/foundation/core/http/untilItSucceeds'

type Loader = () => unknown

declare module '@/foundation/platform/rooms' {
  interface Room {
    /** What the room loads with the configuration; see `onAfterLogin`. */
    afterLogin?: Loader[]
  }
}

const loaders: Loader[] = [
  commonConfigLoaded,
  getUserCompanyConfigList,
  loadCertificate,
  getPayConfigs,
]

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

/** A content server that does not answer must not keep the shop from selling. */
const PATIENCE_MS = 5000

async function afterLogin(): Promise<void> {
  await Promise.all([getCompanyConfigs(), runLoader(getUserConfigs)])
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

/** Loads the configuration once for each session, or again when that has failed. */
export async function configurationLoaded(): Promise<void> {
  if (AppContext.mainUserInfo) await configuration.loaded()
}

/** Only home opens ahead of the configuration: an order must not be priced by default settings. */
export function holdScreensUntilConfigured(): void {
  interceptNavigation(({ name }) => {
    if (name === 'eventmenu.main' || findScreen(name)?.isOpen) return undefined
    return withSpinner(configurationLoaded()).then(() => undefined)
  })
}
