/*
 * Checks the text that useOnlineRefund tells about an online payment, for revoked and standing
 * orders and different refund states.
 */
import { expect, it } from 'vitest'
import { ref } from 'vue'
import type { ShownDocument } from '@/domain/documents/detail/useShownDocument'
import type { OrderDetail } from '../types'
import { useOnlineRefund } from './useOnlineRefund'

const scanned = { accountName: 'Tavrel支付', amount: 10, payType: 'wxpayScanPay' }
const cash = { accountName: '现金', amount: 8.9, payType: 'cash' }
const balance = { accountName: '余额支付', amount: 5, payType: 'cash' }

// The cash of 8.9 is named only when the order is revoked and the refund has succeeded. The
// balance payment has the same payType as cash and still must not be handed out. A missing status
// counts as not refunded.
it.each([
  [true, 'refund_success', [cash, scanned], '在线收款已退款，另有现金 ¥8.90 请退还客户'],
  [true, 'refund_success', [balance, scanned], '在线收款已退款'],
  [false, 'refund_success', [cash, scanned], '在线收款已退款'],
  [true, 'refund_pending', [cash, scanned], '在线收款退款中'],
  [true, undefined, [cash, scanned], '在线收款尚未退还客户'],
])('of a sale (revoked: %s, %s) tells what is to be given back', (revoked, status, pays, text) => {
  const salePayTrade = { tradeStatus: 'success', payType: 'wxpayScanPay', refundStatus: status }
  const detail = { data: ref({ salePayTrade, saleCombinedPays: pays }) }
  // The text reads only detail.data and isRevoked, so the cast spares the rest of the document.
  const shown = { detail, isRevoked: ref(revoked) } as unknown as ShownDocument<OrderDetail>
  expect(useOnlineRefund(shown).text.value).toBe(text)
})
