import { sum } from '@/foundation/core/numbers/exact'
import { type CombinedPay, totalPaid } from './payments'
import { LIMITALREADYPAIDNEW } from './totals'

export interface OrderBasics {
  depotId?: number
  lineCount: number
  /** Empty for the anonymous client. */
  clientName: string
  clientBanlance: number
  payments: readonly CombinedPay[]
  totalInvoiceAmount: number
}

export function missingPart({ depotId, lineCount }: Pick<OrderBasics, 'depotId' | 'lineCount'>) {
  if (!depotId) return '请选择仓库！'
  return lineCount === 0 ? '请选择商品！' : undefined
}

/** The first thing that keeps an order from being saved at all, if any. */
export function checkBasicIsEmpty(order: OrderBasics): string | undefined {
  const { payments } = order
  const alreadyPaid = payments[0]?.amount ?? 0
  const missing = missingPart(order)
  if (missing) return missing
  if (payments.some(({ amount, accountId }) => amount > 0 && !accountId)) return '结算账户不能为空'
  if (payments.some(({ amount, type }) => type !== 'cash' && amount <= 0)) {
    return '在线支付金额必须大于0'
  }
  if (!order.clientName && totalPaid(payments) !== order.totalInvoiceAmount) {
    return '匿名客户实收合计应等于单据合计'
  }
  if (alreadyPaid > LIMITALREADYPAIDNEW) return '输入金额超出限制'
  if (sum([order.clientBanlance, alreadyPaid]).gt(LIMITALREADYPAIDNEW)) {
    return `输入金额与已有欠款累计不能超过${LIMITALREADYPAIDNEW}！`
  }
  return undefined
}

/** An order that adds nothing to the debt passes, however much the client owes already. */
export function passesDebtLimit(debt: { banlance: number; added: number; limit?: number }) {
  const { banlance, added, limit } = debt
  return limit !== undefined && added > 0 && sum([banlance, added]).gt(limit)
}
