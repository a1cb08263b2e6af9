import { lbMoney } from '@/foundation/core/numbers/money'
import { markStale, showConfirm, toastShow, withSpinner } from '@/foundation/platform'
import { payDifference, totalPaid } from '../rules/payments'
import type { ReturnMoney } from '../rules/returnMoney'
import { differingAmount } from '../rules/differingAmount'
import { ORDER_STATE, type OrderState } from '../types'
import type { Opening } from './types'
import type { Payments } from './usePayments'

/** What a return comes to by its sale or purchase as that stands now. */
export interface SourceNow extends Pick<ReturnMoney, 'due' | 'paidOut'> {
  /** What has become of it, such as "已收清". */
  reason: string
  /** By then it was paid in full, or nothing tells. What a draft left open then was left on purpose. */
  wasPaidBy(time: number): boolean
  /** Some of it may have gone back already. Then only the user can tell what is right. */
  isDoubtful?: boolean
  /** The return follows it from then on. */
  take(): void
}

interface Source<Found> {
  name: '销售单' | '采购单'
  /** Nothing where there was no answer. The save goes on then. */
  found: Found | undefined
  moneyBy(found: Found): Promise<SourceNow>
}

/**
 * A return may stay open for days, as a draft too. The sale or purchase whose goods go back may have been
 * corrected, paid, refunded or revoked meanwhile. So it is read again before the return is completed, and
 * the user is asked where the return would come to something else by now.
 */
export async function confirmSource<Found extends { order: { state: OrderState } }>(
  { opening, paying }: { opening: Opening; paying: Payments },
  { name, found, moneyBy }: Source<Found>,
): Promise<boolean> {
  const { payments, toPay, verb, paidVerb } = paying
  const paidOut = paidVerb.value === '收' ? 0 : totalPaid(payments.value)
  if (!found) {
    if (paidOut > 0) toastShow(`没有查到原${name}，请核对退款金额`)
    return true
  }
  if (found.order.state !== ORDER_STATE.sold) {
    const [why, harm] =
      found.order.state === ORDER_STATE.revoked
        ? ['已撤销，商品和账款都已退回', '重复计算']
        : ['还是草稿，商品和账款都没有入账', '出错']
    const wrong = paidOut > 0 ? `库存和退款 ${lbMoney(paidOut)} ` : '库存'
    const question = `原${name}${why}。继续退货，${wrong}会${harm}，是否继续？`
    return showConfirm(question, { buttons: ['取消', '继续退货'], danger: true })
  }
  const { reason, wasPaidBy, isDoubtful, take, ...now } = await withSpinner(moneyBy(found))
  const shown = { due: verb.value === '收' ? -toPay.value : toPay.value, paidOut }
  const isStoredSince = wasPaidBy(opening.saved?.updateTime ?? 0)
  const differing = differingAmount(shown, now, isStoredSince || !paying.paysByItself())
  if (!differing) return true
  const { name: amount, is, shouldBe } = differing
  const right = shouldBe < 0 ? `应收 ${lbMoney(-shouldBe)}` : `${amount}应为 ${lbMoney(shouldBe)}`
  const amounts = isDoubtful
    ? `本单${amount} ${lbMoney(is)}，请确认没有重复退款。`
    : `本单${right}，现在是${shouldBe < 0 ? '应退' : ''} ${lbMoney(is)}，是否继续？`
  const question = `原${name}${reason}。${amounts}`
  if (await showConfirm(question, { buttons: ['取消', '继续退货'] })) return true
  if (isDoubtful) return false
  take()
  if (amount === '实退') payments.value = payDifference(payments.value, shouldBe)
  // What changed the money has changed the debt too.
  markStale('balances')
  return false
}
