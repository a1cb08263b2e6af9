/*
 * Serves two requests about sale returns: saving one, and telling how much of given goods is in
 * stock and how much a client may still bring back. A save runs through checking the request's
 * shape, booking, an optional delivery and the reply that sales use too. The counts come from one
 * query over the client's booked sales and returns.
 */
import type { SaveReturnRequest } from '@/features/sales/types'
import { readDocument } from '../books/documents'
import { saveDelivery } from '../delivery/shipping/deliveries'
import { GOODS_LIST_SHAPE, storedCountsOf, type WantedCount } from '../documents/storedCounts'
import { endpoint } from '../frame/area'
import { type Database, IN_LIST } from '../frame/database'
import { readSetting } from '../frame/settings'
import type { Shape } from '../frame/shapes'
import { SAVE_ORDER_REQUEST_SHAPE as SALE_SHAPE } from './orderEndpoints'
import { saveReply } from './readOrder'
import { saveReturn } from './saving/saveReturn'

const BATCH_SHAPE = { batchSn: 'text', produceDate: 'number', expireDate: 'number' } as const

/**
 * A return is checked like a sale with a few members more. Element 0 of a list in a shape
 * describes the list's elements, so the sale's own is taken and widened.
 */
const SAVE_RETURN_SHAPE: Shape<SaveReturnRequest> = {
  saveType: 'text',
  order: { ...SALE_SHAPE.order, payOrCharge: 'number', sourceSn: 'text', outOrderSn: 'text' },
  saleGoods: [
    { ...SALE_SHAPE.saleGoods[0], ...BATCH_SHAPE, type: 'number', copyTimeStamp: 'number' },
  ],
  saleCombinedPays: SALE_SHAPE.saleCombinedPays,
  orderDelivery: SALE_SHAPE.orderDelivery,
}

/** In main units: what the client has taken, also in exchange, less what she has brought back. */
const RETURNABLE = `
  SELECT goodsSn AS serialNo, max(round(total(-direction * quantity), 6), 0) AS returnNum
  FROM documents CROSS JOIN documentLines ON documents.id = documentId JOIN skus ON skus.id = goodsId
  WHERE clientId = ? AND state = 2 AND +kind IN ('sale', 'saleReturn') AND +goodsSn ${IN_LIST}
    AND +businessTime >= ?
  GROUP BY goodsId`

/** What was sold before this moment is past the return validity. */
const returnableSince = (db: Database) =>
  Date.now() - (Number(readSetting(db, 'returnGoodValidDay')) || 30) * 86_400_000

export const returnEndpoints = [
  endpoint(
    '/admin/inner/sale/rejectWholesaleOrdersSave.ac',
    'wholesaleRejectOrderEdit',
    ({ db, input, user }) => {
      const request = input.jsonWith<SaveReturnRequest>(
        SAVE_RETURN_SHAPE,
        'order',
        'saleGoods',
        'saleCombinedPays',
      )
      // The document must be booked before a delivery can be attached to it, and saveReply comes
      // last because it reads that delivery back.
      const order = readDocument(db, saveReturn(db, request, user))
      if (request.orderDelivery) saveDelivery(db, order, request.orderDelivery)
      return saveReply(db, order)
    },
  ),

  endpoint(
    '/admin/inner/sale/getGoodsStoreAndReturnCount.ac',
    'wholesaleRejectOrderEdit',
    (call) => {
      const { db, input } = call
      const listIn = (field: string) => input.jsonList<WantedCount>(GOODS_LIST_SHAPE, field)
      // With 10 sold and 3 brought back within the period, returnNum is 7; with more back than
      // sold it is 0. The period limits sales and returns alike, and goods without a line in it
      // are missing from the list. It lasts 30 days where the setting is absent or 0.
      const goodsSns = listIn('goodsReturnList').map(({ goodsSn }) => goodsSn)
      const clientId = input.requiredNumber('clientId')
      return {
        goodsStoredList: storedCountsOf(call, listIn('goodsList')),
        goodsSaleReturnList: db.all(
          RETURNABLE,
          clientId,
          JSON.stringify(goodsSns),
          returnableSince(db),
        ),
      }
    },
  ),
]
