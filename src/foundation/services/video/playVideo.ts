import { defineWindow, showChoice } from '@/foundation/platform'
import type { PlayerButtons } from './types'

export const VideoState = { normal: 1, transcoding: 2, gone: 3, blocked: 4 } as const

interface Video {
  id?: number
  url?: string
  titleImgUrl?: string
  /** The cover that the video service has made. */
  ossCoverUrl?: string
  videoState?: number
}

const NOT_FOUND = '未找到要播放的视频资源！'

const NOTICES: Record<number, string> = {
  [VideoState.normal]: NOT_FOUND,
  [VideoState.transcoding]: '视频正在转码中，请稍等...',
  [VideoState.gone]: '当前视频已不存在！',
  [VideoState.blocked]: '视频涉嫌违法违规，无法播放！',
}

const showPlayer = defineWindow(() => import('./VideoPlayer.vue'))

/** Plays a video, or says why not. Answers which of its `buttons` was tapped, if any. */
export async function openVideoPlayer(request: {
  video?: Video
  buttons?: PlayerButtons
  /** Reads a video that was being transcoded from its library again. */
  reread?: (video: Video) => Promise<Video | undefined>
}): Promise<keyof PlayerButtons | undefined> {
  const { video: known, buttons, reread } = request
  const video = known?.videoState === VideoState.transcoding && reread ? await reread(known) : known
  if (video?.videoState === VideoState.normal && video.url) {
    return showPlayer({ url: video.url, cover: video.titleImgUrl || video.ossCoverUrl, buttons })
  }
  const notice = video ? (NOTICES[video.videoState ?? 0] ?? '无法识别当前视频状态！') : NOT_FOUND
  await showChoice(notice, ['取消', '我知道了'])
  return undefined
}
