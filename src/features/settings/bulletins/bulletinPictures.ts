import { reactive, ref } from 'vue'
import { identified } from '@/foundation/core/http/identified'
import { withSpinner } from '@/foundation/platform'
import { addPictures } from '@/foundation/services'
import { relatePicture, unrelatePicture } from './api'
import type { BulletinPicture, HistoryPicture } from './types'

export const MAX_PICTURES = 5
const UNRELATED = -1

const isRelated = (picture: BulletinPicture): picture is BulletinPicture & { id: number } =>
  (picture.id ?? UNRELATED) !== UNRELATED

/** A saved bulletin's pictures are related and removed at once; a new one's go with its save. */
export function useBulletinPictures(bulletinId: () => number | undefined) {
  const held = ref<BulletinPicture[]>([])
  const find = (imgId?: number) => held.value.find((picture) => picture.imgId === imgId)

  function forget(imgId: number) {
    held.value = held.value.filter((picture) => picture.imgId !== imgId)
  }

  async function add(picture: HistoryPicture) {
    const { id: imgId, url, name } = identified(picture, 'id')
    const bulletin = bulletinId()
    const id = bulletin ? await withSpinner(relatePicture(bulletin, imgId)) : UNRELATED
    if (bulletin) saved.add(imgId)
    removed.delete(imgId)
    if (!find(imgId)) held.value.push({ id, imgId, url, name })
  }

  /** The back end holds them. Some may be without their relation, as an answer to a save names none. */
  const saved = new Set<number>()
  /** Removed here alone. */
  const removed = new Set<number>()

  async function remove(picture?: BulletinPicture) {
    if (!picture) return
    if (isRelated(picture)) await withSpinner(unrelatePicture(picture.id))
    else removed.add(picture.imgId)
    forget(picture.imgId)
  }

  async function choosePhoto() {
    const options = { module: 'bulletin', max: 1, maxMegabytes: 4, albumText: '从相册选择' }
    const [uploaded] = await addPictures(options)
    if (uploaded) await add(uploaded)
  }

  const unrelated = () => held.value.filter((picture) => !isRelated(picture))

  /** What a save leaves: colleagues too relate and remove the stored ones, one by one. */
  function joinedWith(stored: BulletinPicture[]): BulletinPicture[] {
    const kept = stored.filter(({ imgId }) => !removed.has(imgId))
    return [...kept, ...unrelated().filter(({ imgId }) => !saved.has(imgId))]
  }

  function show(pictures: BulletinPicture[]) {
    held.value = pictures
    removed.clear()
    saved.clear()
    for (const { imgId } of pictures) saved.add(imgId)
  }

  return reactive({ held, unrelated, joinedWith, show, find, forget, add, remove, choosePhoto })
}

export type BulletinPictures = ReturnType<typeof useBulletinPictures>
