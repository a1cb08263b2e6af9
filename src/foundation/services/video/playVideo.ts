import { defineWindow, showChoice } from '@/foundation/platform'

export const VideoState = { normal: 1, transcoding: 2, gone: 3, blocked: 4 } as const

interface Video {
  id: number | string
  url?: string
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

/** Plays a video, or says why not. Answers whether its extra button, such as "更换", was tapped. */
export async function openVideoPlayer(request: {
  video?: Video
  button?: string
  /** Reads a video that was being transcoded from its library again. */
  reread?: (video: Video) => Promise<Video | undefined>
}): Promise<boolean> {
  const { video: known, button, reread } = request
  const video = known?.videoState === VideoState.transcoding && reread ? await reread(known) : known
  if (video?.videoState === VideoState.normal && video.url) {
    return (await showPlayer({ url: video.url, button })) ?? false
  }
  const notice = video ? (NOTICES[video.videoState ?? 0] ?? '无法识别当前视频状态！') : NOT_FOUND
  await showChoice(notice, ['取消', '我知道了'])
  return false
}
