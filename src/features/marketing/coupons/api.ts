/*
 * Sends the coupon screens' requests to the back end and turns its replies into values they can
 * use directly. Calls that must succeed pass through `accepted` or `unlessRefused`, while those
 * whose failure the caller can live with go through `unlessFailed` and `ifAccepted` and end in a
 * fallback. Rows are laid over blank defaults, so that texts a screen relies on are there even
 * when the reply leaves them out. Saving a coupon and sending it to clients also mark the coupons
 * as stale once the reply has been accepted.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  ifAccepted,
  pageOf,
  RequestError,
  type RowsPage,
  type SaveTicket,
  unlessFailed,
  unlessRefused,
} from '@/foundation/core/http'
import { keywordQuery } from '@/features/clients/searchApi'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { phoneNumber } from '@/foundation/core/text/phoneNumbers'
import { markStale } from '@/foundation/platform'
import { sentPicture } from '@/foundation/services/pictures/addresses'
import type {
  Coupon,
  CouponCategory,
  CouponClient,
  CouponDraft,
  CouponStatus,
  ListedCoupon,
} from './types'

const COUPON = '/admin/coupon'

/**
 * The texts that every coupon must have. It holds no id, so `getCoupon` has to add the one it
 * asked for.
 */
const NO_COUPON: ListedCoupon = { couponName: '', promotionMessage: '', shareTitle: '' }
const toCoupon = (sent?: Sent<ListedCoupon> | null) => filled(NO_COUPON, sent)

type CouponPage = RowsPage<ListedCoupon>

const couponPage = (reply: Sent<CouponPage>) => pageOf(unlessRefused(reply), toCoupon)

/**
 * The parameters go in the query and the body stays empty, unlike `getCoupons`, which posts them
 * as a form.
 */
const readPage = async (action: string, params: object) =>
  couponPage(await diraServices.post<CouponPage>(`${COUPON}/${action}.ac`, undefined, { params }))

export const getCoupons = async (page: number, status: CouponStatus) =>
  couponPage(
    await diraServices.postEncode<CouponPage>(`${COUPON}/couponListJSON.ac`, { page, status }),
  )

/** What a list has `known` of it stands for all that the cloud does not tell here. */
export async function getCoupon(couponId: number, known?: Coupon): Promise<Coupon> {
  // Nothing has been awaited yet. With a known coupon at hand an error is not reported, since
  // there is still something to show.
  const asked = diraServices.postEncode<Envelope<ListedCoupon>>(
    `${COUPON}/couponGet.ac`,
    { couponId },
    { ignoreError: !!known },
  )
  // With a known coupon, a failed or refused request leaves nothing here and the known values
  // stand. Without one, the same failure must reach the caller, as a blank coupon would pass for a
  // real one.
  const sent = known ? ifAccepted(await unlessFailed(asked)) : accepted(await asked)
  return filled<Coupon>(known ?? { ...NO_COUPON, id: couponId }, sent)
}

export async function saveCoupon(draft: CouponDraft, ticket: SaveTicket): Promise<void> {
  accepted(await diraServices.post<Envelope>(`${COUPON}/saveCoupon.ac`, draft, { ticket }))
  // Stands after the check, so that a refused save does not mark anything as stale.
  markStale('coupons')
}

/** Gives what the back end says to it. */
export async function cancelCoupon(couponId: number, ticket: SaveTicket): Promise<string> {
  const reply = await diraServices.postEncode<Envelope>(
    `${COUPON}/cancelCoupon.ac`,
    { couponId },
    { ticket },
  )
  accepted(reply)
  return reply.content ?? ''
}

/** Whether the shop may now make a coupon for those who have bought nothing yet. */
export async function isCreateNewUserCoupon(): Promise<boolean> {
  type Answer = { isCreateNewUserCoupon: boolean }
  const reply = await diraServices.post<Envelope<Answer>>(`${COUPON}/isCreateNewUserCoupon.ac`)
  // A reply without an object counts as no.
  return !!reply.object?.isCreateNewUserCoupon
}

export const getReceivedCoupons = (page: number, clientId: number) =>
  readPage('getReceivedCouponList', { clientId, page })

export const getNotReceivedCoupons = (page: number, query: { clientId: number; status: 0 | 1 }) =>
  readPage('getNotReceivedCouponList', { clientId: query.clientId, page, status: query.status })

/** Gives what the back end says to it. */
export async function sendCouponToClient(
  couponIdList: number[],
  clientIdList: number[],
  ticket: SaveTicket,
): Promise<string> {
  const reply = await diraServices.post<Envelope>(
    `${COUPON}/sendCouponToClient.ac`,
    { couponIdList, clientIdList },
    { ticket },
  )
  // The text is what the user reads when sending is refused without a better reason; the code
  // below is then not reached.
  accepted(reply, '发送失败，请稍后重试！')
  markStale('coupons')
  // With `||`, an empty message gives way to the default as well, not just a missing one.
  return reply.content || '发送成功'
}

/** The client categories that may receive coupons which are not for all, if that is known. */
export async function getApplyCouponMemberItemId(
  ...couponIds: number[]
): Promise<number[] | undefined> {
  const reply = await diraServices.post<Envelope<number[]>>(
    `${COUPON}/getApplyCouponMemberItemId.ac`,
    couponIds,
    { ignoreError: true },
  )
  // The reply's own message is replaced before the check, so a refusal carries this fixed text. An
  // accepted reply without a list gives undefined, which is not the same as an empty list: the
  // first means unknown, the second none.
  return accepted({ ...reply, content: '获取优惠券可领用户分类错误' })?.map(Number)
}

export async function getApplyCouponMemberItem(couponId: number): Promise<number[]> {
  const reply = await diraServices.get<Envelope<{ memberItemId: number }[]>>(
    `${COUPON}/getApplyCouponMemberItem.ac`,
    { params: { couponId } },
  )
  // Rows without an id are dropped; a reply without a list gives an empty one.
  return (accepted(reply) ?? []).flatMap(({ memberItemId }) => memberItemId ?? [])
}

/** The clients who have the coupon, as far as that can be told. */
export async function getReceivedCouponClientIds(couponId: number): Promise<number[]> {
  // Failure and refusal both end in an empty list, so an empty result does not prove that nobody
  // has the coupon.
  const reply = await unlessFailed(
    diraServices.post<Envelope<number[]>>(`${COUPON}/getReceivedCouponClientIds.ac`, undefined, {
      params: { couponId },
      ignoreError: true,
    }),
  )
  // In a bare list, ids keep the form in which they came.
  return (ifAccepted(reply) ?? []).map(Number)
}

export interface CouponClientQuery {
  /** Tells of each client whether she has this coupon. */
  couponId?: number
  searchKey: string
  clientItem?: number
  clientTagIds: number[]
}

export async function getCouponClients(page: number, query: CouponClientQuery) {
  // A condition that is empty is left out of the request altogether: no keyword, a category of 0,
  // no tags or no coupon. Spreading the falsy value that `&&` then gives adds no field.
  const { searchKey, clientItem, clientTagIds, couponId } = query
  const reply = await diraServices.postEncode<RowsPage<CouponClient>>(
    '/admin/inner/client/clientListJSON.ac',
    {
      ...(searchKey && keywordQuery(searchKey)),
      ...(clientItem && { clientItem }),
      ...(clientTagIds.length > 0 && { clientTagIds }),
      ...(couponId && { couponId }),
      status: 1,
      page,
    },
  )
  // The phone number must come after the filled row, or the form in which it was sent would
  // overwrite the converted one.
  return pageOf(unlessRefused(reply), (row) => ({
    ...filled<CouponClient>({ clientName: '', cellphone: '' }, row),
    cellphone: phoneNumber(row.cellphone ?? ''),
  }))
}

export interface CouponCategoryQuery {
  /** Of a saved coupon. */
  couponId?: number
  /** Of a new one: the SKUs chosen so far. */
  goodsIds: number[]
  /**
   * One of `GoodsMode`, which decides whether goods are listed as items or as single SKUs.
   */
  showType: number
}

export async function getCouponCategories(page: number, query: CouponCategoryQuery) {
  const reply = await diraServices.post<RowsPage<CouponCategory>>(
    `${COUPON}/getCouponCategoryList.ac`,
    { ...query, page },
  )
  return pageOf(unlessRefused(reply), (row) =>
    filled<CouponCategory>({ id: '', name: '', couponGoodsNum: 0 }, row),
  )
}

/** The code that leads into the mini program, as a picture. */
export async function getCouponCode(
  couponId: number,
  salerId: number | undefined,
  type: 'deposit' | 'common',
): Promise<string> {
  const reply = await diraServices.post<Envelope<{ base64: string }>>(
    `${COUPON}/createWxaQrcodeBase64.ac`,
    undefined,
    { params: { salerId, couponId, type } },
  )
  const message = '获取小程序二维码链接失败，请稍后重试'
  const code = accepted(reply, message)?.base64
  // An accepted reply without a picture is turned into the same error as a refusal, so callers
  // never get an empty address.
  if (!code) throw new RequestError('refused', { message })
  return sentPicture(code)
}

export interface PosterGoods {
  urls: string[]
  totalCount?: number
}

export async function getCouponPostGoodsInfo(couponId: number): Promise<PosterGoods> {
  type Info = { couponGoodsList: { imgUrl: string }[]; totalCount: number }
  const reply = await diraServices.post<Envelope<Info>>(
    `${COUPON}/getCouponPostGoodsInfo.ac`,
    undefined,
    { params: { couponId } },
  )
  const info = accepted(reply, '优惠券商品获取失败，请稍后重试...')
  // Goods without a picture keep their place as an empty text, so there is one entry for each
  // goods row sent.
  const urls = (info?.couponGoodsList ?? []).map(({ imgUrl }) => imgUrl ?? '')
  return { urls, totalCount: info?.totalCount ?? undefined }
}
