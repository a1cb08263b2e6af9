/*
 * Builds the menus for adding to an album and for acting on one of its items. Whatever the source,
 * new pictures pass through `addToAlbum` and videos through `setVideo`, which also deal with the
 * back end's copy. Limits are read from the album anew at each step, since its list changes
 * between menu and answer.
 */
import { addPictures, type PictureSource, viewPictures } from '@/foundation/services'
import { openVideoPlayer, VideoState } from '@/foundation/services/video/playVideo'
import { toastShow, withSpinner } from '@/foundation/platform'
import { showActions } from '@/foundation/widgets'
import { albumForGoods } from '../../albumForGoods'
import { chooseFromHistory, sortPictures } from '../../pickers/pictures'
import {
  isVideo,
  MAX_PICTURES,
  picturesOf,
  toViewed,
  withoutItem,
} from '../../rules/draft/mediaList'
import type { MediaItem } from '../../types'
import type { GoodsEditor } from '../editor'
import {
  addToAlbum,
  type Album,
  looseAlbum,
  mainAlbum,
  saveSortGoodsImgsByGoodEdit,
  selPreview,
  setVideo,
} from './album'
import { uploadLog } from './uploadLog'

/**
 * Gives 0 for a full album, and less if the list is already over the limit, so callers test for
 * more than 0.
 */
export const roomIn = (album: Album) => MAX_PICTURES - picturesOf(album.media()).length

/** A picture that has left the library can no longer be saved with the goods. */
function forgetPicture(editor: GoodsEditor, imgId: number): void {
  // `draft.single` is searched even while specs are on, so the picture does not linger there
  // unseen.
  const skus = [editor.draft.single, ...editor.draft.selectedSpecList]
  for (const album of [mainAlbum(editor), ...skus.map(looseAlbum)]) {
    // Each list is searched for its own item, because the same picture can carry a different
    // relation `id` in each.
    const gone = album.media().find((item) => item.imgId === imgId)
    if (gone) album.change((media) => withoutItem(media, gone))
  }
}

async function choosePhotoFromAlbum(album: Album): Promise<void> {
  // This opens even when no room is left, as a video may still be chosen.
  const chosen = await (await albumForGoods())?.choose(roomIn(album))
  // The video is finished first, so the pictures are added to a list that already has it. If it
  // fails, the pictures are not added.
  if (chosen?.video) await withSpinner(setVideo(album, chosen.video))
  await withSpinner(addToAlbum(album, chosen?.pictures ?? []))
}

/** Without a video, one is uploaded. */
async function editVideo(album: Album, video?: MediaItem): Promise<void> {
  // The album changes only when the callback brings the saved video.
  await (await albumForGoods())?.editVideo(video, (saved) => setVideo(album, saved))
}

export function offerSources(editor: GoodsEditor, album: Album) {
  async function upload(source: PictureSource) {
    const observer = uploadLog(editor.logStep)
    const pictures = await addPictures({
      module: 'goodsAlbum',
      max: roomIn(album),
      source,
      observer,
    })
    await withSpinner(addToAlbum(album, pictures))
  }

  async function loadGoodsImgHistory() {
    // Items without an `imgId` drop out, since an empty array flattens to nothing: 5, undefined
    // and 8 become [5, 8].
    const pictures = await chooseFromHistory({
      usedIds: album.media().flatMap((item) => item.imgId ?? []),
      max: roomIn(album),
      // Deletions are reported apart from the picker's answer, so the draft drops the picture even
      // if nothing is chosen.
      onDeleted: (imgId) => forgetPicture(editor, imgId),
    })
    await withSpinner(addToAlbum(album, pictures ?? []))
  }

  // A full album keeps only the cloud album and the video upload on its menu.
  const hasRoom = roomIn(album) > 0
  const sources = [
    hasRoom && { text: '拍照', run: () => upload('camera') },
    hasRoom && { text: '从手机相册选择', run: () => upload('album') },
    { text: '从云相册选择', run: () => choosePhotoFromAlbum(album) },
    hasRoom && { text: '历史图片', run: loadGoodsImgHistory },
    { text: '上传视频', run: () => editVideo(album) },
  ]
  return showActions(sources, { title: '添加图片' })
}

function show({ draft }: GoodsEditor, album: Album, item: MediaItem) {
  if (isVideo(item)) {
    // A goods' video is saved only after its transcoding has finished.
    const video = { url: item.videoUrl, titleImgUrl: item.url, videoState: VideoState.normal }
    return openVideoPlayer({ video })
  }
  // The index is found by identity, so `item` must be the very object in the album's list.
  return viewPictures({
    items: album.media().map(toViewed),
    index: album.media().indexOf(item),
    goods: { name: draft.good.name, goodsSn: draft.single.goodsSn },
  })
}

async function sortAlbum(album: Album): Promise<void> {
  if (!album.stored) return toastShow('请先保存商品再进行图片排序')
  const sorted = await sortPictures({ pictures: picturesOf(album.media()) })
  // A sort that ends without an answer changes nothing.
  if (sorted) await saveSortGoodsImgsByGoodEdit(album, sorted)
}

/**
 * Removing changes the draft's list alone, whereas a new cover or order is also sent to the back
 * end where it holds the album.
 */
export function offerActions(editor: GoodsEditor, album: Album, item: MediaItem) {
  return showActions([
    { text: isVideo(item) ? '播放视频' : '查看大图', run: () => show(editor, album, item) },
    isVideo(item) && { text: '编辑视频', run: () => editVideo(album, item) },
    item.type !== 1 && { text: '设为主图', run: () => selPreview(album, item) },
    picturesOf(album.media()).length > 1 && {
      text: '图片排序',
      run: () => sortAlbum(album),
    },
    { text: '移除', run: () => album.change((media) => withoutItem(media, item)) },
  ])
}
