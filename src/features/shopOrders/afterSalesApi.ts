/*
 * Reads after-sales requests from the server and sends the shop's decisions on them. Answers are
 * completed with blank values, so screens can rely on the required fields of each type. Refusing,
 * agreeing to a return and refunding share one sender, which takes the caller's save ticket and
 * marks the shop orders stale whatever the outcome. A refund marks documents, stock and balances
 * as well.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  givenFields,
  pageOf,
  type RowsPage,
  type SaveTicket,
  unlessFailed,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { markStale } from '@/foundation/platform'
import type { ReturnAddress } from '@/features/shop/settingsTypes'
import type { AfterSalesDetail, AfterSalesGoods, MemberOrdersAfterSales } from './afterSalesTypes'

/** Unlike its neighbours, it lies directly on the server. */
const PATH = '/memberOrdersAfterSales'

/**
 * Covers the required fields only. Optional ones such as refundAmount are left out, so an amount
 * that was not sent does not pass for 0.
 */
const BLANK_REQUEST: MemberOrdersAfterSales = {
  afterSalesSn: '',
  ordersSn: '',
  afterSalesType: '',
  refuseRemark: '',
  deliverySn: '',
  sellerRecipientName: '',
  sellerCellphone: '',
  sellerRecipientArea: '',
  sellerToPoint: '',
  memberName: '',
  reason: '',
  imgUrls: [],
}

const BLANK_GOODS: AfterSalesGoods = {
  goodsSn: '',
  goodsName: '',
  goodsImg: '',
  skuImgUrl: '',
  unit: '',
  colorName: '',
  sizeName: '',
  promotionType: '',
}

const toRequest = (sent?: Sent<MemberOrdersAfterSales> | null) => filled(BLANK_REQUEST, sent)

/** `total` counts the pages. A condition without a value is left out. */
export async function getAfterSalesPage(query: object) {
  const path = `${PATH}/queryAfterSalesForManage.ac`
  const reply = await diraServices.postEncode<RowsPage<MemberOrdersAfterSales>>(
    path,
    givenFields(query),
  )
  return pageOf(unlessRefused(reply), toRequest)
}

export async function getAfterSales(afterSalesSn: string): Promise<AfterSalesDetail> {
  const reply = await diraServices.post<Envelope<AfterSalesDetail>>(
    `${PATH}/getMemberOrdersAfterSalesDetail.ac`,
    undefined,
    { params: { afterSalesSn } },
  )
  // An accepted answer without content yields a blank detail, not an error on the reads below.
  const sent = accepted(reply) ?? {}
  // Missing ids become null. Linked documents lacking a number or a kind are dropped while the
  // list is built, since both are needed to open one.
  const { orderClientId, orderSalerId, businessList } = sent.memberOrdersAfterSalesRelationDTO ?? {}
  return {
    memberOrdersAfterSalesVO: toRequest(sent.memberOrdersAfterSalesVO),
    afterSalesNumber: sent.afterSalesNumber ?? undefined,
    memberOrdersAfterSalesGoodsList: (sent.memberOrdersAfterSalesGoodsList ?? []).map((line) =>
      filled(BLANK_GOODS, line),
    ),
    memberOrdersAfterSalesRelationDTO: {
      orderClientId: orderClientId ?? null,
      orderSalerId: orderSalerId ?? null,
      businessList: (businessList ?? []).flatMap(({ businessSn, kind }) =>
        businessSn && kind ? { businessSn, kind } : [],
      ),
    },
    payTradeRefund: { remark: sent.payTradeRefund?.remark ?? '' },
  }
}

/** All requests after one order. */
export async function getSimpleAfterSalesListByOrdersSn(ordersSn: string) {
  const reply = await diraServices.post<Envelope<MemberOrdersAfterSales[]>>(
    `${PATH}/getSimpleAfterSalesListByOrdersSn.ac`,
    undefined,
    { params: { ordersSn } },
  )
  // map also passes an index, which toRequest ignores because it takes one parameter. Giving it a
  // second one would change this call.
  return (accepted(reply) ?? []).map(toRequest)
}

/** Sends the shop's decision, and tells the lists even when the answer is lost. */
async function deciding(action: string, body: object, failure: string, ticket: SaveTicket) {
  // The error still reaches the caller after the finally block has run. True is returned only when
  // accepted has let the answer through.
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
    // The await matters: without it the finally block would run while the refund is still under
    // way, and the marks would come too early. By then deciding has already marked shopOrders.
    return await deciding('approveRefund', { afterSalesSn, salerId }, '退款失败！', ticket)
  } finally {
    markStale('documents')
    markStale('stock')
    markStale('balances')
  }
}

/** Whether the member of staff can still sign in. */
export async function isStaffEnabled(id: number): Promise<boolean> {
  type Reply = { user: { status: number } }
  // A failed lookup is not thrown on; like a missing user, it ends as false.
  const reply = await unlessFailed(
    diraServices.get<Reply>('/admin/pubuser/pubUserGet.ac', { params: { id } }),
  )
  // Only status 1 counts as enabled.
  return reply?.user?.status === 1
}
