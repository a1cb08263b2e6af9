import { showLoadingToast } from 'vant'
import { device } from '@/foundation/core/device'
import { isRecord } from '@/foundation/core/keyValueStore'
import { remembered } from '@/foundation/core/remembered'
import { maker } from '@/foundation/core/maker'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { versionCompare } from '@/foundation/core/text/versions'
import { defineWindow, showAlert, showChoice, toastShow } from '@/foundation/platform'
import { type AppUpdatePlugin, pluginMessage, pluginProxy, quietly } from '@/foundation/plugins'
import {
  appHotUpdate,
  appHotUpdateObj,
  installWithProgress,
  isInstalling,
} from '@/foundation/services/hotUpdate'
import { openLink } from '@/foundation/services/links/links'
import { checkPermission } from '@/foundation/services/permissions'
import { isHomeFree } from '../isHomeFree'
import { CHANNELS_OF_TERMINALS, readDeploymentKey } from './channels'
import { readUpdateContent } from './updateContent'

const openUpdatePopup = defineWindow(() => import('./UpdatePopup.vue'))

/** In milliseconds. */
const promptedAt = remembered('UpdatedPrompt', { for: 'device' })
const DAY_MS = 86_400_000
const CHECK_LIMIT_MS = 10_000

function versionServer(): string {
  const folder = `${ServerConfig.cdnServer}/res/business/download/zel`
  const file = CHANNELS_OF_TERMINALS.includes(ServerConfig.androidChannel)
    ? 'androidVersion_sum.json'
    : 'versions.json'
  return `${folder}/${file}?random=${Date.now()}`
}

/** Only a user who asked sees that it is going on. */
async function checking<Result>(isManual: boolean, work: Promise<Result>): Promise<Result> {
  if (!isManual) return work
  const overlay = showLoadingToast({
    message: '正在检查更新...',
    duration: CHECK_LIMIT_MS,
    forbidClick: true,
  })
  return work.finally(overlay.close)
}

/** An offer that nobody asked for comes on home or not at all. */
const mayOffer = (isManual: boolean) => isManual || isHomeFree()

async function offerVersion(isManual: boolean, updateContent: unknown) {
  if (!mayOffer(isManual)) return false
  if (!isManual) promptedAt.value = String(Date.now())
  return openUpdatePopup({ updateContent: readUpdateContent(updateContent) })
}

async function takeDownloadedCode(isMandatory: boolean | undefined, key?: string) {
  if (!appHotUpdateObj.isNeedNotifyApplicationReady) {
    await installWithProgress(key, '下载增量更新...')
  }
  if (!appHotUpdateObj.isNeedNotifyApplicationReady) return showAlert('更新失败，请重试！')
  // With a mandatory package the service restarts the app by itself.
  if (isMandatory) return
  // Who closes it with the back button works on. The next start brings the update.
  if (await showChoice('增量更新安装完成，点击更新生效', ['确定'])) {
    await quietly(pluginProxy.hotUpdate?.restartApplication())
  }
}

/** Offers the code that the start has begun to download, or else looks for newer code now. */
async function offerHotUpdate(isManual: boolean): Promise<void> {
  if (isInstalling()) return toastShow('正在下载安装包！')
  const key = await checking(isManual, readDeploymentKey())
  if (!mayOffer(isManual)) return
  const { checkForUpdateObj: found, codePushDeploymentKey } = appHotUpdateObj
  if (!found || codePushDeploymentKey !== key) return appHotUpdate(isManual, key)
  const updateContent = readUpdateContent({ string: found.description, mark: true })
  if (await openUpdatePopup({ updateContent })) await takeDownloadedCode(found.isMandatory, key)
}

async function installPackage(plugin: AppUpdatePlugin): Promise<void> {
  try {
    if (await checkPermission('UPDATE_APP')) await plugin.startUpdate()
  } catch (error) {
    await showAlert(
      /^noPermission$|Permission denied/.test(pluginMessage(error))
        ? '更新失败，可能是没有手机存储权限，请检查并打开存储权限！'
        : '更新失败，请重试！',
    )
  }
}

/** Offers a newer Android package, or else newer code. */
export async function updateApp(isManual: boolean): Promise<void> {
  const plugin = pluginProxy.appUpdate
  if (device.platform !== 'android' || !plugin) return offerHotUpdate(isManual)
  if (isManual && !(await checkPermission('UPDATE_APP'))) return

  const asked = Promise.all([plugin.getAppVersion(), plugin.getServerVerInfo(versionServer())])
  const [installed = '', versions] = (await checking(isManual, quietly(asked))) ?? []
  if (!Array.isArray(versions)) return isManual ? toastShow('服务器开了个小差！') : undefined

  const { verName, updateContent } = versions.find(isRecord) ?? {}
  if (versionCompare(String(verName), installed, true) <= 0) return offerHotUpdate(isManual)
  if (await offerVersion(isManual, updateContent)) await installPackage(plugin)
}

/** On iOS the plugin answers only a release that is newer; else an empty record or "-1". */
async function checkAppStore(): Promise<void> {
  const release = await quietly(pluginProxy.appUpdate?.getServerVerInfo(versionServer()))
  if (!isRecord(release) || Object.keys(release).length === 0) return offerHotUpdate(false)
  if (await offerVersion(false, release.updateContent)) {
    await openLink(`itms-apps://itunes.apple.com/app/id${maker.appStoreId}`)
  }
}

/** The check at the start. A user who has put an update off is left in peace for a day. */
export async function checkForUpdate(): Promise<void> {
  const sincePrompt = Date.now() - Number(promptedAt.value ?? 0)
  if (!device.isPhone || Math.abs(sincePrompt) < DAY_MS) return
  await (device.platform === 'ios' ? checkAppStore() : updateApp(false))
}
