import type { SalePayTrade } from '@/domain/documents/online/types'
import type { Database } from '../frame/database'
import { refuse } from '../frame/replies'

/** Trades as the payment records show them. The books know no micro-shop order. Whoever pays by the shop's own code pays "wxpayPub". */
export const TRADE_RECORDS = `
  SELECT tradeSn, businessSn, payType, amount, tradeStatus, coalesce(refundStatus, '') AS refundStatus,
    coalesce(thirdTradeSn, '') AS thirdTradeSn, trades.createTime, trades.updateTime,
    coalesce(clientName, '') AS clientName,
    CASE WHEN kind IS NULL THEN 'member' WHEN kind != 'quickReceipt' THEN 'wholsale'
      WHEN payType IN ('wxpayPub', 'alipayJs') THEN 'qrcodeReceipt' ELSE 'fastReceipt' END AS tradeItem
  FROM trades LEFT JOIN documents ON ordersSn = businessSn
  LEFT JOIN clients ON clients.id = clientId`

export const readTradeRecord = (db: Database, tradeSn: string): SalePayTrade =>
  db.get<SalePayTrade>(`${TRADE_RECORDS} WHERE tradeSn = ?`, tradeSn) ?? refuse('交易不存在')
