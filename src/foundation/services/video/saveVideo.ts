/*
 * Downloads a video while a dialog shows its progress. One reactive state links the two: the
 * transfer callback writes percent and text into it, and success or failure marks its end. A
 * module variable holds the state on display, which turns away a second download until the box
 * closes or the first one fails.
 */
import { reactive } from 'vue'
import { device } from '@/foundation/core/device'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { openDialog, showAlert, toastShow } from '@/foundation/platform'
import {
  pluginCode,
  pluginMessage,
  pluginProxy,
  type DownloadsPlugin,
  type Transfer,
} from '@/foundation/plugins'
import { safeFileName } from '../files'
import ProgressBox, { type ProgressState } from '../progress/ProgressBox.vue'

const SHOWN_WHEN_DONE_MS = 2000
const IOS_ALBUM_REFUSED = 6

/**
 * Decimal units: 2,500,000 bytes read "2.50MB" and 1,500 read "1.50KB".
 */
const sizeText = (bytes: number) =>
  bytes >= 1_000_000 ? `${(bytes / 1_000_000).toFixed(2)}MB` : `${(bytes / 1000).toFixed(2)}KB`

/**
 * Without both sizes there is no result, and Object.assign then leaves the state as it was.
 */
function videoProgress({ loaded, total }: Transfer): ProgressState | undefined {
  if (!loaded || !total) return undefined
  const percent = Math.min(100, (loaded / total) * 100)
  const text = `正在下载中（${sizeText(loaded)}/${sizeText(total)}） ${percent.toFixed(2)}%`
  return { percent, text }
}

function targetOf(fileName?: string): Parameters<DownloadsPlugin['download']>[1] {
  const name = `TZ_MP4_${Date.now()}.mp4`
  if (device.platform === 'ios') return { folder: 'documents', name }
  const mayWriteAnywhere =
    device.platform === 'android' &&
    (device.systemVersion < 10 || ServerConfig.androidChannel === 'shangmi-Channel')
  if (!mayWriteAnywhere) return { folder: 'externalData', name }
  // A caller's name is made safe and used outside the app folder; the time-stamped name goes
  // inside it.
  return { folder: 'externalRoot', name: safeFileName(fileName ?? name), inAppFolder: !fileName }
}

function showFailure(state: ProgressState, error: unknown): void {
  // This also lets the next download start while the failed box is still open.
  state.hasFailed = true
  state.text = '下载失败，请确保网络正常/检查手机设置中存储权限是否开启。'
  const isRefused = device.platform === 'ios' && pluginCode(error) === IOS_ALBUM_REFUSED
  toastShow(isRefused ? '下载失败：请打开相册权限' : `下载失败：${pluginMessage(error)}`)
}

/** The download whose progress is shown. Closing the box frees the next one, and stops nothing. */
let shown: ProgressState | undefined

/** Saves a video into the phone's album, tells the user, and answers whether it was saved. */
export async function saveVideoToAlbum(videoUrl: string, fileName?: string): Promise<boolean> {
  const { downloads } = pluginProxy
  if (!downloads) return false
  if (shown && !shown.hasFailed) {
    await showAlert('已存在正在下载的视频！')
    return false
  }
  const state = reactive<ProgressState>({ text: '正在下载中（0/0） 0%', percent: 0 })
  shown = state
  void openDialog(ProgressBox, { state, closable: true }).then(() => {
    // A failed box may close after a newer download has taken its place, and must not clear that
    // one's state.
    if (shown === state) shown = undefined
  })

  try {
    const onProgress = (transfer: Transfer) => Object.assign(state, videoProgress(transfer))
    const address = await downloads.download(videoUrl, targetOf(fileName), onProgress)
    if (device.platform === 'android') await downloads.scanMedia(address)
  } catch (error) {
    showFailure(state, error)
    return false
  }
  toastShow(device.platform === 'android' ? '已下载到手机相册！' : '下载成功！')
  setTimeout(() => (state.isOver = true), SHOWN_WHEN_DONE_MS)
  return true
}
