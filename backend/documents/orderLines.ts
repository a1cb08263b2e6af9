import { add, multiply, pricePrecisionOf } from '../books/amounts'
import { batchIdFor } from '../books/batches'
import { kindIs } from '../books/kinds'
import { BOOKED_AT } from '../books/operations'
import { isHeld, judgedFigure, readBatchStock, readSerialNos, readStock } from '../books/stock'
import {
  DIRECTION,
  type DocumentLine,
  type NewLine,
  type StoredDocument,
  type StoredLine,
} from '../books/types'
import { isAmount } from './checks'
import type { Database } from '../frame/database'
import { refuse } from '../frame/replies'
import { readSetting } from '../frame/settings'
import { findGoods, type GoodsRow } from '../books/catalogue/read'

/** A line as an order's save sends it. Goods that come in may name a new batch by its number. */
export interface SentLine {
  orderGoodsId?: number
  goodId: number
  unitId: number
  unitQuantity: number
  price: number
  discount: number
  truePrice: number
  isGift?: number
  remark?: string
  batchId?: number
  batchSn?: string
  produceDate?: number
  expireDate?: number
  serialNos?: string[]
}

type Checked =
  | 'unitId'
  | 'rate'
  | 'quantity'
  | 'price'
  | 'discount'
  | 'truePrice'
  | 'trueAmount'
  | 'isGift'
  | 'batchId'
  | 'remark'
  | 'serialNos'

export type CheckedLine = NewLine &
  Pick<DocumentLine, Checked> & { goods: Pick<GoodsRow, 'name' | 'batchEnable' | 'isOnSale'> }

type UnitRow = CheckedLine['goods'] & { rate: number }

export function refuseMissing(db: Database, goodsId: number): never {
  const goods = findGoods(db, goodsId) ?? refuse('单据中有商品已被删除')
  return refuse(`【${goods.name}】的单位已被修改，请删除该商品后重新添加`)
}

/** The line to book. Its rate, main units and amount are the back end's own. */
export function toLine(
  db: Database,
  good: SentLine,
  stored?: StoredDocument,
  direction: -1 | 1 = DIRECTION.out,
  amountPlaces = pricePrecisionOf(db),
): CheckedLine {
  const { goodId: goodsId, unitId, unitQuantity, price, discount, truePrice } = good
  const sql = `
    SELECT name, isOnSale, batchEnable, rate FROM goods JOIN goodsUnits ON goodsId = goods.id
    WHERE goods.id = ? AND goodsUnits.unitId = ?`
  const goods = db.get<UnitRow>(sql, goodsId, unitId) ?? refuseMissing(db, goodsId)
  const before = stored?.lines.filter((line) => line.goodsId === goodsId) ?? []
  if (![unitQuantity, price, discount, truePrice].every(isAmount) || unitQuantity === 0) {
    refuse(`【${goods.name}】的数量或价格不正确`)
  }
  const hadGifts = stored?.lines.some((line) => line.isGift)
  if (good.isGift && !hadGifts && !Number(readSetting(db, 'openGiftConfig'))) {
    refuse('未开启开单标记赠品')
  }
  const bringsBatch = direction === DIRECTION.in && goods.batchEnable
  const batchId = bringsBatch ? batchIdFor(db, goodsId, good) : good.batchId
  if (batchId && !db.get('SELECT 1 FROM batches WHERE id = ? AND goodsId = ?', batchId, goodsId)) {
    refuse(`【${goods.name}】的批次不存在`)
  }
  const serialNos = [...new Set(good.serialNos)]
  if (serialNos.length > unitQuantity) refuse(`【${goods.name}】选中的序列号数量大于商品的数量`)

  return {
    goods,
    goodsId,
    unitId,
    unitQuantity,
    price,
    discount,
    truePrice,
    serialNos,
    id: before.find((line) => line.id === good.orderGoodsId && line.unitId === unitId)?.id,
    rate: goods.rate,
    quantity: multiply(unitQuantity, goods.rate),
    direction,
    isGift: good.isGift ? 1 : 0,
    trueAmount: good.isGift ? 0 : multiply(truePrice, unitQuantity, amountPlaces),
    batchId: batchId ?? null,
    remark: good.remark ?? '',
  }
}

/** Goods that are no longer sold stay only where the order has held them. All are named at once. */
export function checkNoneStopped(lines: CheckedLine[], stored?: StoredDocument): void {
  const held = new Set(stored?.lines.map((line) => line.goodsId))
  const stopped = lines.filter((line) => !line.goods.isOnSale && !held.has(line.goodsId))
  const names = new Set(stopped.map((line) => `【${line.goods.name}】`))
  if (names.size > 0) refuse(`${[...names].join('')}已停用，不能开单`)
}

function totalsBy<Line>(
  lines: Line[],
  keyOf: (line: Line) => number | null,
  of: (line: Line) => number,
) {
  const totals = new Map<number | null, number>()
  for (const line of lines) totals.set(keyOf(line), add(totals.get(keyOf(line)) ?? 0, of(line)))
  return (key: number | null) => totals.get(key) ?? 0
}

/** What an order asks of a warehouse. `held` is the order itself, if it was sold before. */
interface Demand {
  lines: CheckedLine[]
  storehouseId: number
  held?: StoredDocument
  /** The verb that completes the order, where it is no sale. */
  action?: string
}

// The screen may show a stock of which a part is sold already.
const NOUNS = { number: '库存', availableNumber: '可用库存' }

function checkNegativeStock(db: Database, demand: Demand): void {
  const { lines, storehouseId, held, action = '出售' } = demand
  if (Number(readSetting(db, 'saleNegativeStore')) !== 2) return
  const figure = judgedFigure(db)
  const stockOf = readStock(
    db,
    lines.map((line) => line.goodsId),
    storehouseId,
  )
  const needed = totalsBy(
    lines,
    (line) => line.goodsId,
    (line) => line.quantity,
  )
  const onlyStoredOut = figure === 'number' && held?.isDeferred
  const taken = totalsBy(
    held?.lines ?? [],
    (line) => line.goodsId,
    (line) => (onlyStoredOut ? line.outNumber : line.quantity),
  )
  for (const { goodsId, goods } of lines) {
    const more = add(needed(goodsId), -taken(goodsId))
    if (more > 0 && more > stockOf(goodsId)[figure])
      refuse(`【${goods.name}】${NOUNS[figure]}不足，不能${action}`)
  }
}

export function checkBatchesNamed(db: Database, lines: CheckedLine[]): void {
  const without = lines.find((line) => line.goods.batchEnable && !line.batchId)
  if (without && Number(readSetting(db, 'goodsBatchEnable'))) {
    refuse(`【${without.goods.name}】开启了批次功能,请选择对应批次信息`)
  }
}

function checkBatches(db: Database, { lines, storehouseId, held, action }: Demand): void {
  if (!Number(readSetting(db, 'goodsBatchEnable'))) return
  const byBatch = (some: Pick<DocumentLine, 'batchId' | 'quantity'>[]) =>
    totalsBy(
      some,
      (line) => line.batchId,
      (line) => line.quantity,
    )
  const [needed, taken] = [byBatch(lines), byBatch(held?.lines ?? [])]
  for (const { batchId, goods } of lines) {
    if (!batchId || !goods.batchEnable) continue
    const { availableNumber } = readBatchStock(db, batchId, storehouseId)
    if (add(needed(batchId), -taken(batchId)) > Math.max(availableNumber, 0)) {
      refuse(`【${goods.name}】商品批次库存不足${action ? '' : ',请采购后销售'}`)
    }
  }
}

function checkSerialNos(db: Database, { lines, storehouseId, held }: Demand): void {
  const withSerialNos = lines.filter((line) => line.serialNos.length > 0)
  for (const goodsId of new Set(withSerialNos.map((line) => line.goodsId))) {
    const serialNosIn = (some: Pick<DocumentLine, 'goodsId' | 'serialNos'>[]) =>
      some.flatMap((line) => (line.goodsId === goodsId ? line.serialNos : []))
    const free = new Set([
      ...readSerialNos(db, goodsId, storehouseId),
      ...serialNosIn(held?.lines ?? []),
    ])
    for (const serialNo of serialNosIn(lines)) {
      if (!free.delete(serialNo)) refuse(`序列号${serialNo}不在该仓库中或已出售`)
    }
  }
}

export function checkStock(db: Database, demand: Demand): void {
  checkNegativeStock(db, demand)
  checkBatchesNamed(db, demand.lines)
  checkBatches(db, demand)
  checkSerialNos(db, demand)
}

/** Goods that come in need their batches, and bring no serial number that the shop has or awaits. */
export function checkIncoming(db: Database, lines: CheckedLine[]): void {
  checkBatchesNamed(db, lines)
  const seen = new Set<string>()
  for (const { goodsId, goods, serialNos } of lines) {
    for (const serialNo of serialNos) {
      const key = `${goodsId} ${serialNo}`
      if (seen.has(key) || isHeld(db, goodsId, serialNo)) {
        refuse(`【${goods.name}】的序列号${serialNo}已存在`)
      }
      seen.add(key)
    }
  }
}

/**
 * Whether a serial number has moved on since a document moved it: without that, its warehouse would
 * hold neither 0 nor 1 of it, or it has gone the same way again.
 */
const MOVED_ON = `
  SELECT (
    SELECT total(sign(number)) NOT IN (0, 1) OR total(sign(availableNumber)) NOT IN (0, 1)
    FROM documentSerialNos JOIN stockMoves USING (lineId)
    WHERE serialNo = :serialNo AND goodsId = :goodsId AND storehouseId = :storehouseId
      AND documentId != :documentId
  ) OR EXISTS (
    SELECT 1 FROM documentSerialNos CROSS JOIN documentLines ON documentLines.id = lineId
    CROSS JOIN documents ON documents.id = documentId
    WHERE serialNo = :serialNo AND goodsId = :goodsId AND direction = :direction
      AND state = 2 AND ${kindIs((kind) => kind.stock === 'owned')}
      AND (${BOOKED_AT}, documentId) > (SELECT ${BOOKED_AT}, id FROM documents WHERE id = :documentId))`

/** The order that has moved a serial number last, besides the document and the order that it belongs to. */
const MOVED_LAST_BY = `
  SELECT ordersSn FROM documentSerialNos CROSS JOIN documentLines ON documentLines.id = lineId
  CROSS JOIN documents ON documents.id = documentId
  WHERE serialNo = :serialNo AND goodsId = :goodsId AND state = 2
    AND ${kindIs((kind) => kind.stock === 'owned')} AND kind != 'openingStock'
    AND documentId NOT IN (:documentId, :sourceId)
  ORDER BY ${BOOKED_AT} DESC, documentId DESC LIMIT 1`

/** For a revoke or a correction: no serial number that the document gives up may have moved on. */
export function checkSerialNosSound(
  db: Database,
  { id: documentId, sourceId, lines }: StoredDocument,
  kept: Pick<DocumentLine, 'goodsId' | 'serialNos'>[] = [],
): void {
  for (const { goodsId, direction, lineStorehouseId: storehouseId, serialNos } of lines) {
    const stays = (serialNo: string) =>
      kept.some((line) => line.goodsId === goodsId && line.serialNos.includes(serialNo))
    for (const serialNo of serialNos.filter((own) => !stays(own))) {
      const move = { documentId, goodsId, direction, storehouseId, serialNo }
      if (!db.value(MOVED_ON, move)) continue
      const named = { documentId, sourceId: sourceId ?? 0, goodsId, serialNo }
      const mover = db.value<string>(MOVED_LAST_BY, named) ?? '相关单据'
      refuse(`序列号${serialNo}之后已有出入库，请先撤销${mover}`)
    }
  }
}

/**
 * After goods were counted or taken back: unless the company allows it, the warehouse may lack none, nor
 * may the batch of goods that are kept in batches.
 */
export function checkNoneLacking(
  db: Database,
  storehouseId: number,
  lines: Pick<StoredLine, 'goodsId' | 'batchId'>[],
  figure = judgedFigure(db),
): void {
  if (Number(readSetting(db, 'saleNegativeStore')) !== 2) return
  const usesBatches = Number(readSetting(db, 'goodsBatchEnable'))
  const ids = lines.map((line) => line.goodsId)
  const stockOf = readStock(db, ids, storehouseId)
  for (const { goodsId, batchId } of lines) {
    const goods = findGoods(db, goodsId)
    const isOfBatch = usesBatches && goods?.batchEnable && batchId
    const stock = isOfBatch ? readBatchStock(db, batchId, storehouseId) : stockOf(goodsId)
    if (stock[figure] >= 0) continue
    refuse(`商品【${goods?.name}】的${isOfBatch ? '批次' : ''}${NOUNS[figure]}不能为负数`)
  }
}
