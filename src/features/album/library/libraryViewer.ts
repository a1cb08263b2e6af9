/*
 * Opens one day's media in the picture viewer and gives each item its actions: linked goods,
 * posts, sharing and, with the right to edit, changing and deleting. Actions that lead to another
 * screen close the viewer first, while deletion keeps it open and takes out only the deleted item.
 * Pictures and videos differ in how they are shared, edited and handed to the post form.
 */
import { getUserAccResource } from '@/foundation/core/appContext'
import { identified } from '@/foundation/core/http/identified'
import {
  defineWindow,
  go,
  markStale,
  showConfirm,
  toastShow,
  withSpinner,
} from '@/foundation/platform'
import { type ViewerAction, viewPictures } from '@/foundation/services'
import type { Viewer } from '@/foundation/services/pictures/types'
import { deleteMediaList } from '../api'
import { SHARE_PICTURE } from '../media/mediaActions'
import type { AlbumMedia } from '../types'

const showRelatedGoodsModal = defineWindow(() => import('./LinkedGoodsWindow.vue'))

function actionsOf(item: AlbumMedia, id: number): ViewerAction[] {
  const { sourceId, referGoodsCount, referShopPostCount } = item
  const isVideo = item.type === 'video'

  // The viewer stays open until a goods item is picked, so closing the window leads back to the
  // picture.
  async function showGoods(viewer: Viewer) {
    const goods = await showRelatedGoodsModal({ mediaId: id })
    if (!goods) return
    viewer.close()
    const { goodsId: code, goodsSn } = identified(goods, 'goodsId')
    await go('eventmenu.goodScanMain', { code, goodsSn })
  }

  function goToAlbumNews(viewer: Viewer) {
    viewer.close()
    const key = isVideo ? { serachKeyVideoId: sourceId } : { serachKeyImgId: sourceId }
    return go('eventmenu.brdShopPhotoAlbumNews', key)
  }

  // The post form takes a video as a single item but pictures as a list, so one picture is wrapped
  // in an array.
  function release(viewer: Viewer) {
    viewer.close()
    return go(
      'eventmenu.brdShopPhotoAlbumGalleryEditDynamic',
      isVideo ? { videoList: item } : { imgsList: [item], fromType: 'pictureModalReleaseNews' },
    )
  }

  /** A video reaches customers only through a post. */
  async function shareVideo(viewer: Viewer) {
    // Without a count it is unknown whether posts exist, so the user goes to the item's posts
    // without being asked.
    if (referShopPostCount === undefined) return goToAlbumNews(viewer)
    const isPosted = referShopPostCount > 0
    const question = isPosted
      ? `该视频已经发布${referShopPostCount}条相册动态，可在线分享给客户查看！`
      : '该视频未发布相册动态，发布后可在线分享给客户，在线查看浏览体验更好！'
    const buttons = ['取消', isPosted ? '分享动态' : '发布动态'] as const
    // With a count of 2 the confirm button leads to those posts; with 0 it leads to the form for a
    // new one.
    if (await showConfirm(question, { buttons })) await (isPosted ? goToAlbumNews : release)(viewer)
  }

  function editVideo(viewer: Viewer) {
    viewer.close()
    return go('eventmenu.brdShopPhotoAlbumGalleryVideoEdit', { video: item })
  }

  const remove: ViewerAction['run'] = async (viewer, viewed) => {
    const buttons = ['取消', '确认删除'] as const
    if (!(await showConfirm('确认删除内容？', { buttons, danger: true }))) return
    await withSpinner(deleteMediaList([id]))
    // Reached only once the deletion has gone through, so a failed request leaves the item in the
    // viewer.
    viewer.remove(viewed)
    markStale('albumMedia')
    toastShow('删除成功！', { duration: 'short' })
  }

  const changes = [
    isVideo
      ? { text: '编辑', icon: 'edit', run: editVideo }
      : { text: '发布动态', icon: 'guide-o', run: release },
    { text: '删除', icon: 'delete-o', run: remove },
  ]
  return [
    { text: `商品 ${referGoodsCount ?? ''}`, icon: 'bag-o', run: showGoods },
    { text: `动态 ${referShopPostCount ?? ''}`, icon: 'photo-o', run: goToAlbumNews },
    isVideo ? { ...SHARE_PICTURE, run: shareVideo } : SHARE_PICTURE,
    ...(getUserAccResource('goodsManEdit') ? changes : []),
  ]
}

/** Pages through one day. A row that came without a media id can only be looked at. */
export function viewDay(day: AlbumMedia[], tapped: AlbumMedia, onlyShow: boolean) {
  // A video carries its address in videoUrl and an empty url, since the row's url is the video
  // itself and not a cover.
  const items = day.map((item) => ({
    ...(item.type === 'video'
      ? { url: '', videoUrl: item.url, name: item.name }
      : { url: item.url }),
    actions: onlyShow || !item.id ? undefined : actionsOf(item, item.id),
  }))
  // The start position is found by object identity, so the tapped item must come from this same
  // array and not be a copy.
  return viewPictures({ items, index: day.indexOf(tapped), onlyShow })
}
