/*
 * Lists the after-sales requests, shows one in detail and lets the shop decide it, each request
 * being found by its own number. Every read starts from the same joined query, and toReply turns a
 * row into what the app gets. A decision first passes through decided, which compares the stored
 * state with those the step allows. Agreeing moves a request from waitsForShop to waitsForParcel,
 * refusing closes it, and a refund is handed on to completeAfterSales.
 */
import {
  AFTER_SALES_STATE,
  type AfterSalesDetail,
  type AfterSalesGoods,
  LINKED_DOCUMENT,
  type LinkedDocument,
  type MemberOrdersAfterSales,
} from '@/features/shopOrders/afterSalesTypes'
import type { ReturnAddress } from '@/features/shop/settingsTypes'
import { findDocument } from '../../books/documents'
import { type Call, endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { readTime } from '../../frame/days'
import { readPage } from '../../frame/pages'
import { checkLockVersion, ok, refuse } from '../../frame/replies'
import { returnAddressOf } from '../../shop/front'
import { type AfterSalesRow, bringsGoods, changeRequest, completeAfterSales } from './index'
import { paidAmountOf } from '../convert'
import { readOrderLines, readShopOrder, type ShopOrderRow } from '../read'

const { waitsForShop, waitsForParcel, waitsForReceipt, completed, closed } = AFTER_SALES_STATE

/**
 * A row of the query below. Where both parents declare a field, the type from AfterSalesRow wins.
 * The two fields added here are for use in the backend, and toReply takes them out.
 */
interface RequestRow extends AfterSalesRow, Omit<MemberOrdersAfterSales, keyof AfterSalesRow> {
  documentId: number | null
  payRemark: string
}

/**
 * Callers append their own WHERE, so this must end with the join. The id of a row is the
 * request's, as orders.id is not selected.
 */
const REQUESTS = `
  SELECT requests.*, orders.ordersSn, memberName, clientId
  FROM memberOrderAfterSales AS requests JOIN memberOrderRows AS orders ON orders.id = orderId`

/** Money goes back online only where it came so. */
const isOnline = ({ tradeSn }: ShopOrderRow) => tradeSn !== ''

/**
 * Until a request is completed, the amount is worked out afresh from what the order has paid.
 * Afterwards the stored amount is shown, because by then the money has gone back. The pictures are
 * stored as JSON text, and a value that does not parse would make the whole reply fail.
 */
function toReply(db: Database, row: RequestRow): MemberOrdersAfterSales {
  const { id, orderId, documentId, payRemark, ...request } = row
  const order = readShopOrder(db, row.ordersSn)
  return {
    ...request,
    imgUrls: JSON.parse(String(row.imgUrls)),
    businessType: isOnline(order) ? 1 : 0,
    refundAmount: row.afterSalesState === completed ? row.refundAmount : paidAmountOf(db, order),
  }
}

function listRequests(call: Call) {
  const { db, input } = call
  // An empty filter becomes null, which switches off its condition in the query through the ":name
  // IS NULL OR" part.
  const text = (name: string) => input.text(name) || null
  // Turns '4,5' into the JSON text ["4","5"], which json_each unfolds into rows. The values are
  // texts, so the query casts its numeric columns to TEXT before comparing. Spaces are not
  // trimmed: '4, 5' would look for ' 5' and miss that state.
  const listed = (name: string) => text(name) && JSON.stringify(input.text(name).split(','))
  // The end time is exclusive. The request and order numbers match on any part and in either case,
  // while the delivery number must match exactly. The id settles the order of requests made at the
  // same moment, so that pages do not overlap.
  const sql = `${REQUESTS}
    WHERE requests.createTime >= :begin AND requests.createTime < :end
      AND (:sn IS NULL OR instr(upper(afterSalesSn), upper(:sn)))
      AND (:ordersSn IS NULL OR instr(upper(orders.ordersSn), upper(:ordersSn)))
      AND (:deliverySn IS NULL OR deliverySn = :deliverySn)
      AND (:type IS NULL OR afterSalesType = :type)
      AND (:states IS NULL OR CAST(afterSalesState AS TEXT) IN (SELECT value FROM json_each(:states)))
      AND (:clients IS NULL OR CAST(clientId AS TEXT) IN (SELECT value FROM json_each(:clients)))
      AND (:goodsSn IS NULL OR orderId IN (
        SELECT orderId FROM memberOrderLines JOIN skus ON skus.id = goodsId WHERE goodsSn = :goodsSn))
    ORDER BY requests.createTime DESC, requests.id DESC`
  // A missing time opens the range on its side, from 0 up to the largest safe integer.
  const values = {
    begin: readTime(input, 'beginTime') ?? 0,
    end: readTime(input, 'endTime') ?? Number.MAX_SAFE_INTEGER,
    sn: text('afterSalesSn'),
    ordersSn: text('ordersSn'),
    deliverySn: text('deliverySn'),
    type: text('afterSalesType'),
    goodsSn: text('goodsSn'),
    states: listed('afterSalesStateStr'),
    clients: listed('clientIdStr'),
  }
  const { rows, ...page } = readPage<RequestRow>(call, sql, values, {
    size: input.number('pageSize'),
  })
  return ok({ ...page, rows: rows.map((row) => toReply(db, row)) })
}

/**
 * The order by propertyId matters, since goodsOf takes the first value as the colour and the
 * second as the size. Goods with a single value have it shown as the colour, and their size stays
 * null.
 */
const SPECS = `
  SELECT specValues.id, name FROM skuSpecValues JOIN specValues ON specValues.id = propertyValueId
  WHERE goodsId = ? ORDER BY skuSpecValues.propertyId LIMIT 2`

function goodsOf(db: Database, orderId: number): AfterSalesGoods[] {
  return readOrderLines(db, [orderId]).map((line) => {
    const { id, goodsSn, goodsImg, unit, quantity, unitQuantity, price, truePrice } = line
    const [color, size] = db.all<{ id: number; name: string }>(SPECS, line.goodsId)
    // Rows with a videoId are left out, so that a video is not shown as the picture.
    const ownPicture =
      'SELECT url FROM goodsMedia WHERE goodsId = ? AND videoId IS NULL ORDER BY showOrder'
    return {
      id,
      goodsSn,
      goodsImg,
      unit,
      quantity,
      unitQuantity,
      price,
      truePrice,
      goodsName:
        db.value<string>('SELECT originalName FROM goods WHERE id = ?', line.goodsId) ?? '',
      actualPrice: truePrice,
      skuImgUrl: db.value<string>(ownPicture, line.goodsId) ?? '',
      colorId: color?.id ?? null,
      colorName: color?.name ?? '',
      sizeId: size?.id ?? null,
      sizeName: size?.name ?? '',
      isUseClientLastPrice: line.isUseClientLastPrice,
      promotionType: line.promotionType,
      promotionDiscount: line.promotionDiscount,
    }
  })
}

/** What has given her money and goods back, as the app tells the kinds apart. */
function linkedDocuments(db: Database, { documentId }: RequestRow): LinkedDocument[] {
  // There is no document before completion, nor when giving back produced none, and the list is
  // then empty.
  const document = documentId ? findDocument(db, documentId) : undefined
  if (!document) return []
  const { saleReturn, clientRecord, companyRecord } = LINKED_DOCUMENT
  // A document that is not a sale return is a record of money alone: the client's if it names a
  // client, otherwise the company's.
  const ofMoney = document.clientId ? clientRecord : companyRecord
  const kind = document.kind === 'saleReturn' ? saleReturn : ofMoney
  return [{ businessSn: document.ordersSn, kind }]
}

/**
 * The refusal stands in for a missing row, so callers need no check for undefined.
 */
const findRequest = (db: Database, afterSalesSn: string) =>
  db.get<RequestRow>(`${REQUESTS} WHERE afterSalesSn = ?`, afterSalesSn) ??
  refuse('售后单不存在或已被删除')

/**
 * Gives the latest request first, and includes those already closed or completed. The detail takes
 * its length as the number of requests, so the one being shown is counted too.
 */
const ofOrder = (db: Database, ordersSn: string) =>
  db.all<RequestRow>(`${REQUESTS} WHERE orders.ordersSn = ? ORDER BY requests.id DESC`, ordersSn)

function readDetail({ db, input }: Call) {
  const request = findRequest(db, input.text('afterSalesSn'))
  const order = readShopOrder(db, request.ordersSn)
  return ok({
    memberOrdersAfterSalesVO: toReply(db, request),
    afterSalesNumber: ofOrder(db, request.ordersSn).length,
    memberOrdersAfterSalesGoodsList: goodsOf(db, request.orderId),
    memberOrdersAfterSalesRelationDTO: {
      orderClientId: order.clientId,
      orderSalerId: order.salerId,
      wholesaleAccountId: order.accountId,
      businessList: linkedDocuments(db, request),
    },
    payTradeRefund: { remark: request.payRemark },
  } satisfies AfterSalesDetail)
}

/** The request, while it is in one of the states in which this can be decided. */
function decided(db: Database, afterSalesSn: string, ...states: number[]): RequestRow {
  const request = findRequest(db, afterSalesSn)
  // The state is read at the time of the call, not taken from what the app last showed. After one
  // approveRefund the request is completed, so a second one stops here and the money goes back
  // once.
  if (!states.includes(Number(request.afterSalesState))) refuse('该申请已处理，请刷新后重试')
  return request
}

function refuseRequest({ db, input }: Call) {
  const { afterSalesSn, refuseReason, refuseRemark } = input.jsonWith<
    Pick<MemberOrdersAfterSales, 'afterSalesSn' | 'refuseReason' | 'refuseRemark'>
  >(
    { afterSalesSn: 'text', refuseReason: 'number', refuseRemark: 'text' },
    'afterSalesSn',
    'refuseReason',
  )
  // Both 0 and something that is not a number end here, because a closed request should carry a
  // real reason.
  if (!Number(refuseReason)) refuse('请选择拒绝原因')
  // Agreeing to a return does not bind the shop: the request can still be refused until it is
  // refunded.
  const request = decided(db, afterSalesSn, waitsForShop, waitsForParcel, waitsForReceipt)
  changeRequest(db, request, {
    afterSalesState: closed,
    refuseReason: Number(refuseReason),
    refuseRemark: refuseRemark ?? '',
  })
  return ok()
}

/** She is told the company's one address, which must still be the one that the shop has seen. */
function agreeToReturn({ db, input }: Call) {
  const sent = input.jsonWith<ReturnAddress & { afterSalesSn: string }>(
    { afterSalesSn: 'text', id: 'number', optimisticLockVersion: 'number' },
    'afterSalesSn',
    'id',
  )
  const request = decided(db, sent.afterSalesSn, waitsForShop)
  if (!bringsGoods(request)) refuse('该申请仅退款，无需退货')
  const address = returnAddressOf(db)
  // The app sends the id of the address it showed, so a different current address is refused and
  // not silently used.
  if (!address || address.id !== Number(sent.id)) return refuse('退货地址不存在或已被删除')
  // The id stays the same when an address is edited, so the version is needed to notice a change
  // made since the shop saw it.
  checkLockVersion(address.optimisticLockVersion, sent.optimisticLockVersion)
  // The address is copied into the request, so a later edit of the shop's address does not change
  // what this buyer was told.
  const { sellerRecipientName, sellerCellphone, sellerRecipientArea, sellerToPoint } = address
  changeRequest(db, request, {
    afterSalesState: waitsForParcel,
    sellerRecipientName,
    sellerCellphone,
    sellerRecipientArea,
    sellerToPoint,
  })
  return ok()
}

function refund({ db, input, user }: Call) {
  const { afterSalesSn, salerId } = input.jsonWith<{ afterSalesSn: string; salerId?: number }>(
    { afterSalesSn: 'text', salerId: 'number' },
    'afterSalesSn',
  )
  const found = findRequest(db, afterSalesSn)
  // The type decides which states allow a refund, so the request is read once for its type before
  // decided checks it. With goods, the return must have been agreed to, but the refund need not
  // wait for waitsForReceipt. Without goods, it is paid straight from waitsForShop.
  const states = bringsGoods(found) ? [waitsForParcel, waitsForReceipt] : [waitsForShop]
  const request = decided(db, afterSalesSn, ...states)
  // Null and undefined both mean that no salesperson was chosen, and the staff check is then
  // skipped.
  const saler = salerId == null ? undefined : Number(salerId)
  if (saler && !db.get('SELECT 1 FROM staff WHERE id = ? AND isEnabled', saler)) {
    refuse('销售员不存在或已停用')
  }
  completeAfterSales(db, request, readShopOrder(db, request.ordersSn), user, saler)
  return ok()
}

const PATH = '/memberOrdersAfterSales'
/**
 * Deciding a request needs this right, while the reading endpoints ask only for shopOrderView.
 */
const RIGHT = 'memberOrderRefund'

/** The requests by their own numbers. */
export const requestEndpoints = [
  endpoint(`${PATH}/queryAfterSalesForManage.ac`, 'shopOrderView', listRequests),
  endpoint(`${PATH}/getMemberOrdersAfterSalesDetail.ac`, 'shopOrderView', readDetail),
  endpoint(`${PATH}/getSimpleAfterSalesListByOrdersSn.ac`, 'shopOrderView', ({ db, input }) =>
    ok(ofOrder(db, input.text('ordersSn')).map((row) => toReply(db, row))),
  ),
  endpoint(`${PATH}/refuseAfterSalesApply.ac`, RIGHT, refuseRequest),
  endpoint(`${PATH}/approveAfterSalesApply.ac`, RIGHT, agreeToReturn),
  endpoint(`${PATH}/approveRefund.ac`, RIGHT, refund),
]
