import type { VideoRecord } from '../types'

/** How the album's form of the video editor and the goods' form differ. */
export interface VideoPolicy {
  /** The server of its usual upload page. */
  site: 'officialWebsite' | 'cvoServer'
  /** It names the video after its file, and waits until that is transcoded. */
  followsUpload: boolean
  /** What keeps the video from being saved. */
  lacks(video: VideoRecord): string | false
  leavesAfterSave: boolean
}

export const ALBUM_VIDEO: VideoPolicy = {
  site: 'officialWebsite',
  followsUpload: true,
  lacks: ({ titleImgUrl }) => !titleImgUrl && '请上传封面',
  leavesAfterSave: true,
}

export const GOODS_VIDEO: VideoPolicy = {
  site: 'cvoServer',
  followsUpload: false,
  lacks: ({ name }) => !name?.trim() && '请输入视频名称！',
  leavesAfterSave: false,
}
