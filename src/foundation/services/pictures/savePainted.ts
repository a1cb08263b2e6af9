import { toastShow, withSpinner } from '@/foundation/platform'
import { DEVICE_PATIENCE_MS, pluginMessage, pluginProxy } from '@/foundation/plugins'
import { checkPermission } from '../permissions'

/** The phone's plugins know a picture in a data URL only under this heading, whatever it holds. */
export const headedAsPng = (picture: string) => picture.replace(/^data:[^;]*/, 'data:image/png')

/** Saves a painted picture into the phone's album. */
export async function savePoster(picture: string, done = '已保存到手机相册！'): Promise<void> {
  const { album } = pluginProxy
  if (!album) return toastShow('插件未定义')
  if (!(await checkPermission('BASE64_TO_GALLERY'))) return
  try {
    await withSpinner(album.saveImage(headedAsPng(picture)), DEVICE_PATIENCE_MS)
    toastShow(done, { duration: 'short' })
  } catch (error) {
    toastShow(pluginMessage(error) || '图片保存失败')
  }
}
