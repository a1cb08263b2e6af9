import type { MemberCardInfo } from '../memberCard/types'

/** Whether clients can take the shop's card. Only a clear no closes one that is there. */
export const isCardOpen = ({ card }: MemberCardInfo) => !!card && card.status !== 0
