/** The ways to share that can be kept for the share button. 0 opens the window with all of them. */
export const SHARE_KIND = {
  choose: 0,
  wechatPicture: 1,
  wechatCard: 2,
  weComPicture: 3,
  weComCard: 4,
  savePicture: 5,
} as const

export type ShareKind = (typeof SHARE_KIND)[keyof typeof SHARE_KIND]
export type PictureKind = 1 | 3 | 5

export const KIND_LABELS: Record<ShareKind, string> = {
  0: '分享单据',
  1: '微信图片',
  2: '微信小程序',
  3: '企微图片',
  4: '企微小程序',
  5: '保存图片',
}

/** The kept kind as the phone has stored it. Saving a picture cannot be kept. */
export function readKeptKind(stored?: string): ShareKind {
  const kind = Number(stored)
  return kind === 1 || kind === 2 || kind === 3 || kind === 4 ? kind : SHARE_KIND.choose
}

/** What a choice in the window leaves for the next time: nothing without the tick. */
export const keptAfter = (kind: ShareKind, isTicked: boolean): ShareKind | undefined =>
  isTicked && kind !== SHARE_KIND.savePicture ? kind : undefined

const MOST_LINES = 400

/** Whether the window offers the order's card in place of a picture that nobody could read. */
export const isTooLongFor = (kind: ShareKind, lineCount: number): boolean =>
  (kind === SHARE_KIND.wechatPicture || kind === SHARE_KIND.weComPicture) && lineCount > MOST_LINES
