/*
 * Asks for an uploaded video again and again until it has left the transcoding state, and hands it
 * to `onReady` if its state is then normal. Each call takes a new number from `latest`; a loop
 * with an older number ends without touching `transcoding`, which belongs to its successor.
 */
import { onScopeDispose, ref } from 'vue'
import { unlessFailed } from '@/foundation/core/http'
import { sleep } from '@/foundation/core/time/clock'
import { VideoState } from '@/foundation/services/video/playVideo'
import { getVideoByOssVideoId } from '../api'
import type { VideoRecord } from '../types'

const POLL_MS = 600

/** Follows the latest upload until it is transcoded, and no longer than its editor lives. */
export function useTranscoding(onReady: (video: VideoRecord) => unknown) {
  const transcoding = ref(false)
  let latest = 0
  onScopeDispose(() => latest++)

  async function checkVideoStatus(ossVideoId: string): Promise<void> {
    const attempt = ++latest
    transcoding.value = true
    while (attempt === latest) {
      // Wrapped, so that a failed request differs from an answer without a video, which counts as
      // still transcoding.
      const answer = await unlessFailed(
        getVideoByOssVideoId(ossVideoId).then((video) => ({ video })),
      )
      if (attempt !== latest) return
      const state = answer && (answer.video ? answer.video.videoState : VideoState.transcoding)
      if (state !== VideoState.transcoding) {
        transcoding.value = false
        if (answer?.video && state === VideoState.normal) onReady(answer.video)
        return
      }
      await sleep(POLL_MS)
    }
  }

  return { transcoding, checkVideoStatus }
}
