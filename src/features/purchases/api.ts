/*
 * Reads purchases and their returns: one document, a page of the list, the serial numbers of an
 * order, and which goods are not on sale in the micro-shop. The kind passed in supplies the path
 * or the serial type, so the same functions serve both. They treat failure differently: a document
 * without an order throws, refused serial numbers become an empty list, and the shop check
 * swallows its request's failure.
 */
import { type DocumentPage, getDocumentPage } from '@/domain/documents/documentApi'
import type { PicturePaths } from '@/domain/documents/picturesApi'
import type { SerialRow } from '@/domain/lines/rules/serialNos'
import { getOrderSerialNos, SERIAL_FROM_TYPE } from '@/domain/lines/serialNoApi'
import {
  accepted,
  diraServices,
  type Envelope,
  isRefused,
  RequestError,
  StatusCode,
} from '@/foundation/core/http'
import type { PurchaseKind } from './kinds'
import type { PurchaseDetail, PurchaseLine, PurchaseRow } from './types'
import { type PurchaseReply, toPurchaseDetail, toPurchaseOrder } from './wire'

export async function getPurchase(kind: PurchaseKind, purchaseSn: string): Promise<PurchaseDetail> {
  const reply = await diraServices.post<Envelope & PurchaseReply>(kind.paths.get, undefined, {
    params: { purchaseSn },
  })
  // Comes before the test for an order, so that 'badReply' is kept for a reply which passed this
  // check and still carries none.
  accepted(reply)
  if (!reply.order) throw new RequestError('badReply')
  return toPurchaseDetail(reply)
}

export async function getPurchasePage(
  kind: PurchaseKind,
  query: object,
): Promise<DocumentPage<PurchaseRow>> {
  const page = await getDocumentPage<PurchaseRow>(kind, query)
  return { ...page, rows: page.rows.map(toPurchaseOrder) }
}

export const serialTypeOf = ({ isReturn }: PurchaseKind) =>
  isReturn ? SERIAL_FROM_TYPE.FROMPURCHASERETURN : SERIAL_FROM_TYPE.FROMPURCHASE

/** Asks only where the order's goods can have any. A refusal means that there are none. */
export async function getPurchaseSerialNos(
  kind: PurchaseKind,
  purchaseSn: string,
  orderGood: readonly PurchaseLine[],
): Promise<SerialRow[]> {
  if (!orderGood.some((line) => line.serialnoEnable)) return []
  return getOrderSerialNos(purchaseSn, serialTypeOf(kind)).catch((error: unknown) => {
    // Other errors go on to the caller, who would otherwise take an order with serial numbers for
    // one without.
    if (!isRefused(error)) throw error
    return []
  })
}

/** Purchases and their returns share these. */
export const PURCHASE_PICTURE_PATHS: PicturePaths = {
  list: '/admin/inner/orders/purchase/images/purchaseOrdersImgs.ac',
  attach: '/admin/inner/orders/purchase/images/uploadOrdersImage.ac',
  remove: '/admin/inner/orders/purchase/images/deleteOrdersImage.ac',
}

/** The ids of those that are not on sale in the micro-shop. None when that cannot be found out. */
export async function checkGoodsList(goodsSns: string[]): Promise<number[]> {
  if (goodsSns.length === 0) return []
  const path = '/admin/shop/wechat/commodity/checkIsCommodityGoods.ac'
  const reply = await diraServices
    .post<Envelope<number[] | null>>(path, goodsSns)
    .catch(() => undefined)
  // A null object with a success status also becomes an empty list, so an empty answer does not
  // prove that all the goods are on sale.
  return (reply?.statusCode === StatusCode.success && reply.object) || []
}
