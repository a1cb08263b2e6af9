/*
 * Turns trade totals into labelled lines, sales apart from purchases.
 */
import type { Sent } from '@/foundation/core/http/sent'
import type { Detail } from '@/foundation/widgets'
import { quantityText } from '../overview/overviewFigures'
import type { SaleAndPurchaseData } from './types'

/**
 * The empty default lets the labels stand before any figures are there; their values are then
 * undefined or whatever `quantityText` makes of that.
 */
export const saleFigures = (trade: Sent<SaleAndPurchaseData> = {}): Detail[] => [
  { label: '销售额', amount: trade.saleAmount },
  { label: '销售单数', text: trade.saleNumber },
  { label: '销量', text: quantityText(trade.saleSkuNumber) },
]

export const purchaseFigures = (trade: Sent<SaleAndPurchaseData> = {}): Detail[] => [
  { label: '采购额', amount: trade.purchaseAmount },
  { label: '采购单数', text: trade.purchaseNumber },
  { label: '采购量', text: quantityText(trade.purchaseSkuNumber) },
]
