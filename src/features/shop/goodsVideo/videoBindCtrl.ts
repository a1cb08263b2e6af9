/*
 * Binds a video from the album to one goods item. The marked video is only a choice on the screen,
 * while the bound one follows what the server has accepted. The bind button and the player's
 * replace button both end in replaceWith, wrapped in run. Each change of the bound video is passed
 * to the opener through onBound.
 */
import { ref, shallowRef } from 'vue'
import { getVideo, getVideoPage } from '@/features/album/api'
import type { VideoRecord } from '@/features/album/types'
import { identified } from '@/foundation/core/http/identified'
import { toastShow, useSave, useScreen, whileHere, withSpinner } from '@/foundation/platform'
import { openVideoPlayer } from '@/foundation/services/video/playVideo'
import { usePagedList } from '@/foundation/widgets'
import { bindGoodVideo, cancelGoodVideo } from '../commodityApi'

export function useVideoBind() {
  const { good, goodVideo, onBound } = useScreen<'eventmenu.brdGoodsVideoBind'>().params
  const bound = shallowRef<Partial<VideoRecord>>(goodVideo)
  const markedId = ref(goodVideo.id)
  const list = usePagedList({ load: getVideoPage, key: ({ id }) => id })
  const { saving, run } = useSave()

  // A video without an id is never marked; without this test it would match the empty mark, as
  // both are undefined.
  const isMarked = ({ id }: VideoRecord) => !!id && id === markedId.value
  function selectVideos(video: VideoRecord) {
    // Choosing the marked video again clears the mark.
    markedId.value = isMarked(video) ? undefined : video.id
  }

  // Keeps this screen and its opener in step. An empty object means that no video is bound.
  function follow(video: Partial<VideoRecord>) {
    bound.value = video
    onBound(video)
  }

  /** The goods' present video makes room first. What happened is shown as far as it went. */
  async function replaceWith(video: VideoRecord) {
    const { goodsSn } = good
    const { id: videoId } = identified(video, 'id')
    if (!goodsSn) return toastShow('不存在要绑定的商品')
    // Kept aside because follow({}) below clears the bound id, while the last step must still know
    // whether there was an earlier video.
    const before = bound.value.id
    if (before) {
      await withSpinner(cancelGoodVideo({ videoId: before, goodsSn }))
      // Told at once, so that when the binding below fails, the opener already knows that the
      // goods have no video.
      follow({})
      toastShow('已解绑', { duration: 'short' })
    }
    try {
      await withSpinner(bindGoodVideo({ videoId, goodsSn }))
      follow({ ...video, state: 1 })
      toastShow('已绑定', { duration: 'short' })
    } finally {
      // After an unbinding two rows may have changed, so the list is loaded again, even when the
      // binding failed. Without an earlier video, a bound id can only come from a binding that
      // succeeded, and updating that one row is enough.
      if (before) await list.refresh()
      else if (bound.value.id) list.update(videoId, { state: 1 })
    }
  }

  const bindVideo = () =>
    run(async () => {
      // Searches the loaded rows, so a mark whose video is not among them counts as no choice.
      const marked = list.rows.value.find(isMarked)
      if (!marked) return toastShow('请选择要绑定的视频！', { position: 'center' })
      if (marked.id === bound.value.id) {
        return toastShow('商品已绑定该视频，请重新选择！', { position: 'center' })
      }
      await replaceWith(marked)
    })

  async function clickVideoPlayer(video: VideoRecord) {
    const { id } = video
    const tapped = await openVideoPlayer({
      video,
      buttons: { custom: { name: '更换' } },
      reread: async () => {
        const fresh = id ? await whileHere(getVideo(id)) : undefined
        // The row in the list gets the fresh data too, so it agrees with what the player shows.
        if (id && fresh) list.update(id, fresh)
        return fresh
      },
    })
    if (tapped !== 'custom') return
    markedId.value = id
    await run(() => replaceWith(video))
  }

  return { list, good, saving, isMarked, selectVideos, bindVideo, clickVideoPlayer }
}
