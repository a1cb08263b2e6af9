/*
 * Saves the picture at an address to the phone's album and tells the user how it went. A refused
 * permission gives false without a word from here, while a later failure shows one alert and gives
 * false.
 */
import { showAlert, toastShow } from '@/foundation/platform'
import { pluginProxy, PluginError } from '@/foundation/plugins'
import { checkPermission } from '../permissions'
import { withProgress } from '../progress/progress'

/** Answers whether the picture is in the album now. */
export async function saveAdviserImage(address: string): Promise<boolean> {
  if (!(await checkPermission('SAVE_IMAGE_ALBUM_SAVE'))) return false
  try {
    const { album } = pluginProxy
    // A missing address and a phone without the album plugin end in the same alert as a failed
    // save.
    if (!address || !album) throw new PluginError()
    await withProgress('图片二维码保存中...', () => album.saveImage(address), { closable: true })
  } catch {
    await showAlert('图片二维码保存失败,如未授权，请授权重试')
    return false
  }
  toastShow('图片二维码已成功保存在相册中', { duration: 'short' })
  return true
}
