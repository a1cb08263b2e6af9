import { computed } from 'vue'
import type { ShownDocument } from '@/domain/documents/detail/useShownDocument'
import { refundTrade } from '@/domain/documents/online/refundTrade'
import { getUserAccResource } from '@/foundation/core/appContext'
import { lbCurrency } from '@/foundation/core/numbers/money'
import type { MenuItem } from '@/foundation/widgets'
import { isOnlinePayType } from '@/domain/documents/rules/onlinePays'
import { isFromBalance } from '@/domain/documents/rules/payWays'
import type { OrderDetail } from '../types'

const REFUND_TEXTS: Partial<Record<string, string>> = {
  refund_pending: '在线收款退款中',
  refund_success: '在线收款已退款',
  refund_error: '在线收款退款失败',
}

/** A refund that revokes the order takes all its money out of the books, but gives back only its own. */
function moneyToHandOver({ saleCombinedPays }: OrderDetail): string {
  const others = saleCombinedPays.filter(
    (pay) => pay.amount > 0 && !isOnlinePayType(pay.payType) && !isFromBalance(pay),
  )
  const amounts = others.map((pay) => `${pay.accountName} ${lbCurrency(pay.amount)}`.trim())
  return amounts.length > 0 ? `，另有${amounts.join('、')} 请退还客户` : ''
}

/** Giving back what the client has paid by scan or card. */
export function useOnlineRefund({ detail, isRevoked }: ShownDocument<OrderDetail>) {
  const trade = computed(() => {
    const found = detail.data.value?.salePayTrade
    return found?.tradeStatus === 'success' && isOnlinePayType(found.payType) ? found : undefined
  })
  const refundStatus = computed(() => trade.value && (trade.value.refundStatus || 'refund'))
  const mayRefund = computed(
    () =>
      (refundStatus.value === 'refund' || refundStatus.value === 'refund_error') &&
      getUserAccResource('wholesaleOrderDelete'),
  )

  const refund = () =>
    trade.value &&
    refundTrade(trade.value, {
      paidAt: trade.value.updateTime ?? Date.now(),
      reload: detail.reload,
    })

  return {
    mayRefund,
    refund,
    /** A revoke gives no money back by itself, so a revoked order says that it is still held. */
    text: computed(() => {
      const shown = detail.data.value
      const text = REFUND_TEXTS[refundStatus.value ?? '']
      if (!isRevoked.value || !shown) return text
      if (refundStatus.value === 'refund') return '在线收款尚未退还客户'
      return refundStatus.value === 'refund_success' ? text + moneyToHandOver(shown) : text
    }),
    item: (): MenuItem | false =>
      mayRefund.value && { text: '退款', icon: 'refund-o', danger: true, run: refund },
  }
}
