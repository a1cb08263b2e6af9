/*
 * Reads the order lines that leave a warehouse and shapes them either as the goods behind one
 * listed row or as a printed pick list. Both go through readLines, which selects from the view
 * pickableLines and gives quantities in each line's unit. A line carries two remainders, waiting
 * and unpicked, and restOf says which one counts for the shop.
 */
import type { OrderGoods, OrderLine } from '@/features/stock/picking/types'
import type { PrintableStoreOrder } from '@/features/stock/print/storeOrder'
import { groupBy, uniqueArray } from '@/foundation/core/collections/collections'
import { divide } from '../../books/amounts'
import { readAsked } from '../../books/documents'
import { usesStoreOut } from '../../books/stock'
import type { Call } from '../../frame/area'
import { type Database, IN_LIST } from '../../frame/database'
import { refuse } from '../../frame/replies'
import type { Rest } from './orders'

/** The kinds of document whose goods leave a warehouse. */
export const ORDER_KINDS = ['sale', 'saleReturn', 'purchaseReturn', 'transfer'] as const

/**
 * The result serves as a key, as in line[restOf(db)], so it has to be the name of a column that
 * readLines selects.
 */
export const restOf = (db: Database): Rest => (usesStoreOut(db) ? 'waiting' : 'unpicked')

/** A row of `pickableLines` with its goods. Quantities are in the line's unit. */
export interface PickableLine extends Record<Rest | 'picked' | 'storedOut', number> {
  id: number
  documentId: number
  rate: number
  goodsId: number
  spuId: number
  goodsSn: string
  goodsName: string
  imgUrl: string
  barCode: string
  remark: string
  /** Null where the goods have none. */
  skuProperty?: string
  unitId?: number
  unitName?: string
  batchId?: number
  batchSn?: string
  storageLocationNames: string[]
}

/**
 * Lines come by document id and then showOrder, whatever the order of the ids passed in.
 * skuProperty is what follows originalName and one separator in the goods' name: with 'Chips Red'
 * and 'Chips' the cut starts at character 7 and gives 'Red', and with equal names it gives null.
 */
export function readLines(db: Database, documentIds: number[]): PickableLine[] {
  const sql = `
    SELECT line.id, documentId, line.rate, waiting, unpicked, picked, storedOut, line.remark,
      line.goodsId, spuId, goodsSn, originalName AS goodsName, imgUrl, barCode, batchId, batchSn,
      nullif(substr(goods.name, length(originalName) + 2), '') AS skuProperty,
      nullif(line.unitId, 0) AS unitId, units.name AS unitName,
      (SELECT json_group_array(name) FROM (
        SELECT name FROM goodsStorageLocations JOIN storageLocations ON id = locationId
        WHERE goodsId = line.goodsId AND storehouseId = lineStorehouseId ORDER BY position, name
      )) AS locations
    FROM pickableLines AS line CROSS JOIN goods ON goods.id = line.goodsId
    LEFT JOIN units ON units.id = line.unitId LEFT JOIN batches ON batches.id = batchId
    WHERE documentId ${IN_LIST} ORDER BY documentId, line.showOrder`
  // Goods without a location give the text '[]', so the parse yields an empty array and not null.
  return db
    .all<PickableLine & { locations: string }>(sql, JSON.stringify(documentIds))
    .map(({ locations, ...line }) => ({ ...line, storageLocationNames: JSON.parse(locations) }))
}

export function skuOf({ goodsSn, skuProperty, unitId, unitName, batchId, batchSn }: PickableLine) {
  return { goodsSn, skuProperty, unitId, unitName, batchId, batchSn }
}

/** A row of either pick list: a store document, a sale, or one picking of a sale. */
export function readOrderGoods(call: Call): OrderGoods[] {
  const { db, input } = call
  // The listed row may be a sale or a store document. For a store document the lines are read from
  // the order it serves, through sourceId.
  const listed = readAsked(call, input.text('businessSn'), 'sale', 'pendingOut', 'storeOut')
  const isSale = listed.kind === 'sale'
  const pickingOrderId = input.number('pickingOrderId')

  /** What a done row has of the line. */
  function doneOf({ id, rate }: PickableLine): number | undefined {
    const sql = 'SELECT total(quantity) FROM picks WHERE pickingOrderId = ? AND lineId = ?'
    // total() gives 0, not null, for a line that this picking left alone, and the filter below
    // then drops it.
    if (pickingOrderId) return db.value<number>(sql, pickingOrderId, id)
    // Undefined means that the row is still to be done, so the filter falls back on the rest. A 0
    // would hide the line.
    if (listed.kind !== 'storeOut') return undefined
    // Store documents count in the main unit, so 48 at a rate of 24 becomes 2. An order line that
    // the document lacks counts as 0.
    return divide(listed.lines.find((line) => line.sourceLineId === id)?.quantity ?? 0, rate)
  }

  const lines = readLines(db, [isSale ? listed.id : (listed.sourceId ?? 0)])
    .map((line) => ({ ...line, done: doneOf(line), rest: isSale ? line.unpicked : line.waiting }))
    .filter(({ done, rest }) => (done ?? rest) > 0)
  // Lines of one spuId, such as two batches of the same goods, become one entry with several SKUs.
  return [...groupBy(lines, (line) => line.spuId).values()].flatMap((ofItem) => {
    const skuList = ofItem.map((line): OrderLine => ({
      ...skuOf(line),
      id: line.id,
      relatedDtId: isSale ? undefined : line.id,
      pendingUnitQuantity: line.rest,
      pickedUnitQuantity: line.done ?? (isSale ? line.picked : line.storedOut),
    }))
    // The name, picture and property shown for the item are those of its first line.
    return ofItem.slice(0, 1).map(({ spuId, goodsId, goodsName, imgUrl, skuProperty }) => ({
      spuId,
      goodId: goodsId,
      goodsName,
      imgUrl,
      skuProperty,
      goodsNum: skuList.length,
      skuList,
    }))
  })
}

/** A line is printed with what has been picked of it, or while that is nothing with what is to pick. */
export function printablePickList(call: Call, sn: string, lineIds?: number[]): PrintableStoreOrder {
  const { db } = call
  // A number given twice is printed once: 'A,B,A' reads A and B.
  const orders = uniqueArray(sn.split(',')).map((one) => readAsked(call, one, ...ORDER_KINDS))
  // Without lineIds, or with an empty list, all lines of the orders are printed.
  const lines = readLines(
    db,
    orders.map(({ id }) => id),
  ).filter(({ id }) => !lineIds?.length || lineIds.includes(id))
  if (lines.length === 0) refuse('没有可打印的商品')
  // IN matches each row once, so two orders of one client print its name once. A null id matches
  // nothing.
  const names = (column: string, table: string, ids: (number | null)[]) =>
    db.value<string>(
      `SELECT group_concat(${column}, '、') FROM ${table} WHERE id ${IN_LIST}`,
      JSON.stringify(ids),
    )
  return {
    order: {
      orderSn: orders.map(({ ordersSn }) => ordersSn).join('、'),
      clientName: names(
        'clientName',
        'clients',
        orders.map(({ clientId }) => clientId),
      ),
      storehouseName: names(
        'name',
        'storehouses',
        orders.map(({ storehouseId }) => storehouseId),
      ),
      remark: uniqueArray(orders.flatMap(({ remark }) => remark || [])).join('；'),
    },
    orderGoods: lines.map(({ id, goodsSn, barCode, ...line }) => ({
      id,
      goodsSn,
      barCode,
      goodName: line.goodsName,
      unit: line.unitName,
      specs: [line.skuProperty, line.batchSn].filter(Boolean).join(' '),
      woutNumber: line.picked || line[restOf(db)],
      storageLocations: line.storageLocationNames.join('、'),
      dtRemark: line.remark,
    })),
  }
}
