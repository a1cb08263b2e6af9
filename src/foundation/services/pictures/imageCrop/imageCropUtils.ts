import { defineWindow, toastShow } from '@/foundation/platform'
import type { Box } from './cropBox'

interface CropRequest {
  url?: string
  /** Where the box begins, in pixels of the shown picture. */
  options?: Partial<Box>
}

/** `status` 0 is a cancelled crop. `region` is "x1,x2,y1,y2" in the picture's own pixels. */
export type CropAnswer = { status: 1; url: string; region: string } | { status: 0 }

const openCropWindow = defineWindow(() => import('./CropWindow.vue'))

/** Lets the user mark the part of a picture that is to be recognised. */
export async function showCropPopup({ url, options }: CropRequest): Promise<CropAnswer> {
  toastShow('调整裁剪区域，可提升识别率。', { duration: 'short', position: 'center' })
  const region = url && (await openCropWindow({ url, options }))
  return url && region ? { status: 1, url, region } : { status: 0 }
}
