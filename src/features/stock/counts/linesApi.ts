import type { LineSerialNo } from '@/domain/lines/rules/types'
import { toUnitRow, type WireGoodsPage } from '@/domain/lines/wire'
import {
  accepted,
  diraServices,
  type Envelope,
  type FormFields,
  type OptionListPage,
  pageOf,
  type RequestOptions,
  type RowsPage,
  type SaveTicket,
  unlessFailed,
  unlessRefused,
} from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { countPath, quantityOf, searchFields } from './api'
import {
  batchesOf,
  isCountLine,
  joinBatches,
  joinCountLines,
  savedLines,
  toCountedGoods,
  toUnit,
} from './rules/counted'
import type {
  CategoryTotal,
  CountedGoods,
  CountHeader,
  WireCountGoods,
  WireCountLine,
  WireCountUnit,
  WireOfflineRow,
} from './types'

/** A sub-order of a count; without its id, the whole count. */
export interface CountPlace {
  header: CountHeader
  subOrderId?: number
}

const toGoods = (storehouseId: number) => (row: Sent<WireCountGoods>) =>
  toCountedGoods(row, storehouseId, ServerConfig.quantityPrecision)

const listFields = ({ header, subOrderId }: CountPlace) => ({
  storeOrderNo: header.orderNo,
  ...(subOrderId && { affiliationId: subOrderId }),
})

type LinesReply = { rows: (WireCountGoods | WireCountLine)[]; records: number } & Record<
  'sumUnitNumber' | 'sumNumber',
  number
>

async function askForLines(place: CountPlace, nextRowIndex: number, searchKey = '') {
  const path = countPath('storeOrderDetailGetMore')
  const fields = { nextRowIndex, ...searchFields(searchKey), ...listFields(place) }
  return unlessRefused(await diraServices.postEncode<LinesReply>(path, fields))
}

/** How many rows the whole count has, whatever a row stands for. */
export async function getRowCount(header: CountHeader) {
  const { records, rows } = await askForLines({ header }, 0)
  return records ?? rows?.length ?? 0
}

/** The rows tell the stock of `stockOf`, the warehouse that the cloud holds for the count. */
export async function getCountedLines(
  place: CountPlace,
  {
    nextRowIndex,
    searchKey,
    stockOf,
  }: { nextRowIndex: number; searchKey: string; stockOf: number },
) {
  const reply = await askForLines(place, nextRowIndex, searchKey)
  const sent = reply.rows ?? []
  const records = reply.records ?? nextRowIndex + sent.length
  const totals = {
    unitNumber: quantityOf(reply.sumUnitNumber),
    number: quantityOf(reply.sumNumber),
  }
  if (!sent.some(isCountLine)) return { rows: sent.map(toGoods(stockOf)), records, totals }

  // The lines of one SKU may stand on any page, and a save sets its quantity: so all are read at once.
  const lines = sent.filter(isCountLine)
  for (let isMore = true; isMore && nextRowIndex + lines.length < records;) {
    const next = await askForLines(place, nextRowIndex + lines.length, searchKey)
    const more = (next.rows ?? []).filter(isCountLine)
    isMore = more.length > 0
    lines.push(...more)
  }
  const rows = joinBatches(joinCountLines(lines).map(toGoods(stockOf)))
  return { rows, records: rows.length, totals }
}

/** What is counted in each category, as entered. The picker does without when it cannot be had. */
export async function getCategoryTotals(place: CountPlace): Promise<Map<number, number>> {
  const reply = await unlessFailed(
    diraServices
      .postEncode<OptionListPage<CategoryTotal>>(
        countPath('storeOrderCategoryTotals'),
        listFields(place),
        { ignoreError: true },
      )
      .then(unlessRefused),
  )
  return new Map(
    pageOf(reply).rows.map((row) => [row.categoryId ?? 0, quantityOf(row.totalUnitNum)]),
  )
}

/** A page of the goods on sale, each with what the sub-order has counted of it. */
export async function getGoodsWithCounts({ header, subOrderId }: CountPlace, conditions: object) {
  const { orderNo, storehouseId } = header
  const reply = await diraServices.postEncode<OptionListPage<WireCountGoods>>(
    '/admin/inner/goods/goodsListWithOrderDetailCount.ac',
    { ...conditions, storehouseId, orderNo, affiliationId: subOrderId ?? '' },
  )
  return pageOf(unlessRefused(reply), toGoods(storehouseId))
}

/** All units of a SKU. What is counted of them is not told here. */
export async function getUnitsOfGoods(goodsSn: string) {
  const reply = await diraServices.postEncode<Envelope<WireCountUnit[]>>(
    '/admin/inner/goods/unit/mianDeputy/getGoodsUnitByGoodsSn.ac',
    { goodsSn },
    { ignoreError: true },
  )
  const units = accepted(reply)
  return Array.isArray(units) ? units.map((unit) => toUnit({ ...unit, number: '' }, 0)) : []
}

/** The units that carry a code. */
export async function getUnitsOfCode(barCode: string, storehouseId: number) {
  const reply = await diraServices.postEncode<WireGoodsPage>(
    '/admin/inner/goods/goodsExactSelectForOrder.ac',
    { clientId: 0, barCode, storehouseId },
  )
  return (unlessRefused(reply).optionList ?? []).map(toUnitRow)
}

function change(
  action: string,
  { header, subOrderId }: CountPlace,
  fields: FormFields,
  options?: RequestOptions,
) {
  const form = { storeOrder: JSON.stringify(header), ...fields, affiliationId: subOrderId ?? '' }
  return diraServices.postEncode<Envelope>(countPath(action), form, options)
}

const linesField = (goods: readonly CountedGoods[]) => ({
  goods: JSON.stringify(goods.flatMap(savedLines)),
})

/** Sets the quantities, so sending the same goods again does no harm. */
export async function saveLines(place: CountPlace, goods: readonly CountedGoods[]) {
  const options = { ignoreError: true }
  accepted(await change('storeOrderDetailSave', place, linesField(goods), options), '保存错误')
}

/** Takes out the lines, and leaves the goods' serial numbers. */
export async function deleteLines(place: CountPlace, goods: CountedGoods) {
  accepted(await change('storeOrderDetailDelete', place, linesField([goods])))
}

export async function deleteGoods(place: CountPlace, goods: CountedGoods) {
  const { goodsSn } = goods
  for (const { batch } of batchesOf(goods)) {
    const ofBatch = batch?.batchId && { batchId: batch.batchId, batchSn: batch.batchSn }
    accepted(await change('storeOrderDetailGoodsDelete', place, { goodsSn, ...ofBatch }))
  }
}

export async function saveSerialNos(place: CountPlace, goodsSn: string, chosen: LineSerialNo[]) {
  const { storehouseId } = place.header
  const goodsSerialnoList = JSON.stringify(
    chosen.map(({ serialNo, remark }) => ({
      storehouseId,
      goodsSn,
      serialNo,
      remark: remark ?? '',
    })),
  )
  const reply = await change('storeOrderGoodsSnSave', place, { goodsSn, goodsSerialnoList })
  accepted(reply, '序列号保存失败！')
}

/** Takes the sub-order back to its last draft. */
export async function discardChanges(place: CountPlace) {
  accepted(await change('deletePresentOrderDetailTmp', place, {}, { ignoreError: true }))
}

export interface NotCountedQuery {
  searchKey: string
  specs: string
  blandId?: number
  /** A category and those below it, joined by ",". */
  categoryId?: string
}

const filterFields = ({ searchKey, specs, blandId }: NotCountedQuery) => ({
  ...searchFields(searchKey),
  specs,
  ...(blandId !== undefined && { blandId }),
})

/** Nothing when the reply is no count. */
export async function getNotCountedNumber({ orderNo, storehouseId }: CountHeader) {
  const path = countPath('queryNotStoredGoodsCount')
  const reply = await diraServices.postEncode<unknown>(path, { orderNo, storehouseId })
  return typeof reply === 'number' && reply >= 0 ? reply : undefined
}

export async function getNotCountedPage(
  { orderNo, storehouseId }: CountHeader,
  query: NotCountedQuery & { page: number; sidx: string; sord: string },
) {
  const { page, sidx, sord, categoryId } = query
  const reply = await diraServices.postEncode<RowsPage<WireCountGoods>>(
    countPath('queryNotStoredGoodsList'),
    {
      page,
      ...filterFields(query),
      orderNo,
      storehouseId,
      sord,
      sidx,
      ...(categoryId && { categoryId }),
    },
  )
  // Whatever a unit's `number` says here, nothing of these goods is counted.
  const found = pageOf(unlessRefused(reply), (row) =>
    toGoods(storehouseId)({
      ...row,
      unitList: row.unitList?.map((unit) => ({ ...unit, number: '' })),
    }),
  )
  return { ...found, records: found.records ?? found.rows.length }
}

/** Gives one quantity to all goods that match and are not counted. Answers the cloud's word on it. */
export async function countTheRest(
  place: CountPlace,
  query: NotCountedQuery,
  storeNumber: number,
  ticket: SaveTicket,
) {
  const categories = query.categoryId && { categoryIds: query.categoryId.split(',').map(Number) }
  const fields = { ...filterFields(query), storeNumber, ...categories }
  const reply = await change('storeGoods', place, fields, { ticket })
  accepted(reply)
  return reply.content
}

interface AllGoodsPage {
  rows: WireOfflineRow[]
  total: number
  scrollId: string
}

/** One page of every unit of every SKU. The page after the last is empty. */
export async function getAllGoodsSkus(storehouseId: number, scrollId: string) {
  const reply = await diraServices.postEncode<AllGoodsPage>(
    '/admin/inner/goods/getAllGoodsSkus.ac',
    { storehouseId, scrollId },
    { ignoreError: true },
  )
  const page = unlessRefused(reply)
  return { ...pageOf(page), scrollId: page.scrollId ?? '' }
}
