import { defineWindow } from '@/foundation/platform'

/** Plays one video on the whole screen. */
export const openAiFullScreen = defineWindow(() => import('./SingleVideo.vue'))

/** Shows several, to be swiped through from the tapped one on. */
export const openFullScreenVideoList = defineWindow(() => import('./VideoList.vue'))
