/*
 * Runs the step in which pictures and a video are picked for a post. Media handed in by the caller
 * start the choice, and uploads and photos go through that same choice. `finishChoose` then gives
 * the result to the caller's `onChosen`, or without one replaces this screen with the post editor.
 */
import { defineWindow, go, toastShow, useScreen } from '@/foundation/platform'
import { showActions } from '@/foundation/widgets'
import { knownMedia, mediaOfPicture, useMediaChoice } from '../media/useMediaChoice'
import { MAX_POST_MEDIA } from '../rules/posts'
import type { HandedVideo, PostStart, VideoRecord } from '../types'

const openGoods = defineWindow(() => import('./PostGoodsWindow.vue'))

export function useRelease() {
  const { params, back, replace } = useScreen<'eventmenu.brdShopPhotoAlbumGalleryRelease'>()
  const { fromOtherImgsList = [], fromOtherVideoList = [], onChosen, share } = params
  const choice = useMediaChoice([
    ...fromOtherImgsList.map(mediaOfPicture),
    ...fromOtherVideoList.map(({ videoId, videoUrl }) =>
      knownMedia({ type: 'video', sourceId: videoId, url: videoUrl }),
    ),
  ])

  const beginPost = (start: PostStart) =>
    replace('eventmenu.brdShopPhotoAlbumGalleryEditDynamic', { ...start, share })

  // A video passed in wins over the chosen one. `takeVideo` relies on this to hand on its
  // `titleImgUrl`.
  async function finishChoose(videoList: HandedVideo | undefined = choice.video.value) {
    const imgsList = choice.pictures.value
    // The video takes one place: 8 pictures with a video pass, 9 with a video are refused.
    if (imgsList.length + (videoList ? 1 : 0) > MAX_POST_MEDIA) {
      return toastShow('最多选择9个图片/视频，请减少')
    }
    const start = { imgsList, videoList, fromType: 'choosePicFromRelese' } as const
    if (!onChosen) return beginPost(start)
    // This screen is left first, so `onChosen` runs with the caller back in view.
    await back()
    await onChosen(start)
  }

  function takeVideo({ id, url = '', titleImgUrl }: VideoRecord) {
    choice.selection.toggle(knownMedia({ type: 'video', sourceId: id, url }))
    return finishChoose({ videoId: id, url, titleImgUrl })
  }

  // With 3 pictures handed in and a video chosen, an upload may add 9 - 4 = 5 when there is
  // `onChosen`, and 9 - 3 = 6 for a new post.
  const takenPlaces = () => fromOtherImgsList.length + (onChosen && choice.video.value ? 1 : 0)

  const chooseUpload = () =>
    showActions([
      { text: '上传图片', run: () => choice.upload('album', MAX_POST_MEDIA - takenPlaces()) },
      {
        text: '上传视频',
        run: () =>
          go('eventmenu.brdShopPhotoAlbumGalleryVideoEdit', {
            isGoToAblum: true,
            onSaved: takeVideo,
          }),
      },
    ])

  async function startFromGoods() {
    const start = await openGoods()
    if (start) await beginPost(start)
  }

  return {
    startFromGoods,
    isNewPost: !onChosen,
    choice,
    goOnText: onChosen ? '确定' : '下一步',
    finishChoose,
    chooseUpload,
    takePhoto: () => choice.upload('camera', 1),
  }
}
