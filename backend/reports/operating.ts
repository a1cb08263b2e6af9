/*
 * Answers two report endpoints with sale and purchase totals for the asked period and storehouse.
 * Each half goes through tradeIn only after its own right is checked. Without that right the half
 * is an empty object, so spreading it leaves its keys out of the reply instead of sending zeros.
 */
import type { SaleAndPurchaseData } from '@/features/reports/operating/types'
import type { LineFilters } from '../books/lineReport'
import { type Call, endpoint } from '../frame/area'
import { readTime } from '../frame/days'
import { tradeIn } from './trades'

const filtersOf = ({ input }: Call): LineFilters => ({
  begin: readTime(input, 'beginTime'),
  end: readTime(input, 'endTime'),
  storehouseId: input.number('storehouseId'),
})

/**
 * Amount and quantity are net of returns: 10 sold at 12.00 with 2 brought back give 96 and 8.
 */
function salesIn(call: Call): Partial<SaleAndPurchaseData> {
  if (!call.user.can('saleReportView')) return {}
  const { net, orderCount } = tradeIn(call, 'sales', filtersOf(call))
  return { saleAmount: net.trueAmount, saleSkuNumber: net.quantity, saleNumber: orderCount }
}

function purchasesIn(call: Call): Partial<SaleAndPurchaseData> {
  if (!call.user.can('purchaseReportView')) return {}
  const { net, orderCount } = tradeIn(call, 'purchases', filtersOf(call))
  return {
    purchaseAmount: net.trueAmount,
    purchaseSkuNumber: net.quantity,
    purchaseNumber: orderCount,
  }
}

const SALES = '/admin/inner/report/sale'

export const operatingEndpoints = [
  endpoint(`${SALES}/getSaleAndPurchaseData.ac`, (call) => ({
    ...salesIn(call),
    ...purchasesIn(call),
  })),
  endpoint(`${SALES}/getSaleDetailData.ac`, salesIn),
]
