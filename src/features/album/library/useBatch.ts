/*
 * Adds the batch actions to the library's list: publish, share, download and delete. Each action
 * splits the ticked items into pictures and videos and refuses with a hint what it cannot handle.
 * Downloading and deleting clear the ticks on success; sharing leaves them alone.
 */
import { computed } from 'vue'
import { markStale, showConfirm, toastShow, useScreen, withSpinner } from '@/foundation/platform'
import { useSelection } from '@/foundation/widgets'
import { deleteMediaList } from '../api'
import { downloadPhotos, shareToPictureTarget } from '../media/mediaActions'
import type { useMediaList } from '../media/useMediaList'
import { byType } from '../rules/media'
import { MAX_POST_MEDIA } from '../rules/posts'
import { sendPictures } from '@/foundation/services/sharing/sheet/targets'

const MAX_SHARED = 9
const VIDEO_NOT_SHARED =
  '不支持直接分享视频给微信好友，可以发布动态后在线分享给客户，在线查看浏览体验更好！'

/** The ticked items of the library, and what can be done with them. */
export function useBatch(list: ReturnType<typeof useMediaList>) {
  const { replace } = useScreen()
  const selection = useSelection(list, { followsMark: true })
  const ticked = computed(() => byType(selection.selected.value))

  function goToPageEditDynamic() {
    const { pictures, videos } = ticked.value
    if (videos.length > 1) return toastShow('最多发布1个视频，请减少！')
    // A video counts towards the limit like a picture, so nine pictures and one video are refused.
    if (pictures.length + videos.length > MAX_POST_MEDIA) {
      return toastShow('最多发布9个图片/视频，请减少！')
    }
    return replace('eventmenu.brdShopPhotoAlbumGalleryEditDynamic', {
      imgsList: pictures,
      videoList: videos[0],
      fromType: 'pictureModalReleaseNews',
    })
  }

  async function sharePhotos() {
    const { pictures, videos } = ticked.value
    // One ticked video is enough to stop direct sharing, even among pictures. The way offered
    // instead is a post with all that is ticked, under the limits of goToPageEditDynamic.
    if (videos.length > 0) {
      const wantsPost = await showConfirm(VIDEO_NOT_SHARED, { buttons: ['取消', '发布动态'] })
      return wantsPost && goToPageEditDynamic()
    }
    if (pictures.length === 0) return toastShow('请选择要分享的内容！')
    const urls = pictures.map(({ url }) => url)
    // The number is checked after the target is picked: with ten pictures the user chooses a
    // target and then gets the hint.
    await shareToPictureTarget((to) =>
      urls.length > MAX_SHARED
        ? toastShow('暂不支持分享超过九张图片，请减少！')
        : sendPictures(urls, to),
    )
  }

  async function download() {
    const { pictures, videos } = ticked.value
    if (videos.length > 1) return toastShow('单次下载仅支持1个视频，请减少！')
    const urls = pictures.map(({ url }) => url)
    // If anything was not saved, the ticks stay and the download can be tried again.
    if (await downloadPhotos(urls, videos[0]?.url)) selection.clear()
  }

  async function deletePhotos() {
    // Items without an id cannot be deleted and drop out here. The question counts the ids, so
    // five ticks with one such item ask about four.
    const ids = [...ticked.value.pictures, ...ticked.value.videos].flatMap(({ id }) => id || [])
    if (ids.length === 0) return toastShow('请选择要删除的内容！')
    const buttons = ['取消', '确认删除'] as const
    if (!(await showConfirm(`确认删除${ids.length}个内容？`, { buttons, danger: true }))) return
    await withSpinner(deleteMediaList(ids))
    selection.clear()
    toastShow('删除成功', { duration: 'short' })
    markStale('albumMedia')
  }

  return { selection, goToPageEditDynamic, sharePhotos, download, deletePhotos }
}
