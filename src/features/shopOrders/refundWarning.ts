import { leftOrZero } from '@/foundation/core/numbers/exact'
import { ORDER_STATE } from '@/domain/documents/types'
import { getOrder } from '@/features/sales/api'
import { unlessFailed } from '@/foundation/core/http'
import { lbMoney } from '@/foundation/core/numbers/money'
import { getShopOrder } from './api'

async function findWarning(ordersSn: string): Promise<string> {
  const { tradeSn, wholesaleOrdersSn, totalAmount = 0 } = await getShopOrder(ordersSn)
  if (!tradeSn || !wholesaleOrdersSn) return ''
  const { order } = await getOrder(wholesaleOrdersSn, 1, { isOnlyShown: true })
  if (order.clientId || order.state === ORDER_STATE.draft) return ''
  const handedBack = leftOrZero(totalAmount, order.alreadyPaid ?? totalAmount)
  if (handedBack === 0) return ''
  return `\n销售单实收比买家已付少 ${lbMoney(handedBack)}。这笔钱如已退还买家，请先向她收回：在线退款会全额退回 ${lbMoney(totalAmount)}。`
}

/**
 * A walk-in was handed back what her order came to less when it was sold or corrected. A refund online
 * gives back all that she has paid, so whoever is asked about it is told. Nothing is added otherwise.
 */
export const getRefundWarning = async (ordersSn: string) =>
  (await unlessFailed(findWarning(ordersSn))) ?? ''
