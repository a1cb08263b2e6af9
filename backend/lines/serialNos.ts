/*
 * Lists the serial numbers that the line editor of a document can show. One endpoint gives the
 * numbers to choose from for one goods number in one storehouse; the other gives those already on
 * a document or, without one, those in stock. The request decides which of the queries below runs,
 * and its rows go out unchanged. Remarks are kept apart from the numbers, so the queries on stock,
 * sales and documents join them and send an empty text where there is none.
 */
import type { SerialRow } from '@/domain/lines/rules/serialNos'
import { findDocument } from '../books/documents'
import { askedStorehouse, checkMayView, stockWithin } from '../books/scope'
import { endpoint } from '../frame/area'
import { ok } from '../frame/replies'

/**
 * Three sources are merged, and UNION drops repeats, so a number that is both in stock and on the
 * document appears once. The second source keeps a document's own numbers on offer even if they
 * are not in stock. The third calls its column lineStorehouseId, but a UNION takes its names from
 * the first SELECT, so the outer query can filter all three by storehouseId. That outer filter
 * also narrows the document branches to the goods asked about.
 */
const OFFERED = `
  SELECT serialNo, coalesce(noted.remark, '') AS remark, storehouseId, storehouses.name AS storehouseName
  FROM (
    SELECT goodsId, storehouseId, serialNo FROM serialNoStock
    WHERE goodsId = (SELECT id FROM skus WHERE goodsSn = :goodsSn)
    UNION
    SELECT goodsId, storehouseId, serialNo
    FROM documents JOIN documentLines ON documents.id = documentId
    JOIN documentSerialNos ON lineId = documentLines.id
    WHERE ordersSn = :ordersSn AND state = 2
    UNION
    -- For a pending store-out: those that its order has taken, and that have not left yet.
    SELECT goodsId, lineStorehouseId, serialNo
    FROM documents JOIN documentLines AS line ON documentId = sourceId
    JOIN documentSerialNos ON lineId = line.id
    WHERE ordersSn = :ordersSn AND kind = 'pendingOut' AND direction < 0 AND serialNo NOT IN (
      SELECT serialNo FROM documentLines JOIN documentSerialNos ON lineId = documentLines.id
      JOIN documents ON documents.id = documentId
      WHERE sourceLineId = line.id AND kind = 'storeOut' AND state = 2))
  JOIN skus ON skus.id = goodsId JOIN storehouses ON storehouses.id = storehouseId
  LEFT JOIN serialNoRemarks AS noted USING (goodsId, serialNo)
  WHERE goodsSn = :goodsSn AND storehouseId = :storehouseId ORDER BY serialNo`

/** In every warehouse whose stock she may see, that which is asked about first. */
const inStock = (onlyStore?: number) => `
  SELECT serialNo, coalesce(noted.remark, '') AS remark, storehouseId, storehouses.name AS storehouseName
  FROM serialNoStock JOIN storehouses ON storehouses.id = storehouseId
  LEFT JOIN serialNoRemarks AS noted USING (goodsId, serialNo)
  WHERE goodsId = (SELECT id FROM skus WHERE goodsSn = ?) AND ${stockWithin(onlyStore)}
  ORDER BY storehouseId != ?, storehouseId, serialNo`

const FROM_SALES = 31

// Whichever warehouse sold it, it can come back into the one that is asked about.
const RETURNABLE = `
  SELECT serialNo, coalesce(noted.remark, '') AS remark,
    storehouses.id AS storehouseId, storehouses.name AS storehouseName
  FROM soldSerialNos JOIN storehouses ON storehouses.id = :storehouseId
  LEFT JOIN serialNoRemarks AS noted USING (goodsId, serialNo)
  WHERE goodsId = (SELECT id FROM skus WHERE goodsSn = :goodsSn) ORDER BY serialNo`

// A store-out's lines go by the ids of its order's, and a pending one has no others.
const OF_ORDER = `
  SELECT goodsSn, serialNo, coalesce(noted.remark, '') AS remark, storehouseId, storehouses.name AS storehouseName,
    iif(kind = 'storeOut', sourceLineId, lineId) AS ordersDtId
  FROM documents JOIN documentLines ON documentId = iif(kind = 'pendingOut', sourceId, documents.id)
  JOIN documentSerialNos ON lineId = documentLines.id
  JOIN skus ON skus.id = goodsId JOIN storehouses ON storehouses.id = storehouseId
  LEFT JOIN serialNoRemarks AS noted USING (goodsId, serialNo)
  WHERE ordersSn = ? ORDER BY lineId, serialNo`

// A count keeps them with its sub-orders. Only she who counts sees what she has not saved yet.
const OF_COUNT = `
  SELECT DISTINCT goodsSn, value ->> 'serialNo' AS serialNo, value ->> 'remark' AS remark
  FROM countSubOrders JOIN countEntries ON subOrderId = countSubOrders.id JOIN skus ON skus.id = goodsId,
    json_each(iif(handlerId = ?, coalesce(changed, saved), saved), '$.serialNos')
  WHERE documentId = ?`

export const serialNoEndpoints = [
  endpoint('/admin/inner/goods/goodssn/goodsSnListJSONForSnlistEditNew.ac', (call) => {
    const { db, input } = call
    const wanted = {
      goodsSn: input.text('goodsSn'),
      storehouseId: askedStorehouse(call),
    }
    // Only this type is answered from the sold numbers; any other type, or none, gets the offered
    // ones.
    if (input.number('type') === FROM_SALES) return ok(db.all<SerialRow>(RETURNABLE, wanted))
    return ok(db.all<SerialRow>(OFFERED, { ...wanted, ordersSn: input.text('ordersSn') }))
  }),

  // Those of an order or, asked by goods number, those in stock.
  endpoint('/admin/inner/goods/goodssn/goodsSnListJSONForSnlistEdit.ac', (call) => {
    const { db, input } = call
    const [goodsSn, ordersSn] = [input.text('goodsSn'), input.text('ordersSn')]
    // Nothing is found for an order number that is missing or unknown, and the steps below allow
    // for that.
    const order = findDocument(db, ordersSn)
    // Must come before any numbers are read, since the queries by document do not look at the
    // user's scope themselves.
    if (order) checkMayView(call.user.scope, order)
    // The user's id is bound first: it decides between the unsaved and the saved state of each
    // sub-order.
    if (order?.kind === 'count') return ok(db.all<SerialRow>(OF_COUNT, call.user.id, order.id))
    // An order number takes precedence over a goods number, so an unknown order gives an empty
    // list and not the stock. Stock is reached only with a goods number alone.
    if (ordersSn || !goodsSn) return ok(db.all<SerialRow>(OF_ORDER, ordersSn))
    const storehouseId = askedStorehouse(call)
    // The query sorts by whether the storehouse differs from the one asked about, which is 0 for
    // that one and 1 for the others. Asked about 3 with stock in 1, 3 and 5, it lists 3, 1, 5.
    return ok(db.all<SerialRow>(inStock(call.user.scope.stock), goodsSn, storehouseId))
  }),
]
