import { offered, whileHere } from '@/foundation/platform'
import { offerToOpenCard } from './memberCard/claimPage'
import { getMemberCardInfo } from './memberCard/api'
import { isCardOpen } from './rules/memberCard'

/** The ways to hand the shop's member card to clients, which the marketing room brings. */
export interface MemberCardSharing {
  openCardSharing(): Promise<unknown>
}

/** A card that is not open cannot be taken, so the user is led to opening it. */
export async function shareMemberCard(): Promise<void> {
  const info = await whileHere(getMemberCardInfo())
  if (info && !isCardOpen(info)) return offerToOpenCard()
  await (await offered('memberCardSharing')[0]?.())?.openCardSharing()
}
