/*
 * Keeps the picture lists of a goods item in step with the back end while it is being edited. Two
 * factories put the same set of getters and setters over different places in the draft, so adding,
 * removing and sorting work alike on a SKU's list and on the main one. Adding, removing, sorting
 * and choosing a default send their request first and change the draft after the answer. The
 * version that comes back then goes through `follow`, so that a later save carries the current
 * one.
 */
import { albumForGoods } from '@/domain/goods/albumForGoods'
import { chooseFromHistory, sortPictures } from '@/domain/goods/pickers/pictures'
import { pauseInSession } from '@/foundation/core/http'
import { isShowScannerMode } from '@/foundation/plugins/deviceFacts'
import { markStale, toastShow, withSpinner } from '@/foundation/platform'
import { addPictures, type LibraryPicture, viewPictures } from '@/foundation/services'
import { showActions } from '@/foundation/widgets'
import {
  deletePicture,
  type PictureOwner,
  relatePicture,
  setDefaultPicture,
  setPictureOrder,
} from '../commodityApi'
import type { CommodityDraft, SkuEntry } from '../rules/commodityDraft'
import type { CommodityPicture } from '../types'

/**
 * Counts for one list, not for the goods item as a whole: with 7 pictures in a SKU's list,
 * `roomIn` gives 2, however full the others are.
 */
export const GoodsImgMaxLength = 9
/**
 * Waited between two requests that relate a picture. Nine new pictures take eight pauses, 2800 ms
 * in all.
 */
const PAUSE_MS = 350

/** The pictures of one SKU, or the main ones of goods with specs. The shop has each change at once. */
export interface CommodityAlbum {
  /**
   * Tells the back end which list is meant: a SKU's owner carries a `commodityId`, the main one
   * has just the `spuId`. `upload` branches on the same difference.
   */
  owner: PictureOwner
  /**
   * A function, because `change` puts a new array into the draft. Read it again after an await
   * instead of keeping the result.
   */
  pictures: () => CommodityPicture[]
  /**
   * Replaces the whole list in the draft and sends nothing.
   */
  change: (pictures: CommodityPicture[]) => void
  /**
   * The address of the default picture, not its id; empty when there is none. Pictures are
   * compared with it by `url`.
   */
  defaultPic: () => string
  /** Takes over what the back end answers to a change. */
  follow: (change: { defaultPic?: string; version?: number }) => void
  /** Which commodity the requests name that need one. */
  commodityId: number
  /** Every list of the same goods item, this one too. */
  all: () => CommodityAlbum[]
}

/**
 * Makes new album objects at each call, so compare them by content and not by identity. They hold
 * no state of their own: a change through one shows in another over the same SKU. `all` has to
 * stay a function, since building the lists at once would recurse without end.
 */
const albumsOf = (draft: CommodityDraft) => [
  mainAlbum(draft),
  ...draft.skus.map((sku) => skuAlbum(draft, sku)),
]

export function skuAlbum(draft: CommodityDraft, sku: SkuEntry): CommodityAlbum {
  return {
    all: () => albumsOf(draft),
    owner: { spuId: draft.commodityVO.spuId ?? undefined, commodityId: sku.commodityId },
    commodityId: sku.commodityId,
    pictures: () => sku.imgList,
    change: (pictures) => (sku.imgList = pictures),
    defaultPic: () => sku.defaultPic,
    // A field that is missing or undefined keeps the SKU's present value. An empty `defaultPic` is
    // a value and clears the default.
    follow({ defaultPic = sku.defaultPic, version = sku.optimisticLockVersion ?? undefined }) {
      sku.defaultPic = defaultPic
      sku.optimisticLockVersion = version
    },
  }
}

export function mainAlbum(draft: CommodityDraft): CommodityAlbum {
  const { commodityVO, skus } = draft
  // The main list has no version of its own. The one answered for it goes to the SKU with the id
  // of `commodityVO`, or else to the first SKU; without SKUs it is dropped.
  const first = skus.find(({ commodityId }) => commodityId === commodityVO.id) ?? skus[0]
  return {
    all: () => albumsOf(draft),
    owner: { spuId: commodityVO.spuId ?? undefined },
    commodityId: commodityVO.id,
    pictures: () => draft.mainPictures,
    change: (pictures) => (draft.mainPictures = pictures),
    defaultPic: () => commodityVO.defaultPic ?? '',
    follow({ defaultPic = commodityVO.defaultPic ?? '', version }) {
      commodityVO.defaultPic = defaultPic
      if (first && version !== undefined) first.optimisticLockVersion = version
    },
  }
}

const roomIn = (album: CommodityAlbum) => GoodsImgMaxLength - album.pictures().length

/**
 * Does nothing for a missing picture or one without an address, so callers may pass the first
 * picture of an empty list. If the request fails, the draft keeps its former default.
 */
async function setPreview(album: CommodityAlbum, picture?: CommodityPicture): Promise<void> {
  if (!picture?.url) return
  const version = await setDefaultPicture(album.owner, picture)
  album.follow({ defaultPic: picture.url, version })
}

/** One after another. Those related before a refusal stay. */
async function addToAlbum(album: CommodityAlbum, pictures: readonly LibraryPicture[]) {
  const known = new Set(album.pictures().map(({ imgId }) => imgId))
  // Known pictures are dropped before the cut, so they take up no room. With 8 pictures in the
  // list, choosing one known and two new ones adds the first new one.
  const added = pictures.filter(({ id }) => !known.has(id)).slice(0, roomIn(album))
  let failure: unknown
  for (const [position, { id: imgId, url, name = '' }] of added.entries()) {
    if (position > 0) await pauseInSession(PAUSE_MS)
    const { id, imgUrl } = await relatePicture(album.owner, imgId)
    // The list is read again after the request, so that changes made during the wait are kept. The
    // back end's address wins over the library's.
    album.change([...album.pictures(), { id, imgId, url: imgUrl || url, name }])
    // A default is set for the first picture of an empty list, when there is none, and again after
    // a failed try. The next success resets `failure` to undefined.
    if (album.pictures().length === 1 || !album.defaultPic() || failure) {
      // Without a default picture the others still come, and the next one tries again.
      failure = await setPreview(album, album.pictures()[0]).catch((error: unknown) => error)
    }
  }
  // Reached after the loop, so a failed default costs none of the pictures. A failing
  // `relatePicture`, in contrast, ends the loop at once.
  if (failure) throw failure
}

async function remove(album: CommodityAlbum, picture: CommodityPicture): Promise<void> {
  // Read before the deletion, because `follow` clears the default further down.
  const isDefault = picture.url === album.defaultPic()
  const version = await deletePicture(
    picture.id,
    album.commodityId,
    isDefault ? picture.url : undefined,
  )
  // Compares the id of the relation, not `imgId`. The list must shrink before `setPreview`, which
  // would otherwise pick the deleted picture again when it stood first.
  album.change(album.pictures().filter(({ id }) => id !== picture.id))
  album.follow({ version, ...(isDefault && { defaultPic: '' }) })
  if (isDefault) await setPreview(album, album.pictures()[0])
}

/** A picture that has left the library has left the other lists of these goods too. */
async function forget({ all }: CommodityAlbum, imgId: number): Promise<void> {
  markStale('shopGoods')
  const isGone = (picture: CommodityPicture) => picture.imgId === imgId
  const holders = all().filter((album) => album.pictures().some(isGone))
  // Must be worked out while the lists still hold the picture; once it is filtered out, `find` has
  // nothing to compare. The draft is then cleaned in full before the first request, so a failing
  // `setPreview` leaves no trace of the lost picture.
  const withoutDefault = holders.filter(
    (album) => album.pictures().find(isGone)?.url === album.defaultPic(),
  )
  for (const album of holders) album.change(album.pictures().filter((each) => !isGone(each)))
  for (const album of withoutDefault) album.follow({ defaultPic: '' })
  for (const album of withoutDefault) await setPreview(album, album.pictures()[0])
}

/**
 * `max` is worked out when the function is called, so it follows the room left at that moment.
 */
async function upload(album: CommodityAlbum, source: 'camera' | 'album', max = roomIn(album)) {
  const { commodityId: goodsId } = album.owner
  const purpose = goodsId ? { module: 'commodityAlbumRemote', goodsId } : { module: 'goodsAlbum' }
  const pictures = await addPictures({ ...purpose, source, max })
  await withSpinner(addToAlbum(album, pictures))
}

export function choosePhoto(album: CommodityAlbum) {
  if (roomIn(album) <= 0) return toastShow('已达图片数量上限,无法上传更多图片')
  // Taken when the sheet opens; pictures without an `imgId` are left out. `addToAlbum` checks
  // again against the list as it is by then.
  const usedIds = album.pictures().flatMap(({ imgId }) => imgId ?? [])
  async function choosePhotoFromAlbum() {
    const options = { picturesOnly: true, usedIds }
    // Without an album, or when the choice is called off, an empty list goes on and no picture is
    // related.
    const chosen = await (await albumForGoods())?.choose(roomIn(album), options)
    await withSpinner(addToAlbum(album, chosen?.pictures ?? []))
  }
  async function getHistoryImgs() {
    const pictures = await chooseFromHistory({
      usedIds,
      max: roomIn(album),
      // Runs while the history is open and may shrink this list, which is why `addToAlbum` reads
      // it afresh.
      onDeleted: (imgId) => forget(album, imgId),
    })
    await withSpinner(addToAlbum(album, pictures ?? []))
  }
  const isPhone = !isShowScannerMode()
  return showActions(
    [
      isPhone && {
        text: '商品云相册图库',
        note: '云端图库管理,员工实时共享',
        run: choosePhotoFromAlbum,
      },
      isPhone && { text: '拍 照', run: () => upload(album, 'camera') },
      { text: '从相册选择单张', run: () => upload(album, 'album', 1) },
      { text: '从相册中选择多张', run: () => upload(album, 'album') },
      isPhone && { text: '历史图片', run: getHistoryImgs },
    ],
    { title: '添加图片' },
  )
}

async function sort(album: CommodityAlbum): Promise<void> {
  const items = album.pictures().map((picture) => ({
    ...picture,
    type: picture.url === album.defaultPic() ? (1 as const) : undefined,
  }))
  const sorted = await sortPictures({ pictures: items })
  if (!sorted) return
  // Takes the order from the answer but the objects from the album, so the `type` mark stays out
  // of the draft. A picture that has left the list meanwhile is skipped.
  const pictures = sorted.flatMap(({ id }) => album.pictures().filter((item) => item.id === id))
  // Comes before `change`, so a refused order leaves the draft as it was.
  await withSpinner(setPictureOrder(pictures))
  album.change(pictures)
}

/**
 * `indexOf` compares by identity: `picture` must be the very object in the list, since a copy
 * gives -1.
 */
export const showPicture = (album: CommodityAlbum, picture: CommodityPicture) =>
  viewPictures({
    items: album.pictures().map(({ url }) => ({ url })),
    index: album.pictures().indexOf(picture),
  })

export const offerActions = (album: CommodityAlbum, picture: CommodityPicture) =>
  showActions([
    { text: '查看大图', run: () => showPicture(album, picture) },
    picture.url !== album.defaultPic() && {
      text: '设为主图',
      run: () => withSpinner(setPreview(album, picture)),
    },
    album.pictures().length > 1 && { text: '图片排序', run: () => sort(album) },
    { text: '移除', run: () => withSpinner(remove(album, picture)) },
  ])

/** Answers the addresses of pictures for the description. */
export async function choosePhotoWithHistory(): Promise<string[]> {
  let pictures: LibraryPicture[] = []
  // Answers a handler for the sheet. The result travels through `pictures` in the closure, so
  // `showActions` must not settle before the handler has finished.
  const take = (source: 'camera' | 'album', max?: number) => async () => {
    pictures = await addPictures({ module: 'goodsDesc', source, max })
  }
  await showActions(
    [
      !isShowScannerMode() && { text: '拍 照', run: take('camera') },
      { text: '从相册选择单张', run: take('album', 1) },
      { text: '从相册中选择多张', run: take('album') },
      {
        text: '历史图片',
        run: async () =>
          void (pictures =
            (await chooseFromHistory({ usedIds: [], max: GoodsImgMaxLength })) ?? []),
      },
    ],
    { title: '添加图片' },
  )
  // Empty when nothing was chosen.
  return pictures.map(({ url }) => url)
}
