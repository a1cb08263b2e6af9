/*
 * Plays, exchanges and unbinds the video of a shop goods item. The state is the caller's ref,
 * which the handlers here replace as a whole, and whether it holds an id decides what a tap
 * offers.
 */
import type { Ref } from 'vue'
import { getVideo } from '@/features/album/api'
import type { VideoRecord } from '@/features/album/types'
import {
  checkRight,
  go,
  showConfirm,
  toastShow,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { openVideoPlayer } from '@/foundation/services/video/playVideo'
import { showActions } from '@/foundation/widgets'
import { cancelGoodVideo } from '../commodityApi'

/** The one video of a shop goods item. An unbound one is an empty record. */
export function useGoodsVideo(
  video: Ref<Partial<VideoRecord>>,
  good: () => { goodsSn: string; name: string },
) {
  const goBrdGoodsVideoBind = () =>
    go('eventmenu.brdGoodsVideoBind', {
      good: good(),
      goodVideo: video.value,
      onBound: (bound) => void (video.value = bound),
    })

  async function unBindGoodVideo() {
    const { id: videoId } = video.value
    if (!videoId || !(await showConfirm('解绑后，店铺里不再展示这个视频。是否解绑？'))) return
    await withSpinner(cancelGoodVideo({ videoId, goodsSn: good().goodsSn }))
    // Without an id, the next tap leads to binding instead of the sheet.
    video.value = {}
    toastShow('已解绑', { duration: 'short' })
  }

  async function play() {
    const { id } = video.value
    const tapped = await openVideoPlayer({
      video: video.value,
      buttons: { custom: { name: '更换' } },
      // Uses the id from when the player was opened. A record read anew also goes into the ref, so
      // the screen shows it as well.
      reread: async () => {
        const fresh = id ? await whileHere(getVideo(id)) : undefined
        if (fresh) video.value = fresh
        return fresh
      },
    })
    // The player shows its button without regard to rights, so the right is checked here.
    if (tapped === 'custom' && checkRight('commodityManEdit')) await goBrdGoodsVideoBind()
  }

  const right = 'commodityManEdit' as const
  const openVideo = () =>
    video.value.id
      ? showActions(
          [
            { text: '播放视频', run: play },
            { text: '更换视频', right, run: goBrdGoodsVideoBind },
            { text: '解绑视频', right, danger: true, run: unBindGoodVideo },
          ],
          { title: video.value.name },
        )
      : checkRight(right) && goBrdGoodsVideoBind()

  return { openVideo }
}
