import { shallowReactive, watch } from 'vue'
import { showConfirm, toastShow } from '@/foundation/platform'
import { mayHoldWork, visits } from '@/foundation/platform/visits'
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
let noteInstalled: (() => void) | undefined

function onStatus(status: HotUpdateStatus): void {
  appHotUpdateObj.appHotUpdateSilentStatus = status
  if (status !== 'UPDATE_INSTALLED') return
  appHotUpdateObj.isNeedNotifyApplicationReady = true
  noteInstalled?.()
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

/** The user has asked for an update that is still on its way. */
export const isInstalling = () => showProgress !== undefined

/** A restart would throw away what she has begun since she put the progress away. */
async function untilNothingIsBegun(): Promise<void> {
  const openWindows = () => visits.map(({ windows }) => windows.length)
  while (mayHoldWork()) {
    await new Promise((goOn) => watch(openWindows, goOn, { once: true, flush: 'post' }))
  }
}

/**
 * Joins the silent download if that is still going on. The user may put its progress away and work on.
 * Ends when a restart can be offered, or when the update has failed.
 */
export async function installWithProgress(
  deploymentKey?: string,
  text = '正在下载更新...',
): Promise<void> {
  const install = (report: (fraction: number, text: string) => void) => {
    showProgress = ({ loaded, total }) =>
      report(loaded / (total || 1), `共${megabytes(total)}MB, 已下载${megabytes(loaded)}MB ...`)
    const installed = new Promise<void>((resolve) => (noteInstalled = resolve))
    return Promise.race([installed, appHotUpdateSilent(deploymentKey)])
  }
  try {
    await withProgress(text, install, { closable: true })
    if (appHotUpdateObj.isNeedNotifyApplicationReady) await untilNothingIsBegun()
  } finally {
    showProgress = undefined
  }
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
