/*
 * Fetches the blocks of the business details for one query of period and store. The sale,
 * purchase, goods and money blocks go through `requestBusinessDetail`; the stock comes from a path
 * of its own. Money answers are brought into one shape, so that their rows can be listed without a
 * check.
 */
import { getUserAccResource } from '@/foundation/core/appContext'
import { accepted, diraServices, type Envelope, figuresOf } from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import type { StockTotals } from '../overview/types'
import type { DetailsQuery, GoodsDetails, MoneyDetails, MoneyRow, TradeDetails } from './types'

/**
 * `block` completes the path, so "Sale" asks for "...ReportSaleData.ac". An accepted answer of
 * null becomes undefined, which lets the default parameter of `toMoney` apply.
 */
async function requestBusinessDetail<Answer>(block: string, query: DetailsQuery) {
  const path = `/admin/inner/report/sale/queryBusinessDetailReport${block}Data.ac`
  const reply = await diraServices.post<Envelope<Answer>>(path, query)
  return accepted(reply) ?? undefined
}

/** An answer without figures is one all the same. */
export const getTradeDetails = async (trade: 'Sale' | 'Purchase', query: DetailsQuery) =>
  (await requestBusinessDetail<TradeDetails>(trade, query)) ?? {}

/**
 * No answer at all gives an empty list of rows, as does one whose rows are null. Each row starts
 * from an empty name, as `MoneyRow` requires one.
 */
const toMoney = ({ rows, ...totals }: Sent<MoneyDetails> = {}): MoneyDetails => ({
  ...filled<Omit<MoneyDetails, 'rows'>>({}, totals),
  rows: (rows ?? []).map((row) => filled<MoneyRow>({ name: '' }, row)),
})

export const getAccountItemDetails = async (query: DetailsQuery) =>
  toMoney(await requestBusinessDetail<MoneyDetails>('AccountItem', query))

export const getAccountDetails = async (query: DetailsQuery) =>
  toMoney(await requestBusinessDetail<MoneyDetails>('Account', query))

type StockOfStore = Pick<StockTotals, 'totalQuantity' | 'totalPurchaseAmount'>

/** What is there now of all goods, whatever the period. */
async function getStockOf(storeId: number | null): Promise<Sent<StockOfStore>> {
  const body = { existsNumber: 1, listDataType: 1, operator: 3, storehouseMerge: true, storeId }
  const path = '/admin/inner/storehouse/getGoodsStoredSumData.ac'
  return figuresOf(await diraServices.post<StockOfStore>(path, body))
}

/** Both answers count as one. Without its right, the stock is not asked for. */
export async function getBusinessDetailReportGoodsData(query: DetailsQuery) {
  // Both requests run side by side, and if either fails, the whole call fails. An undefined
  // `stock` means the right was absent.
  const [goods, stock] = await Promise.all([
    requestBusinessDetail<GoodsDetails>('Goods', query),
    getUserAccResource('goodsStoredView') ? getStockOf(query.storeId) : undefined,
  ])
  return { goods, stock }
}
