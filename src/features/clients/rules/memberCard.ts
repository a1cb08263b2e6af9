import type { MemberCardInfo } from '../memberCard/types'

/** Whether clients can take the shop's card. One that was never switched on has no `status`. */
export const isCardOpen = ({ card }: MemberCardInfo) => !!card?.status
