import { lbMoney } from '@/foundation/core/numbers/money'
import { showConfirm, toastShow, withSpinner } from '@/foundation/platform'
import { payDifference, totalPaid } from '../rules/payments'
import { ORDER_STATE, type OrderState } from '../types'
import type { Check } from './types'
import type { Payments } from './usePayments'

/** What a return may pay back as its source stands by now. */
export interface Payback {
  most: number
  /** Why it is no more, such as "还有 ¥20.00 未收". */
  reason: string
  /** The amounts of the return follow it from then on. Missing where it is in doubt. */
  take?(): void
}

interface Source<Found> {
  name: '销售单' | '采购单'
  /** Gives nothing where there is no answer. The save goes on then. */
  read(): Promise<Found | undefined>
  /** Gives nothing where all that is due may be paid back. */
  settle(found: Found): Promise<Payback | undefined>
}

/**
 * A return may stay open for days, as a draft too. The sale or purchase whose goods go back may have been
 * corrected, paid, refunded or revoked meanwhile, so what is about to be paid back is asked about.
 */
export const checkSource =
  <Found extends { order: { state: OrderState } }>(
    { payments }: Pick<Payments, 'payments'>,
    isPaidBack: () => boolean,
    { name, read, settle }: Source<Found>,
  ): Check =>
  async ({ isDraft }) => {
    if (isDraft) return true
    const found = await withSpinner(read())
    const paid = isPaidBack() ? totalPaid(payments.value) : 0
    if (!found) {
      if (paid > 0) toastShow(`没有查到原${name}，请核对退款金额`)
      return true
    }
    if (found.order.state === ORDER_STATE.revoked) {
      const countedTwice = paid > 0 ? `库存和退款 ${lbMoney(paid)} ` : '库存'
      const question = `原${name}已撤销，商品和账款都已退回。继续退货，${countedTwice}会重复计算，是否继续？`
      return showConfirm(question, { buttons: ['取消', '继续退货'], danger: true })
    }
    const payback = paid > 0 ? await withSpinner(settle(found)) : undefined
    if (!payback || paid <= payback.most) return true
    const amounts = payback.take
      ? `本单实退应为 ${lbMoney(payback.most)}，现在是 ${lbMoney(paid)}，是否继续？`
      : `本单还要退 ${lbMoney(paid)}，请确认没有重复退款。`
    const question = `原${name}${payback.reason}。${amounts}`
    if (await showConfirm(question, { buttons: ['取消', '继续退款'] })) return true
    if (!payback.take) return false
    payback.take()
    payments.value = payDifference(payments.value, payback.most)
    return false
  }
