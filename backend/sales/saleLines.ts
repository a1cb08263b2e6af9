/*
 * Turns the goods of a sale request into lines that can be booked, and checks them against the
 * saved order and the warehouse. First toLine builds a line and refuses bad figures, then
 * checkLinesKept guards what a saved order must retain, and checkStock looks at quantities,
 * batches and serial numbers. Nothing is written here: a check passes silently or ends in refuse.
 * For a changed order the stock checks count what it already holds as its own.
 */
import type { SaleGood } from '@/features/sales/types'
import { add, multiply, pricePrecisionOf } from '../books/amounts'
import { judgedFigure, readBatchStock, readSerialNos, readStock } from '../books/stock'
import { DIRECTION, type DocumentLine, STATE, type StoredDocument } from '../books/types'
import { isAmount } from '../documents/checks'
import type { User } from '../frame/area'
import type { Database } from '../frame/database'
import { refuse } from '../frame/replies'
import { readSetting } from '../frame/settings'
import type { GoodsRow } from '../books/catalogue/read'

export interface SaleLine extends Omit<
  DocumentLine,
  'id' | 'sourceLineId' | 'lineStorehouseId' | 'costPrice' | 'countedNumber'
> {
  /**
   * Missing on a new line, present on one that continues a stored line.
   */
  id?: number
  goods: Pick<GoodsRow, 'name' | 'batchEnable'>
}

type UnitRow = Pick<GoodsRow, 'name' | 'isOnSale' | 'batchEnable'> & { rate: number }

/** The line to book. Its rate, main units and amount are the back end's own. */
export function toLine(db: Database, good: SaleGood, stored?: StoredDocument): SaleLine {
  const { goodId: goodsId, unitId, unitQuantity, price, discount, truePrice, batchId } = good
  const sql = `
    SELECT name, isOnSale, batchEnable, rate FROM goods JOIN goodsUnits ON goodsId = goods.id
    WHERE goods.id = ? AND goodsUnits.unitId = ?`
  const goods = db.get<UnitRow>(sql, goodsId, unitId) ?? refuse('单据中有商品或单位已被删除')
  // Stopped goods may stay in an order that already has them, whatever the unit, but cannot enter
  // another.
  const before = stored?.lines.filter((line) => line.goodsId === goodsId) ?? []
  if (!goods.isOnSale && before.length === 0) refuse(`【${goods.name}】已停用，不能开单`)
  // Runs before the figures are used, as everything below multiplies or compares them.
  if (![unitQuantity, price, discount, truePrice].every(isAmount) || unitQuantity === 0) {
    refuse(`【${goods.name}】的数量或价格不正确`)
  }
  if (good.isGift && !Number(readSetting(db, 'openGiftConfig'))) refuse('未开启开单标记赠品')
  // The id alone is not enough: a batch of other goods is refused as well.
  if (batchId && !db.get('SELECT 1 FROM batches WHERE id = ? AND goodsId = ?', batchId, goodsId)) {
    refuse(`【${goods.name}】的批次不存在`)
  }
  // Duplicates are dropped before counting. The limit is the quantity in the line's own unit,
  // before the rate is applied.
  const serialNos = [...new Set(good.serialNos)]
  if (serialNos.length > unitQuantity) refuse(`【${goods.name}】选中的序列号数量大于商品的数量`)

  // Two boxes at a rate of 24 and a true price of 44 give quantity 48 and trueAmount 88; as a gift
  // the amount is 0. The id survives only while goods and unit are the same, so a changed unit
  // makes a new line.
  return {
    ...{ goods, goodsId, unitId, unitQuantity, price, discount, truePrice, serialNos },
    id: before.find((line) => line.id === good.orderGoodsId && line.unitId === unitId)?.id,
    rate: goods.rate,
    quantity: multiply(unitQuantity, goods.rate),
    direction: DIRECTION.out,
    isGift: good.isGift ? 1 : 0,
    trueAmount: good.isGift ? 0 : multiply(truePrice, unitQuantity, pricePrecisionOf(db)),
    batchId: batchId ?? null,
    remark: good.remark,
  }
}

/** What may not be taken out of a saved order: stored-out goods, and draft lines without the right. */
export function checkLinesKept(stored: StoredDocument, lines: SaleLine[], user: User): void {
  const keepsDraftLines =
    stored.state === STATE.draft && !user.can('wholesaleOrdersDeleteDraftGoods')
  // Draft lines are matched by goods and unit, so lowering a quantity needs no right. Lines with
  // goods stored out are matched by id, and quantities are compared in main units: with 48 out, 47
  // is refused and 48 passes.
  for (const { id, goodsId, unitId, outNumber, batchId } of stored.lines) {
    if (
      keepsDraftLines &&
      !lines.some((line) => line.goodsId === goodsId && line.unitId === unitId)
    ) {
      refuse('无操作权限，请联系管理员授权‘销售-销售单-删除草稿单商品’')
    }
    if (outNumber === 0) continue
    const line = lines.find((other) => other.id === id) ?? refuse('该商品已出库，不允许删除')
    if (line.quantity < outNumber) refuse('该商品已出库，修改后的数量不能小于已出库数量')
    if (line.batchId !== batchId) refuse('该商品已出库，不允许修改批次')
  }
}

function totalsBy<Line>(
  lines: Line[],
  keyOf: (line: Line) => number | null,
  of: (line: Line) => number,
) {
  // A key that never occurred reads as 0. Null is a key too and gathers the lines without a batch.
  const totals = new Map<number | null, number>()
  for (const line of lines) totals.set(keyOf(line), add(totals.get(keyOf(line)) ?? 0, of(line)))
  return (key: number | null) => totals.get(key) ?? 0
}

/** What a sale asks of a warehouse. `held` is the order itself, if it was sold before. */
interface Demand {
  lines: SaleLine[]
  storehouseId: number
  held: StoredDocument | undefined
}

function checkNegativeStock(db: Database, { lines, storehouseId, held }: Demand): void {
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
  // Goods of a deferred sale leave the `number` figure when they are stored out, so just that part
  // may be counted as already taken.
  const onlyStoredOut = figure === 'number' && held?.isDeferred
  const taken = totalsBy(
    held?.lines ?? [],
    (line) => line.goodsId,
    (line) => (onlyStoredOut ? line.outNumber : line.quantity),
  )
  for (const { goodsId, goods } of lines) {
    // Raising a sale from 10 to 12 asks for 2 more. Where nothing more is asked, even a stock
    // below 0 does not block the change.
    const more = add(needed(goodsId), -taken(goodsId))
    if (more > 0 && more > stockOf(goodsId)[figure]) refuse(`【${goods.name}】库存不足，不能出售`)
  }
}

function checkBatches(db: Database, { lines, storehouseId, held }: Demand): void {
  if (!Number(readSetting(db, 'goodsBatchEnable'))) return
  const byBatch = (some: Pick<DocumentLine, 'batchId' | 'quantity'>[]) =>
    totalsBy(
      some,
      (line) => line.batchId,
      (line) => line.quantity,
    )
  const [needed, taken] = [byBatch(lines), byBatch(held?.lines ?? [])]
  for (const { batchId, goods } of lines.filter((line) => line.goods.batchEnable)) {
    if (!batchId) refuse(`【${goods.name}】开启了批次功能,请选择对应批次信息`)
    const { availableNumber } = readBatchStock(db, batchId, storehouseId)
    // The floor of 0 lets an unchanged or lowered quantity pass when the batch is already below 0.
    if (add(needed(batchId), -taken(batchId)) > Math.max(availableNumber, 0)) {
      refuse(`【${goods.name}】商品批次库存不足,请采购后销售`)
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
      // Deleting as it goes means that a number used on two lines fails the second time.
      if (!free.delete(serialNo)) refuse(`序列号${serialNo}不在该仓库中或已出售`)
    }
  }
}

/**
 * The first broken rule ends the call, so this order decides which message the user sees.
 */
export function checkStock(db: Database, demand: Demand): void {
  checkNegativeStock(db, demand)
  checkBatches(db, demand)
  checkSerialNos(db, demand)
}
