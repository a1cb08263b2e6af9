/*
 * Leads the user from a tap to an uploaded video: access to photos and camera, a confirmation that
 * names the limits, then a framed page that takes the file. That page answers through two actions,
 * one with the id and name of the upload and one with the kind of refusal. The result therefore
 * comes by `onUploaded` and not by the returned promise.
 */
import { device } from '@/foundation/core/device'
import { isDevelopment, ServerConfig } from '@/foundation/core/serverConfig'
import { fromHere, go, showAlert, showConfirm, toastShow } from '@/foundation/platform'
import { pluginProxy, quietly } from '@/foundation/plugins'

const LIMITS =
  '视频长度限制60秒，大小限制为100MB，仅限mp4、wmv、avi、mpg、mpeg、3gp、mov、flv、f4v、m2t、mts、rmvb、vob、mkv格式文件上传'

const REFUSALS: Record<number, string> = {
  1: '请先选择需要上传的文件!',
  2: '上传视频的文件格式不正确！请重新选择。',
  3: '上传视频的文件大小不可超过100m！请重新选择。',
}

/** Android's web view asks by itself. Whatever the user grants, the page may try. */
async function askForAccess(): Promise<boolean> {
  const { permissions } = pluginProxy
  if (!device.isPhone || device.platform === 'android' || !permissions) return true
  for (const permission of ['PHOTO_LIBRARY', 'CAMERA']) {
    // The first request that fails ends the asking, so the second is not made.
    if (!(await quietly(permissions.request([permission])))) return false
  }
  return true
}

/** Frames the page that takes the file. `usualSite` serves it unless the maker has named another. */
export async function goVideoUpload(
  usualSite: string,
  onUploaded: (ossVideoId: string, videoFileName: string) => unknown,
): Promise<void> {
  if (!(await askForAccess())) return toastShow('权限请求失败，无法上传视频')
  if (!(await showConfirm(LIMITS, { buttons: ['取消', '上传'] }))) return
  const published = ServerConfig.commonConfig.videoUploadConfig
  await go('eventmenu.commonIFrame', {
    title: '视频上传',
    currentUrl:
      published?.[isDevelopment() ? 'devUrl' : 'proUrl'] || `${usualSite}/video/upload.html`,
    actions: {
      setVideoName({ text }) {
        // Without an id there is no upload to hand on, and the frame stays open.
        if (!text('ossVideoId')) return
        onUploaded(text('ossVideoId'), text('videoFileName'))
        return fromHere().back()
      },
      upLoadFailed({ object }) {
        // A kind outside the table shows nothing.
        const refusal = REFUSALS[Number(object.kind)]
        return refusal && showAlert(refusal, { button: '我知道了' })
      },
    },
  })
}
