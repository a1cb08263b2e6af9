/*
 * Fetches the figures of the business overview: sales and finance, clients, top lists, balances
 * and stock. The three period reports go through one helper that posts the query under the sale
 * report path and unwraps the reply; an empty answer becomes an empty object or empty lists.
 * Balances and stock take no period, so they are posted with an empty body to paths of their own.
 */
import { getUserAccResource } from '@/foundation/core/appContext'
import { accepted, diraServices, type Envelope, figuresOf } from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import type {
  BalanceSummary,
  BusinessTopList,
  ClientConsumption,
  ClientData,
  ClientDebt,
  FinancialAndSalesData,
  HotGoods,
  OverviewQuery,
  SalerPerformance,
  StockTotals,
} from './types'

const REPORTS = '/admin/inner/report/sale'

/**
 * The action becomes the last part of the path: `getClientData` is posted to
 * `/admin/inner/report/sale/getClientData.ac`. The result can be nullish, so the callers put a
 * fallback behind it.
 */
const ask = async <Answer>(action: string, body: object) =>
  accepted(await diraServices.post<Envelope<Answer>>(`${REPORTS}/${action}.ac`, body))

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
  // The zeros are spread after the row, so they win over what was sent; with the right, `false` is
  // spread, which adds nothing. Without `clientFinanceManView` a debt of 500 leaves here as 0
  // while the client's name stays, so a caller can't tell a hidden figure from a real 0.
  return {
    clientConsumeList: (sent?.clientConsumeList ?? []).map((client) => ({
      ...filled<ClientConsumption>({ clientName: '' }, client),
      ...(!seesMoney && { totalAmount: 0, totalCount: 0, totalSaleCount: 0 }),
    })),
    clientDebtList: (sent?.clientDebtList ?? []).map((client) => ({
      ...filled<ClientDebt>({ clientName: '' }, client),
      ...(!seesMoney && { debtAmount: 0 }),
    })),
    hotSellingGoodsList: (sent?.hotSellingGoodsList ?? []).map((goods) => ({
      ...filled<HotGoods>({ goodsName: '' }, goods),
      ...(!seesVolumes && { salesVolume: 0 }),
    })),
    salerPerformanceList: (sent?.salerPerformanceList ?? []).map((saler) => ({
      ...filled<SalerPerformance>({ realName: '' }, saler),
      ...(!seesSales && { performance: 0 }),
    })),
  }
}

/** What the accounts hold, and what is owed to the shop and by it, as of now. */
export const getBalanceSummary = async () =>
  figuresOf(
    await diraServices.post<BalanceSummary>('/admin/inner/finance/getFinanceSummary.ac', {}),
  )

/** The stock of now. The back end refuses it without the right `goodsStoredView`. */
export const getStockTotals = async () =>
  figuresOf(
    await diraServices.post<StockTotals>('/admin/inner/storehouse/getStorehouseSummary.ac', {}),
  )
