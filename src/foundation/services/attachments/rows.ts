import type { Sent } from '@/foundation/core/http/sent'
import type { AttachedPicture } from './types'

/** An attached picture as a reply has it: its address stands under either name. */
export type AttachedRow = AttachedPicture & { url: string }

export const toAttachedPicture = ({ imgId, url, imgUrl }: Sent<AttachedRow>): AttachedPicture => ({
  imgId: imgId ?? 0,
  imgUrl: url || imgUrl || '',
})
