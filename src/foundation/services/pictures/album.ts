/*
 * Saves pictures one after another under a progress window, once the plugin, the list and the
 * permission have been checked. `saveOne` turns a plugin's error into an outcome, which lets the
 * loop go on past a failed picture but stop at a refusal.
 */
import { toastShow } from '@/foundation/platform'
import { pluginMessage, pluginProxy, type AlbumPlugin } from '@/foundation/plugins'
import { checkPermission } from '../permissions'
import { withProgress } from '../progress/progress'
import { getCompressPicture } from './addresses'
import type { WatermarkGoods } from './watermark'

async function saveOne(album: AlbumPlugin, address: string) {
  try {
    await album.saveImage(address)
    return 'saved'
  } catch (error) {
    return pluginMessage(error) === 'noPermission' ? 'refused' : 'failed'
  }
}

/** Saves pictures into the phone's album, tells the user, and answers whether all were saved. */
export async function saveImageToAlbum(urls: string[], goods?: WatermarkGoods): Promise<boolean> {
  const { album } = pluginProxy
  const wanted = urls.filter(Boolean)
  if (!album || wanted.length === 0) return false
  if (!(await checkPermission('SAVE_IMAGE_ALBUM_SAVE'))) return false

  const save = async (report: (fraction: number, text: string) => void) => {
    let saved = 0
    for (const [done, url] of wanted.entries()) {
      // `done` counts the pictures already tried, failed ones included, so three pictures report
      // 0/3, 1/3 and 2/3.
      report(done / wanted.length, `正在下载图片，请等待...（${done}/${wanted.length}）`)
      // A data URL is the picture itself; a style or query added to it would damage it.
      const address = url.startsWith('data:') ? url : getCompressPicture(url, 'download', { goods })
      const outcome = await saveOne(album, address)
      // The remaining pictures would meet the same refusal. Those saved before it stay in the
      // album.
      if (outcome === 'refused') {
        toastShow('请允许访问您设备上的照片、媒体内容和文件！')
        return false
      }
      if (outcome === 'saved') saved++
    }
    const failed = wanted.length - saved
    const counts = saved > 0 ? `已保存${saved}张，${failed}张未保存` : ''
    toastShow(failed === 0 ? '图片下载成功！' : `图片下载失败！${counts}`)
    return failed === 0
  }
  return withProgress('正在下载图片，请等待...', save, { closable: true })
}
