import { lbMoney } from '@/foundation/core/numbers/money'
import { showConfirm } from '@/foundation/platform'
import type { PartyKind } from './partyKind'

/**
 * For a save that rests on a balance which was read when its window or editor opened. It is read again
 * just before the save, and where it speaks against that, the user decides anew.
 */
export function confirmNewBalance(
  { texts, describeBalance }: PartyKind,
  balance: number,
  { effect, action }: { effect: string; action: string },
): Promise<boolean> {
  const { label, amount } = describeBalance(balance)
  const whose = label.includes(texts.noun) ? '' : `${texts.noun}的`
  return showConfirm(`${whose}${label}现为 ${lbMoney(amount)}，${effect}`, {
    buttons: ['返回核对', `继续${action}`],
  })
}
