import { defineWindow } from '@/foundation/platform'

/** Pictures that were uploaded before. There the user can also delete them from the library. */
export const chooseFromHistory = defineWindow(
  () => import('../goodsEdit/pictures/PictureHistoryWindow.vue'),
)

/** Answers the pictures in their new order. */
export const sortPictures = defineWindow(
  () => import('../goodsEdit/pictures/SortPicturesWindow.vue'),
)
