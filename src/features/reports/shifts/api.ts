import { diraServices, type SaveTicket } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { acceptedByRota, askRota, rotaPage, type SentPage } from './rota'
import type {
  ReconciledGoods,
  ReconciledTotals,
  Schedule,
  SentException,
  SentShiftGoods,
  ShiftGoods,
  ShiftRecord,
  ShiftTotals,
} from './types'

const PAGE_SIZE = 20

const exceptionOf = (sent: SentException) => ({
  id: sent.id ?? 0,
  type: sent.type ?? 0,
  handleStatus: sent.handleStatus ?? 0,
  optimisticLockVersion: sent.optimisticLockVersion ?? 0,
  actualGoodsSn: sent.actualGoodsSn ?? '',
  actualGoodsName: sent.actualGoodsName ?? '',
  actualSkuProperty: sent.actualSkuProperty ?? '',
  actualNumber: sent.actualNumber ?? undefined,
})

const goodsOf = (sent: SentShiftGoods): ShiftGoods => ({
  goodsSn: sent.goodsSn ?? '',
  goodsName: sent.goodsName ?? '',
  skuProperty: sent.skuProperty ?? '',
  imgUrl: sent.imgUrl ?? '',
  currentNumber: sent.currentNumber ?? 0,
  saleNumber: sent.saleNumber ?? 0,
  rotaRecordId: sent.rotaRecordId ?? undefined,
  report: sent.exceptionReport ? exceptionOf(sent.exceptionReport) : undefined,
})

export async function getSchedule(): Promise<Schedule> {
  const path = '/rota-zel/rotaEmployeeSchedule/getCurrentUserEmployeeScheduleDt.ac'
  const { data } = acceptedByRota(
    await diraServices.fullPathHttpGet<{
      data?: {
        scheduleStatus?: number
        storehouseId?: number | null
        storehouseName?: string | null
        scheduleUserIdList?: number[] | null
      } | null
    }>(ServerConfig.cloudServer + path),
  )
  const { storehouseId, storehouseName } = data ?? {}
  return {
    mayTakeOver: data?.scheduleStatus === 1,
    storehouse: storehouseId ? { val: storehouseId, text: storehouseName ?? '' } : undefined,
    userIds: data?.scheduleUserIdList ?? [],
  }
}

export interface GoodsOrder {
  sidx: string
  sort: 'asc' | 'desc'
}

type SentRecord = Sent<ShiftRecord> & { pageRotaRecordDt?: SentPage<SentShiftGoods> | null }

/** The shift under way, or the last one that was handed over, with a page of what was counted. */
export async function getShiftRecord(
  which: 'current' | 'last',
  page: number,
  order: GoodsOrder,
): Promise<{ record?: ShiftRecord; rows: ShiftGoods[]; total: number }> {
  const name = which === 'current' ? 'getCurrentTakeOverShiftInfo' : 'getLastHandOverShiftInfo'
  const params = { pageNo: page, pageSize: PAGE_SIZE }
  const { data } = await askRota<SentRecord>(`rota/${name}.ac`, order, { params })
  if (!data) return { rows: [], total: 0 }
  const record = {
    id: data.id ?? 0,
    optimisticLockVersion: data.optimisticLockVersion ?? 0,
    groupId: data.groupId ?? undefined,
    storehouseId: data.storehouseId ?? undefined,
    clientId: data.clientId ?? undefined,
  }
  return { record, ...rotaPage(data.pageRotaRecordDt ?? undefined, goodsOf) }
}

/** What lies in the warehouse now. A hand-over also asks what the shift has sold. */
export async function getLiveGoods(
  page: number,
  query: GoodsOrder & { storehouseId: number; groupId?: number; isHandOver: boolean },
) {
  const { isHandOver, groupId = null, ...rest } = query
  const flags = { supplementSaleNumberFlag: isHandOver, handStatus: isHandOver }
  const { data } = await askRota<SentPage<SentShiftGoods>>(
    'rotaExceptionReport/getSkuGoodsListWithExceptionInfo.ac',
    { ...rest, groupId, ...flags },
    { params: { pageNo: page, pageSize: PAGE_SIZE } },
  )
  return rotaPage(data, goodsOf)
}

export async function getShiftTotals(query: {
  storehouseId?: number
  groupId: number | null
  recordId: number | null
  handOverShiftFlag: boolean
  intermediateStateFlag: boolean
}): Promise<ShiftTotals> {
  type Totals = Sent<Record<'currentNumberTotal' | 'saleNumberTotal' | 'saleAmountTotal', number>>
  const { data } = await askRota<Totals>('rota/getGoodsListSummaryData.ac', query)
  return {
    number: data?.currentNumberTotal ?? 0,
    saleNumber: data?.saleNumberTotal ?? 0,
    saleAmount: data?.saleAmountTotal ?? 0,
  }
}

export interface ConfirmedShift {
  storehouseId: number
  clientId?: number
  id?: number
  optimisticLockVersion?: number
  groupId?: number
  /** A finished hand-over is counted anew. */
  isUpdataHandOver?: boolean
}

export const confirmShift = (
  step: 'takeOver' | 'handOver',
  shift: ConfirmedShift,
  ticket: SaveTicket,
) => askRota(`rota/${step}Shift.ac`, shift, { ticket })

export interface SentReport {
  goodsSn: string
  goodsName: string
  skuProperty: string
  beforeNumber: number
  storehouseId?: number
  type: number
  /** 1 at a take-over, 2 at a hand-over. */
  handOverShiftStatus: 1 | 2
  reportUserId: number | null
  reportUserName: string | null
  groupId: number | null
  rotaRecordId: number | null
  actualGoodsSn?: string
  actualGoodsName?: string
  actualSkuProperty?: string
  actualNumber?: number
  id?: number
  optimisticLockVersion?: number
}

export const saveReport = (report: SentReport, ticket: SaveTicket) =>
  askRota('rotaExceptionReport/saveOrUpdateReportException.ac', report, { ticket })

/** Stores a document of the sale editor's for everybody on the schedule. */
export async function saveForColleagues(
  userIdList: number[],
  config: { configKey: string; configValue: string; device: number },
) {
  const reply = await diraServices.post<{
    statusCode?: number
    object?: { configKey: string; configValue: string }[] | null
  }>('/admin/pubuser/batchSaveUserConfig.ac', {
    userIdList,
    configList: [config],
    responseListFilterOtherUserIdFlag: true,
  })
  return reply.statusCode === 1 ? reply.object?.[0] : undefined
}

export interface ReconciliationQuery {
  storehouseId?: number
  categoryId?: string
  searchKey: string
  beginCreateTime?: string
  endCreateTime?: string
}

export async function getReconciledGoods(
  page: number,
  query: ReconciliationQuery & { sidx: string; sort: string },
) {
  const { data } = await askRota<SentPage<Sent<ReconciledGoods>>>(
    'rota/getTrainAccountingPageData.ac',
    { ...query, page },
  )
  return rotaPage(data, (row): ReconciledGoods => ({
    goodsSn: row.goodsSn ?? '',
    goodsName: row.goodsName ?? '',
    skuProperty: row.skuProperty ?? '',
    imgUrl: row.imgUrl ?? '',
    takeStoredNumber: row.takeStoredNumber ?? 0,
    inStoredNumber: row.inStoredNumber ?? 0,
    saleNumber: row.saleNumber ?? 0,
    handStoredNumber: row.handStoredNumber ?? 0,
  }))
}

export async function getReconciledTotals(query: ReconciliationQuery): Promise<ReconciledTotals> {
  const { data } = await askRota<Sent<ReconciledTotals>>(
    'rota/getTrainAccountingSummaryData.ac',
    query,
  )
  return {
    goodsSkuTotal: data?.goodsSkuTotal ?? 0,
    takeStoredAmountTotal: data?.takeStoredAmountTotal ?? 0,
    inStoredAmountTotal: data?.inStoredAmountTotal ?? 0,
    saleAmountTotal: data?.saleAmountTotal ?? 0,
    handStoredAmountTotal: data?.handStoredAmountTotal ?? 0,
  }
}
