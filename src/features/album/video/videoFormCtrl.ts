/*
 * Holds one `video` record that typing, uploads, polling and cover choice change, and that a save
 * sends whole. An upload replaces the record and, where the policy follows it, starts the polling
 * that replaces it again on success; the name and a cover chosen by the user survive both. The
 * policy also picks the upload site, names what blocks a save and says whether the screen closes
 * after it.
 */
import { computed, ref } from 'vue'
import { ServerConfig } from '@/foundation/core/serverConfig'
import {
  keyboardHide,
  markStale,
  showAlert,
  toastShow,
  useSave,
  useScreen,
} from '@/foundation/platform'
import { addPictures } from '@/foundation/services'
import { openVideoPlayer, VideoState } from '@/foundation/services/video/playVideo'
import { useUnsavedGuard } from '@/foundation/widgets'
import { getVideo, saveOrUpdateVideo } from '../api'
import type { VideoRecord } from '../types'
import type { VideoPolicy } from './policies'
import { goVideoUpload } from './uploadPage'
import { useTranscoding } from './useTranscoding'

export const MAX_NAME_LENGTH = 20

const NEW_VIDEO: VideoRecord = { name: '', ossVideoId: '', titleImgUrl: '', type: 1, state: 0 }

export interface VideoFormProps {
  policy: VideoPolicy
  /** Without one, a video is to be uploaded. */
  stored?: VideoRecord
  /** The saved video goes straight into a post, so it must be playable. */
  isGoToAblum?: boolean
  onSaved?: (video: VideoRecord) => unknown
}

export function useVideoForm({ policy, stored, isGoToAblum, onSaved }: VideoFormProps) {
  const { back } = useScreen()
  // A copy, so that edits reach neither the caller's record nor the shared `NEW_VIDEO`.
  const video = ref({ ...(stored ?? NEW_VIDEO) })
  const videoFileName = ref('')
  /** By the user. Otherwise each video shows the cover that the video service has made of it. */
  let chosenCover = ''
  const { markSaved } = useUnsavedGuard(() => video.value)
  const { saving, run } = useSave()

  const { transcoding, checkVideoStatus } = useTranscoding((ready) => {
    // Read when the video is ready, so a name typed during transcoding is kept.
    const { name } = video.value
    video.value = { ...ready, name, titleImgUrl: chosenCover || ready.titleImgUrl }
  })

  /** Another file is another video, whatever the editor held before. */
  function setVideoName(ossVideoId: string, fileName: string) {
    const { name } = video.value
    video.value = { ...NEW_VIDEO, name, titleImgUrl: chosenCover, ossVideoId }
    videoFileName.value = fileName
    if (!policy.followsUpload) return
    // Fills an empty name only: `holiday-in-the-mountains.mp4` becomes `holiday-in-the-mount`, its
    // first 20 characters.
    video.value.name ||= fileName.slice(0, MAX_NAME_LENGTH)
    void checkVideoStatus(ossVideoId)
  }

  async function choosePhoto() {
    keyboardHide()
    const [cover] = await addPictures({ module: 'videoCover', max: 1, albumText: '从相册选择单张' })
    if (cover) video.value.titleImgUrl = chosenCover = cover.url
  }

  function saveVideo() {
    // Transcoding is named first, because the cover that the policy may miss can still come with
    // its result.
    const problem = transcoding.value ? '视频正在转码中，请稍等' : policy.lacks(video.value)
    if (problem) return toastShow(problem)
    return run(async (ticket) => {
      const saved = await saveOrUpdateVideo(video.value, ticket)
      video.value = { ...saved }
      chosenCover = ''
      markSaved()
      markStale('albumMedia')
      markStale('albumPosts')
      toastShow('已保存', { duration: 'short' })
      // The record is stored by now, but the editor stays open and `onSaved` is not called.
      if (isGoToAblum && saved.videoState === VideoState.transcoding) {
        return showAlert('视频正在转码中，请稍等...', { button: '我知道了' })
      }
      if (policy.leavesAfterSave) await back()
      await onSaved?.(saved)
    })
  }

  const upload = () => goVideoUpload(ServerConfig[policy.site], setVideoName)

  async function play() {
    const tapped = await openVideoPlayer({
      video: video.value,
      buttons: stored ? undefined : { custom: { name: '更换' } },
      reread: ({ id = 0 }) => getVideo(id),
    })
    if (tapped) await upload()
  }

  const fileText = computed(() => (transcoding.value ? '视频转码中…' : videoFileName.value))
  return { video, fileText, saving, upload, play, choosePhoto, saveVideo }
}
