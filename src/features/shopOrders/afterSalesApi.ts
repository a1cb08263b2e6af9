import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  type RowsPage,
  type SaveTicket,
  unlessFailed,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { markStale } from '@/foundation/platform'
import type { ReturnAddress } from '@/features/shop/settingsTypes'
import type { AfterSalesDetail, AfterSalesGoods, MemberOrdersAfterSales } from './afterSalesTypes'

/** Unlike its neighbours, it lies directly on the server. */
const PATH = '/memberOrdersAfterSales'

const BLANK_REQUEST: MemberOrdersAfterSales = {
  ...{ afterSalesSn: '', ordersSn: '', afterSalesType: '', afterSalesState: '', businessType: '' },
  ...{ refuseReason: 0, refuseRemark: '', deliverySn: '', memberName: '', createTime: 0 },
  ...{ sellerRecipientName: '', sellerCellphone: '', sellerRecipientArea: '', sellerToPoint: '' },
  ...{ reason: '', refundAmount: null, imgUrls: [] },
}

const BLANK_GOODS: AfterSalesGoods = {
  ...{ id: 0, goodsSn: '', goodsName: '', goodsImg: '', skuImgUrl: '', unit: '' },
  ...{ quantity: 0, unitQuantity: 0, packetNumber: null, price: 0, truePrice: 0, actualPrice: 0 },
  ...{ colorId: null, colorName: '', sizeId: null, sizeName: '', isUseClientLastPrice: 0 },
  ...{ promotionType: '', promotionDiscount: null },
}

const NO_RELATION: AfterSalesDetail['memberOrdersAfterSalesRelationDTO'] = {
  ...{ orderClientId: null, orderSalerId: null, wholesaleAccountId: null },
  businessList: [],
}

const toRequest = (sent: Sent<MemberOrdersAfterSales> | null | undefined) =>
  filled(BLANK_REQUEST, sent ?? {})

/** `total` counts the pages. */
export async function getAfterSalesPage(query: object) {
  const reply = await diraServices.postEncode<
    Envelope<RowsPage<Sent<MemberOrdersAfterSales>> | null>
  >(`${PATH}/queryAfterSalesForManage.ac`, query)
  return pageOf(accepted(reply) ?? undefined, toRequest)
}

export async function getAfterSales(afterSalesSn: string): Promise<AfterSalesDetail> {
  const reply = await diraServices.post<Envelope<Sent<AfterSalesDetail> | null>>(
    `${PATH}/getMemberOrdersAfterSalesDetail.ac`,
    undefined,
    { params: { afterSalesSn } },
  )
  const sent = accepted(reply) ?? {}
  return {
    memberOrdersAfterSalesVO: toRequest(sent.memberOrdersAfterSalesVO),
    afterSalesNumber: sent.afterSalesNumber ?? 0,
    memberOrdersAfterSalesGoodsList: (sent.memberOrdersAfterSalesGoodsList ?? []).map((line) =>
      filled(BLANK_GOODS, line),
    ),
    memberOrdersAfterSalesRelationDTO: filled(NO_RELATION, sent.memberOrdersAfterSalesRelationDTO),
    payTradeRefund: filled({ remark: '' }, sent.payTradeRefund ?? {}),
  }
}

/** All requests after one order. */
export async function getSimpleAfterSalesListByOrdersSn(ordersSn: string) {
  const reply = await diraServices.post<Envelope<Sent<MemberOrdersAfterSales>[] | null>>(
    `${PATH}/getSimpleAfterSalesListByOrdersSn.ac`,
    undefined,
    { params: { ordersSn } },
  )
  return (accepted(reply) ?? []).map(toRequest)
}

/** Sends the shop's decision, and tells the lists even when the answer is lost. */
async function deciding(action: string, body: object, failure: string, ticket: SaveTicket) {
  try {
    const reply = await diraServices.post<Envelope>(`${PATH}/${action}.ac`, body, { ticket })
    accepted(reply, failure)
    return true
  } finally {
    markStale('shopOrders')
  }
}

export type Refusal = Pick<MemberOrdersAfterSales, 'afterSalesSn' | 'refuseReason' | 'refuseRemark'>

export const refuseAfterSalesApply = (refusal: Refusal, ticket: SaveTicket) =>
  deciding('refuseAfterSalesApply', refusal, '提交失败', ticket)

/** Tells the buyer where to send the goods. */
export const approveAfterSalesApply = (
  afterSalesSn: string,
  address: ReturnAddress,
  ticket: SaveTicket,
) => deciding('approveAfterSalesApply', { ...address, afterSalesSn }, '发送失败', ticket)

/** The return is put down to `salerId`, where one was chosen. */
export async function approveRefund(
  afterSalesSn: string,
  salerId: number | undefined,
  ticket: SaveTicket,
) {
  try {
    return await deciding('approveRefund', { afterSalesSn, salerId }, '退款失败！', ticket)
  } finally {
    markStale('documents')
    markStale('stock')
    markStale('balances')
  }
}

/** Whether the member of staff can still sign in. */
export async function isStaffEnabled(id: number): Promise<boolean> {
  type Reply = { user?: { status?: number | null } | null }
  const reply = await unlessFailed(
    diraServices.get<Reply>('/admin/pubuser/pubUserGet.ac', { params: { id } }),
  )
  return reply?.user?.status === 1
}
