import { AppContext, onSessionEnd } from '@/core/appContext'
import { getAllUserConfig, getCompanyConfigs, userConfigRecord } from '@/core/commonDataInterface'
import { ServerConfig } from '@/core/serverConfig'

type Loader = () => unknown

const joinedLoaders: Loader[] = []

/**
 * Runs after each sign-in, once the settings of company and user are in force. Screens wait for
 * it. When it fails, its area keeps its defaults and nothing else is held up.
 */
export function onAfterLogin(load: Loader): void {
  joinedLoaders.push(load)
}

export async function getUserConfigs(): Promise<void> {
  ServerConfig.userConfigData = await getAllUserConfig()
  ServerConfig.businessConfigValue = userConfigRecord('businessConfig')
}

async function loadConfiguration(): Promise<void> {
  await Promise.all([getCompanyConfigs(), getUserConfigs()])
  await Promise.allSettled(joinedLoaders.map(async (load) => load()))
}

let loading: Promise<void> | undefined
onSessionEnd(() => (loading = undefined))

/** Loads the configuration once for each session, or again when that has failed. */
export function configurationLoaded(): Promise<void> {
  if (!AppContext.mainUserInfo) return Promise.resolve()
  const attempt = (loading ??= loadConfiguration())
  attempt.catch(() => loading === attempt && (loading = undefined))
  return attempt
}
