import { shallowReactive } from 'vue'
import { showConfirm, toastShow } from '@/foundation/platform'
import {
  pluginProxy,
  quietly,
  type HotUpdatePackage,
  type HotUpdateStatus,
  type Transfer,
} from '@/foundation/plugins'
import { withProgress } from './progress/progress'

interface HotUpdate {
  /** An update is installed and waits for a restart. */
  isNeedNotifyApplicationReady: boolean
  appHotUpdateSilentStatus: HotUpdateStatus
  codePushDeploymentKey?: string
  /** The package that the check at the start has found. */
  checkForUpdateObj?: HotUpdatePackage
}

const beforeCheck = (codePushDeploymentKey?: string): HotUpdate => ({
  isNeedNotifyApplicationReady: false,
  appHotUpdateSilentStatus: 'UP_TO_DATE',
  codePushDeploymentKey,
})

export const appHotUpdateObj = shallowReactive(beforeCheck())

let running: Promise<void> | undefined
let showProgress: ((transfer: Transfer) => void) | undefined

function onStatus(status: HotUpdateStatus): void {
  appHotUpdateObj.appHotUpdateSilentStatus = status
  if (status === 'UPDATE_INSTALLED') appHotUpdateObj.isNeedNotifyApplicationReady = true
}

/** Downloads and installs newer code without a word. It takes effect at the next start. */
export function appHotUpdateSilent(deploymentKey?: string): Promise<void> {
  if (running) return running
  Object.assign(appHotUpdateObj, beforeCheck(deploymentKey))
  const onProgress = (transfer: Transfer) => showProgress?.(transfer)
  running = Promise.resolve(pluginProxy.hotUpdate?.sync(deploymentKey, { onStatus, onProgress }))
    .catch(() => onStatus('ERROR'))
    .finally(() => (running = undefined))
  return running
}

const megabytes = (bytes: number) => (bytes / 1024 / 1024).toFixed(2)

/** Joins the silent download if that is still going on. */
export function installWithProgress(
  deploymentKey?: string,
  text = '正在下载更新...',
): Promise<void> {
  return withProgress(text, (report) => {
    showProgress = ({ loaded, total }) =>
      report(loaded / (total || 1), `共${megabytes(total)}MB, 已下载${megabytes(loaded)}MB ...`)
    return appHotUpdateSilent(deploymentKey).finally(() => (showProgress = undefined))
  })
}

/** Offers newer code and restarts with it. A user who asked is also told when there is none. */
export async function appHotUpdate(isManual: boolean, deploymentKey?: string): Promise<void> {
  const { hotUpdate } = pluginProxy
  if (!appHotUpdateObj.isNeedNotifyApplicationReady) {
    const update = await hotUpdate?.checkForUpdate(deploymentKey).catch(() => 'failed' as const)
    if (!update || update === 'failed') {
      if (isManual) toastShow(update ? '检查更新失败，请稍后重试' : '当前已是最新版本')
      return
    }
    const offer = update.description || '有新版本可用，是否现在更新？'
    if (!(await showConfirm(offer, { title: '发现新版本', buttons: ['稍后', '更新'] }))) return
    await installWithProgress(deploymentKey)
  }
  if (!appHotUpdateObj.isNeedNotifyApplicationReady) return toastShow('更新失败，请稍后重试')
  if (await showConfirm('更新已完成，重启后生效', { buttons: ['稍后', '立即重启'] })) {
    await quietly(hotUpdate?.restartApplication())
  }
}
