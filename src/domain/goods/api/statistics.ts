/*
 * Fetches the sales figures of goods: the daily totals from the main back end, the others from the
 * report service through the shared `ask`. The list functions give rows whose names default to an
 * empty text. Daily amounts and quantities default to 0, while the other figures get no default,
 * so a caller must expect them to be undefined.
 */
import {
  accepted,
  type CloudResult,
  diraServices,
  figuresOf,
  givenFields,
  inEnvelope,
  pageOf,
  type RowsPage,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'

/** What was sold on one day. */
export interface SoldDay {
  /**
   * An empty text when the reply gives no date.
   */
  calDate: number | string
  amount: number
  quantity: number
  /** Missing for a user who may not see purchase prices. */
  sumGrossProfit?: number
}

/** `goodsSn` narrows it to one SKU. The times are texts that name their zone. */
export async function getSalesByDay(query: {
  goodsSn?: string
  createTimeBegin: Date | string
  createTimeEnd: Date | string
}): Promise<SoldDay[]> {
  const reply = await diraServices.post<{ rows: SoldDay[] }>(
    '/admin/inner/finance/banlance/record/saleVolumeByDay.ac',
    query,
  )
  // A day without an amount or quantity counts as 0, and figures sent as text become numbers. The
  // gross profit stays undefined when absent, since 0 would claim that nothing was earned.
  return (figuresOf(reply).rows ?? []).map((day) => ({
    calDate: day.calDate ?? '',
    amount: Number(day.amount ?? 0),
    quantity: Number(day.quantity ?? 0),
    sumGrossProfit: day.sumGrossProfit ?? undefined,
  }))
}

export interface StatisticsQuery {
  goodsSn: string
  /** Beijing time. */
  createTimeBegin?: string
  createTimeEnd?: string
}

/**
 * `name` is the last part of the path, without its ending. `inEnvelope` has to come before
 * `accepted`, which takes replies in the envelope form.
 */
async function ask<Payload>(name: string, query: object) {
  const address = `${ServerConfig.cloudServer}/report-zel/sale/goods/${name}.ac`
  const fields = givenFields(query)
  return accepted(
    inEnvelope(await diraServices.fullPathPostEncode<CloudResult<Payload>>(address, fields)),
  )
}

/**
 * A null time also becomes undefined, so callers have one case to test for.
 */
export const getUpdateTime = async () =>
  (await ask<{ time: number | string }>('getGoodsSaleVolumeUpdateTime', {}))?.time ?? undefined

export interface ColourSales {
  colorName: string
  quantity?: number
  rejectQuantity?: number
  amount?: number
}

export async function getSalesByColour(query: StatisticsQuery): Promise<ColourSales[]> {
  const rows = await ask<ColourSales[]>('getGoodsSaleVolumeListByColor', query)
  // An accepted reply without rows gives an empty list.
  return (rows ?? []).map((row) => filled<ColourSales>({ colorName: '' }, row))
}

/** What one client has bought, net of her returns. */
export interface ClientSales {
  /** 0 for the sales without a client. */
  clientId?: number
  clientName: string
  orderCount?: number
  quantity?: number
  trueAmount?: number
  saleAmount?: number
  saleQuantity?: number
  rejectAmount?: number
  rejectQuantity?: number
  lastSaleTime?: number | string
  lastRejectTime?: number | string
}

export async function getSalesByClient(page: number, query: StatisticsQuery) {
  // `page` comes after the spread, so it wins over a `page` that the query object might carry, and
  // the caller's query is not changed.
  const asked = { ...query, page }
  const reply = await ask<RowsPage<ClientSales>>('getClientGoodsSaleVolumeListByClient', asked)
  return pageOf(reply, (row) => filled<ClientSales>({ clientName: '' }, row))
}

export interface SoldOrder {
  ordersSn: string
  clientName: string
  quantity?: number
  trueAmount?: number
  debtStatusDesc?: string
  debtAmount?: number
  /**
   * Passed on as it came, number or text, so whoever shows it must handle both.
   */
  businessTime?: number | string
}

/** The documents behind those figures; with a client, hers alone. */
export async function getSoldOrders(
  query: StatisticsQuery & { clientId?: number },
): Promise<SoldOrder[]> {
  // No page is asked for here, unlike in `getSalesByClient`: the result is whatever rows this one
  // reply holds.
  const rows = await ask<SoldOrder[]>('getGoodsSaleDateListByClient', query)
  return (rows ?? []).map((row) => filled<SoldOrder>({ ordersSn: '', clientName: '' }, row))
}
