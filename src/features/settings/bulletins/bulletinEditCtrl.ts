/*
 * Drives the screen on which one bulletin is written, published or deleted. Edits go into
 * `bulletin`, while `opened` keeps the state they started from. A save reads the store again,
 * joins that with both, sends the result and makes the reply the new starting point. Saving and
 * deleting both end by marking the bulletin list stale.
 */
import { computed, ref, watch } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { device } from '@/foundation/core/device'
import { StatusCode } from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import {
  defineWindow,
  keepBoth,
  markStale,
  showAlert,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { useForm, useUnsavedGuard } from '@/foundation/widgets'
import { deleteBulletin, getBulletin, sendBulletin, type SaveWay } from './api'
import { useBulletinPictures } from './bulletinPictures'
import type { Bulletin } from './types'

const showHistory = defineWindow(() => import('./PictureHistory.vue'))

export function useBulletinEdit() {
  // The screen tells its own problems: in a form that is never checked, the fields stay silent.
  useForm()
  const { params, back } = useScreen<'eventmenu.bulletinEdit'>()
  const { id } = params
  const mayEdit = getUserAccResource('bulletinEdit')
  const bulletin = ref<Bulletin>({ name: '', isPublished: 0 })
  let opened = bulletin.value
  // Passed as a function, because a new bulletin has no id until its first save. From then on
  // pictures are related at once.
  const pictures = useBulletinPictures(() => bulletin.value.id)
  const loaded = useLoad(async () =>
    id ? getBulletin(id) : { bulletin: bulletin.value, images: [] },
  )
  // Only unrelated pictures count as unsaved, since related ones are already on the back end.
  const { markSaved } = useUnsavedGuard(() => [
    bulletin.value.name,
    bulletin.value.content ?? '',
    pictures.unrelated(),
  ])
  const saves = useSave()
  const deletion = useSave()

  watch(loaded.data, (stored) => {
    if (!stored?.bulletin) return
    // A copy, because the form edits the stored object itself. Without it `opened` would change
    // along, and no edit could be told from the starting state.
    opened = { ...stored.bulletin }
    bulletin.value = stored.bulletin
    pictures.show(stored.images ?? [])
    markSaved()
  })

  /** A colleague may have changed the bulletin since it was opened. */
  async function toStore(edited: Bulletin) {
    // A bulletin without an id, or one no longer found, is sent as edited, with the pictures held
    // here.
    const stored = edited.id ? await withSpinner(getBulletin(edited.id)) : undefined
    return {
      whole: stored?.bulletin ? await keepBoth(stored.bulletin, opened, edited) : edited,
      images: stored?.images ? pictures.joinedWith(stored.images) : pictures.held,
    }
  }

  function saveBulletin(way: SaveWay) {
    if (!bulletin.value.name?.trim()) return toastShow('请填写标题！', { duration: 'short' })
    return saves.run(async (ticket) => {
      const isPublishing = way === 'publish'
      const buttons = ['取消', '确认'] as const
      // Declining leaves the run before anything is read or sent, so the form keeps its unsaved
      // state.
      if (isPublishing && !(await showConfirm('您确认要发布该公告？', { buttons }))) return
      const { whole, images } = await toStore(bulletin.value)
      const imgIds = images.map(({ imgId }) => imgId)
      const reply = await withSpinner(sendBulletin(way, whole, imgIds, ticket))
      if (reply.statusCode !== StatusCode.success) return showAlert(reply.content || '发布失败')
      // The reply is laid over what was sent, which is how a new bulletin can get its id. After
      // publishing, `isPublished` is set here whatever the reply says, and that ends `isEditable`.
      bulletin.value = {
        ...filled(whole, reply.object),
        ...(isPublishing && { isPublished: 1 }),
      }
      opened = { ...bulletin.value }
      // Notes these pictures as saved. One that a colleague removes later is then not sent again
      // by the next save.
      pictures.show(images)
      markSaved()
      markStale('bulletins')
      toastShow(isPublishing ? '发布成功' : '保存成功', { duration: 'short' })
    })
  }

  const remove = () =>
    deletion.run(async (ticket) => {
      const saved = bulletin.value.id
      const buttons = ['取消', device.isPhone ? '删除' : '确认'] as const
      // A bulletin that was never saved has no id, so there is nothing to delete.
      if (!saved || !(await showConfirm('您确认要删除该公告？', { buttons, danger: true }))) return
      await withSpinner(deleteBulletin(saved, ticket))
      // Must come before `back`, or the guard would still see the edits of a deleted bulletin as
      // unsaved.
      markSaved()
      markStale('bulletins')
      await showAlert('删除成功')
      await back()
    })

  return {
    loaded,
    bulletin,
    pictures,
    mayEdit,
    isEditable: computed(
      () => mayEdit && !!loaded.data.value?.bulletin && bulletin.value.isPublished !== 1,
    ),
    saveBulletin,
    remove,
    loadBulletinImgHistory: () => showHistory({ pictures }),
  }
}
