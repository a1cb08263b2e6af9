import type { RefundStatus, SalePayTrade } from '@/domain/documents/online/types'

/** What a refresh answers when it has changed the trade. */
export interface RefreshedTrade extends SalePayTrade {
  originTradeStatus?: string
}

export interface PayTypeSums {
  wxpayAmount?: number
  alipayAmount?: number
  posAmount?: number
}

export interface RefundRecord {
  refundSn?: string
  tradeSn: string
  refundStatus?: RefundStatus | ''
  amount?: number
  errorMessage?: string
  handlerName?: string
  createTime?: number
}
