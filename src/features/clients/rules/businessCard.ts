import { versionCompare } from '@/foundation/core/text/versions'
import type { UserCard } from '../card/types'

export const MAX_CARD_PICTURES = 3
const MAX_COMPANY_NAME = 30

/** The first thing that keeps the card from being saved. */
export function findCardFault(card: UserCard): string | undefined {
  if (!card.companyName.trim()) return '公司名称不能为空'
  if (card.companyName.length > MAX_COMPANY_NAME) return '公司名称不能超过30个字符'
  if (!card.userName.trim()) return '姓名不能为空'
  if (!card.cellphone.trim()) return '手机号不能为空'
  if (!card.provinceId) return '省市区不能为空'
  if (!card.address.trim()) return '详细地址不能为空'
  return card.profile.trim() ? undefined : '简介不能为空'
}

/** Only the "-" after the area code goes: a second one stands before an extension. */
export const cardAsSaved = (card: UserCard, defaultLogo: string): UserCard => ({
  ...card,
  companyLogo: card.companyLogo || defaultLogo,
  telephone: card.telephone?.replace('-', ''),
})

/** The ids of the stored pictures that `card` no longer has. */
export const picturesLeftOut = (stored: UserCard, card: UserCard) =>
  stored.subsidiaryList.flatMap(({ id }) =>
    id === undefined || card.subsidiaryList.some((picture) => picture.id === id) ? [] : id,
  )

export const withoutPictures = (card: UserCard, ids: number[]): UserCard => ({
  ...card,
  subsidiaryList: card.subsidiaryList.filter(({ id }) => id === undefined || !ids.includes(id)),
})

/** A company's own mini program has codes for cards in the releases after 1.8.2. */
export const hasCardCodes = (released?: string) =>
  !!released &&
  versionCompare(released.replace('vzel.', '').replace('vnor.', ''), '1.8.2', true) > 0

export const cardPagePath = ({ cid, id, userId }: UserCard, origin: 'preview' | 'share') =>
  `pages/businessCard/index/index?cid=${cid}&cardId=${id}&salerId=${userId}&origin=${origin}`
