/*
 * Holds the requests behind the shift screens: the schedule, the shift records, the goods counted,
 * exception reports and reconciliation. Nearly all of them go to the rota service through the
 * helpers of `./rota`, and `filled` and `rotaPage` turn replies with gaps into the types the
 * screens use. `getShiftRecord` yields the `id`, lock version and group of a shift, which
 * `confirmShift` can send back when the shift is taken or handed over.
 */
import { diraServices, type Envelope, type SaveTicket, StatusCode } from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { isOn } from '@/foundation/core/numbers/flags'
import { ServerConfig } from '@/foundation/core/serverConfig'
import {
  acceptedByRota,
  askRota,
  type RotaPage,
  rotaPage,
  type RotaReply,
  sendToRota,
} from './rota'
import type {
  ExceptionReport,
  ReconciledGoods,
  ReconciledTotals,
  Schedule,
  ShiftGoods,
  ShiftRecord,
  ShiftTotals,
} from './types'

/**
 * For the shift record and the live goods. Reconciled goods are asked for without a size.
 */
const PAGE_SIZE = 20

/**
 * Texts every goods row should have, given to `filled` for shift rows and reconciled rows alike.
 */
const NO_GOODS = { goodsSn: '', goodsName: '', skuProperty: '', imgUrl: '' }
const NO_REPORT = { actualGoodsSn: '', actualGoodsName: '', actualSkuProperty: '' }

/**
 * The report is taken out first because it is nested and needs defaults of its own. A null report
 * becomes undefined.
 */
const goodsOf = ({ exceptionReport: report, ...sent }: Sent<ShiftGoods>): ShiftGoods => ({
  ...filled<ShiftGoods>(NO_GOODS, sent),
  exceptionReport: report ? filled<ExceptionReport>(NO_REPORT, report) : undefined,
})

/**
 * Uses a full address on the cloud server instead of `askRota`, so it has to pass the reply
 * through `acceptedByRota` itself.
 */
export async function getSchedule(): Promise<Schedule> {
  const path = '/rota-zel/rotaEmployeeSchedule/getCurrentUserEmployeeScheduleDt.ac'
  const { data } = acceptedByRota(
    await diraServices.fullPathHttpGet<
      RotaReply<{
        scheduleStatus: number
        storehouseId: number
        storehouseName: string
        scheduleUserIdList: number[]
      }>
    >(ServerConfig.cloudServer + path),
  )
  // An accepted reply may still lack data. Then nothing may be taken over, there is no warehouse,
  // and the list of users is empty. A warehouse number of 0 counts as none too.
  const { storehouseId, storehouseName } = data ?? {}
  return {
    mayTakeOver: isOn(data?.scheduleStatus) ?? false,
    storehouse: storehouseId ? { val: storehouseId, text: storehouseName ?? '' } : undefined,
    userIds: data?.scheduleUserIdList ?? [],
  }
}

export interface GoodsOrder {
  sidx: string
  sort: 'asc' | 'desc'
}

type RecordReply = ShiftRecord & { pageRotaRecordDt: RotaPage<ShiftGoods> }

/** The shift under way, or the last one that was handed over, with a page of what was counted. */
export async function getShiftRecord(
  which: 'current' | 'last',
  page: number,
  order: GoodsOrder,
): Promise<{ record?: ShiftRecord; rows: ShiftGoods[]; total: number }> {
  const name = which === 'current' ? 'getCurrentTakeOverShiftInfo' : 'getLastHandOverShiftInfo'
  const params = { pageNo: page, pageSize: PAGE_SIZE }
  const reply = await sendToRota<RecordReply>(`rota/${name}.ac`, order, { params })
  const { data } = reply
  // Where there is no such shift, the status may say so as if it were a failure.
  if (!data) return { rows: [], total: 0 }
  // Has to stay below the test for data. Checked earlier, a shift that simply does not exist would
  // count as a refused request.
  acceptedByRota(reply)
  // Picks out the shift's own fields, so that the page of goods nested in the same reply does not
  // travel inside the record.
  const { id, optimisticLockVersion, groupId, storehouseId, clientId } = data
  const record = filled<ShiftRecord>(
    {},
    { id, optimisticLockVersion, groupId, storehouseId, clientId },
  )
  return { record, ...rotaPage(data.pageRotaRecordDt, goodsOf) }
}

/** What lies in the warehouse now. A hand-over also asks what the shift has sold. */
export async function getLiveGoods(
  page: number,
  query: GoodsOrder & { storehouseId: number; groupId?: number; isHandOver: boolean },
) {
  // `isHandOver` is not sent under its own name but as two flags. A missing group goes out as
  // null, since JSON would drop an undefined key.
  const { isHandOver, groupId = null, ...rest } = query
  const flags = { supplementSaleNumberFlag: isHandOver, handStatus: isHandOver }
  const { data } = await askRota<RotaPage<ShiftGoods>>(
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
  type Totals = Record<'currentNumberTotal' | 'saleNumberTotal' | 'saleAmountTotal', number>
  // Null totals become undefined, while a real 0 stays 0, so callers can tell nothing sold from
  // nothing known.
  const { data } = await askRota<Totals>('rota/getGoodsListSummaryData.ac', query)
  return {
    number: data?.currentNumberTotal ?? undefined,
    saleNumber: data?.saleNumberTotal ?? undefined,
    saleAmount: data?.saleAmountTotal ?? undefined,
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

/**
 * The step is part of the address: 'takeOver' asks `rota/takeOverShift.ac`.
 */
export const confirmShift = (
  step: 'takeOver' | 'handOver',
  shift: ConfirmedShift,
  ticket: SaveTicket,
) => askRota(`rota/${step}Shift.ac`, shift, { ticket })

export interface SentReport {
  goodsSn: string
  goodsName: string
  skuProperty: string
  beforeNumber?: number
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
  /**
   * Optional, because new reports and changed ones go to the same address.
   */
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
  // Goes to the main server, not to the rota service, and sends one config for the whole list of
  // users.
  const reply = await diraServices.post<Envelope<(typeof config)[]>>(
    '/admin/pubuser/batchSaveUserConfig.ac',
    { userIdList, configList: [config], responseListFilterOtherUserIdFlag: true },
  )
  // Counts as stored only if the status is success and the reply holds at least one config. The
  // caller then gets back the config it passed in, otherwise undefined.
  return reply.statusCode === StatusCode.success && reply.object?.[0] ? config : undefined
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
  // The page number travels in the body as `page`, unlike the `pageNo` and `pageSize` params of
  // the shift requests.
  const { data } = await askRota<RotaPage<ReconciledGoods>>('rota/getTrainAccountingPageData.ac', {
    ...query,
    page,
  })
  return rotaPage(data, (row) => filled<ReconciledGoods>(NO_GOODS, row))
}

/**
 * Takes no page or order. Pass the same filters as for the rows, or the totals will not belong to
 * them.
 */
export async function getReconciledTotals(query: ReconciliationQuery): Promise<ReconciledTotals> {
  const { data } = await askRota<ReconciledTotals>('rota/getTrainAccountingSummaryData.ac', query)
  return filled<ReconciledTotals>({}, data)
}
