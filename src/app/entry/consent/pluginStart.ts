import { appHotUpdateSilent } from '@/foundation/services/hotUpdate'
import { device } from '@/foundation/core/device'
import { connectAnalytics } from '@/foundation/core/log'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { pluginProxy, quietly } from '@/foundation/plugins'
import { isPosDevice } from '@/foundation/plugins/deviceFacts'
import { getCodepushDeploymentKey } from '@/foundation/session/api'

/** The shops of these terminals' makers admit no analytics. */
const CHANNELS_WITHOUT_ANALYTICS = ['shangmi-Channel', 'fuyousf-Channel']

async function readChannel(): Promise<string> {
  if (isPosDevice(['APOS A8 Android 5.1.1'])) return 'fuyousf-Channel'
  return (await quietly(pluginProxy.appUpdate?.getMetaData('UMENG_CHANNEL'))) ?? ''
}

async function startAnalytics(): Promise<void> {
  const { analytics } = pluginProxy
  // On iOS the shell starts the service, and there is only one channel.
  if (device.platform !== 'ios') {
    const channel = await readChannel()
    ServerConfig.androidChannel = channel
    if (!channel || CHANNELS_WITHOUT_ANALYTICS.includes(channel)) return
    await analytics?.init(channel)
  }
  if (analytics) connectAnalytics(analytics)
}

async function checkForHotUpdate(): Promise<void> {
  const { hotUpdate, deviceInfo } = pluginProxy
  if (!hotUpdate) return
  const uuid = await quietly(deviceInfo?.getUuid())
  // Without a key of its own, the phone takes the updates of its build.
  const key = uuid ? await getCodepushDeploymentKey(uuid).catch(() => undefined) : undefined
  if (await hotUpdate.checkForUpdate(key)) await appHotUpdateSilent(key)
  else await hotUpdate.notifyApplicationReady()
}

/** These read the phone's identifiers or talk to outsiders, so they wait for the user's consent. */
export async function startPlugins(): Promise<void> {
  await quietly(pluginProxy.deviceInfo?.init())
  const starts = [
    pluginProxy.push?.init(),
    startAnalytics(),
    checkForHotUpdate(),
    pluginProxy.oneClickLogin?.setDebugMode(false),
  ]
  await Promise.all(starts.map(quietly))
}
