import { go, mayOpen, withSpinner } from '@/foundation/platform'
import { unitedConfirmPopup } from '@/foundation/services/sharing/officialAccount'
import { isCardOpen } from '../rules/memberCard'
import { getMemberCardInfo } from './api'

/** Says that the shop's member card has to be opened first, and leads there who may do that. */
export async function offerToOpenCard(): Promise<void> {
  const opensIt = await unitedConfirmPopup({
    title: '无法发卡',
    desc: '需要开启会员卡功能才能发卡',
    confirmText: '去开启',
  })
  if (!opensIt) return
  if (mayOpen('eventmenu.memberCard')) return void (await go('eventmenu.memberCard'))
  await unitedConfirmPopup({
    desc: '需要先开启会员卡才能发放，您的账号无权限开启会员卡',
    confirmText: '确定',
  })
}

/** The page whose code customers scan to take the card. `leave` runs before it opens. */
export async function openClaimPage(leave?: () => unknown): Promise<void> {
  const info = await withSpinner(getMemberCardInfo())
  if (!info) return
  if (!isCardOpen(info)) return offerToOpenCard()
  await leave?.()
  await go('eventmenu.receiveMembershipCard')
}
