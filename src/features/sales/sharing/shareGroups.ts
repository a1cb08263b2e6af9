import type { Way, WayGroup } from '@/foundation/services/sharing/sheet/ways'
import {
  KIND_LABELS,
  type PictureKind,
  SHARE_KIND,
  type ShareKind,
} from '../rules/sharing/shareKinds'

/** A tile of the share window. Those of a kind can be kept for the share button. */
export interface OrderWayTile extends Way {
  kind?: ShareKind
  hasGoodsPictures?: boolean
}

export type OrderWayGroup = WayGroup<OrderWayTile>

const ICONS: Record<PictureKind, string> = { 1: 'wechat', 3: 'friends-o', 5: 'photo-o' }
const PICTURE_KINDS = [SHARE_KIND.wechatPicture, SHARE_KIND.weComPicture, SHARE_KIND.savePicture]

/** The three ways of a picture. */
export const pictureWays = (
  share: (kind: PictureKind) => unknown,
  hasGoodsPictures = false,
): OrderWayTile[] =>
  PICTURE_KINDS.map((kind) => ({
    kind,
    hasGoodsPictures,
    text: KIND_LABELS[kind],
    icon: ICONS[kind],
    run: () => share(kind),
  }))
