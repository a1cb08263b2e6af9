import { getUserAccResource } from '@/foundation/core/appContext'
import { accepted, diraServices, type Envelope, unlessRefused } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { setQuantityDecimal } from '@/foundation/core/numbers/decimal'
import type {
  BalanceSummary,
  BusinessTopList,
  ClientData,
  FinancialAndSalesData,
  OverviewQuery,
  StockTotals,
} from './types'

const REPORTS = '/admin/inner/report/sale'

const ask = async <Answer>(action: string, body: object) =>
  accepted(await diraServices.post<Envelope<Sent<Answer> | null>>(`${REPORTS}/${action}.ac`, body))

export const getFinancialAndSalesData = async (query: OverviewQuery) =>
  (await ask<FinancialAndSalesData>('getFinancialAndSalesData', query)) ?? {}

export const getClientData = async (query: OverviewQuery) =>
  (await ask<ClientData>('getClientData', query)) ?? {}

/** A figure that the user may not see is 0, whatever was sent. */
export async function getBusinessTopList(query: OverviewQuery): Promise<BusinessTopList> {
  const sent = await ask<BusinessTopList>('getBusinessTopList', { ...query, isInReject: 1 })
  const seesMoney = getUserAccResource('clientFinanceManView')
  const seesSales = getUserAccResource('saleReportView')
  const seesVolumes = getUserAccResource('hotOrUnsaleGoodsSaleVolumeView')
  return {
    clientConsumeList: (sent?.clientConsumeList ?? []).map((client) => ({
      ...{ clientId: client.clientId ?? 0, clientName: client.clientName ?? '' },
      totalAmount: (seesMoney && client.totalAmount) || 0,
      totalCount: (seesMoney && client.totalCount) || 0,
      totalSaleCount: (seesMoney && client.totalSaleCount) || 0,
    })),
    clientDebtList: (sent?.clientDebtList ?? []).map((client) => ({
      ...{ clientId: client.clientId ?? 0, clientName: client.clientName ?? '' },
      debtAmount: (seesMoney && client.debtAmount) || 0,
    })),
    hotSellingGoodsList: (sent?.hotSellingGoodsList ?? []).map((goods) => ({
      ...{ goodsId: goods.goodsId ?? 0, goodsName: goods.goodsName ?? '' },
      salesVolume: (seesVolumes && goods.salesVolume) || 0,
    })),
    salerPerformanceList: (sent?.salerPerformanceList ?? []).map((saler) => ({
      ...{ userId: saler.userId ?? 0, realName: saler.realName ?? '' },
      performance: (seesSales && saler.performance) || 0,
    })),
  }
}

/** What the accounts hold, and what is owed to the shop and by it, as of now. */
export const getBalanceSummary = async () =>
  unlessRefused(
    await diraServices.post<Sent<BalanceSummary>>('/admin/inner/finance/getFinanceSummary.ac', {}),
  )

/** The stock of now. The back end refuses it without the right `goodsStoredView`. */
export async function getStockTotals(): Promise<Sent<StockTotals>> {
  const path = '/admin/inner/storehouse/getStorehouseSummary.ac'
  const sent = unlessRefused(await diraServices.post<Sent<StockTotals>>(path, {}))
  return {
    ...sent,
    totalQuantity: setQuantityDecimal(sent.totalQuantity),
    storeWarnCount: setQuantityDecimal(sent.storeWarnCount),
  }
}
