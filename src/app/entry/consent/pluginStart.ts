/*
 * Starts the plugins that need the user's consent, with startPlugins as the way in. Device
 * information comes first, then push, analytics, the hot update and one-click login run side by
 * side. Along the way the channel of the Android package is stored in ServerConfig, and it decides
 * whether analytics runs at all.
 */
import { appHotUpdateObj, appHotUpdateSilent } from '@/foundation/services/hotUpdate'
import { AppContext } from '@/foundation/core/appContext'
import { getDmsDocument } from '@/foundation/core/commonDataInterface'
import { device } from '@/foundation/core/device'
import { connectAnalytics } from '@/foundation/core/log'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { pluginProxy, quietly } from '@/foundation/plugins'
import { isPosDevice } from '@/foundation/plugins/deviceFacts'
import { CHANNELS_OF_TERMINALS, readDeploymentKey } from '@/foundation/session/appUpdate/channels'
import { oneClickLoginInit, oneClickService } from '../registration/oneClickLogin'

async function readChannel(): Promise<string> {
  if (isPosDevice(['APOS A8 Android 5.1.1'])) return 'fuyousf-Channel'
  return (await quietly(pluginProxy.appUpdate?.getMetaData('UMENG_CHANNEL'))) ?? ''
}

/** When the maker's document cannot be read, smart SMS stays on offer. */
async function isHideSmartSms(): Promise<void> {
  const review = await getDmsDocument<{ isShowSmartSms?: unknown } | null>('appConfigForAndroid')
  // A document that is null or lacks the field hides smart SMS just as 0 does; only a failed read
  // leaves the flag as it was.
  AppContext.isShowSmartSms = Boolean(review?.isShowSmartSms)
}

async function startAnalytics(): Promise<void> {
  const { analytics } = pluginProxy
  // On iOS the shell starts the service, and there is only one channel.
  if (device.platform !== 'ios') {
    const channel = await readChannel()
    ServerConfig.androidChannel = channel
    // Not awaited, so a slow document does not hold up analytics.
    if (channel === 'Huawei-Channel') isHideSmartSms().catch(() => undefined)
    // Without a channel, or with one of a terminal, this returns before connectAnalytics too, so
    // the log is not connected either.
    if (!channel || CHANNELS_OF_TERMINALS.includes(channel)) return
    await analytics?.init(channel)
  }
  if (analytics) connectAnalytics(analytics)
}

async function checkForHotUpdate(): Promise<void> {
  const { hotUpdate } = pluginProxy
  if (!hotUpdate) return
  const key = await readDeploymentKey()
  // Stored before the silent update begins, since that call is handed only the key.
  appHotUpdateObj.checkForUpdateObj = await hotUpdate.checkForUpdate(key)
  if (appHotUpdateObj.checkForUpdateObj) await appHotUpdateSilent(key)
  else await hotUpdate.notifyApplicationReady()
}

async function startOneClickLogin(): Promise<void> {
  await quietly(oneClickService()?.setDebugMode(false))
  await oneClickLoginInit()
}

/** These read the phone's identifiers or talk to outsiders, so they wait for the user's consent. */
export async function startPlugins(): Promise<void> {
  await quietly(pluginProxy.deviceInfo?.init())
  const starts = [
    pluginProxy.push?.init(),
    startAnalytics(),
    checkForHotUpdate(),
    startOneClickLogin(),
  ]
  await Promise.all(starts.map(quietly))
}
