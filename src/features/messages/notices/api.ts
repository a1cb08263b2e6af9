import { chunkArray } from '@/foundation/core/collections/collections'
import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  RequestError,
  type RowsPage,
  type SaveTicket,
  StatusCode,
  unlessRefused,
  withoutEmptyFields,
} from '@/foundation/core/http'
import { allPages } from '@/foundation/core/http/allPages'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { readDocument } from '@/foundation/core/commonDataInterface/remoteDocuments'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type {
  LiveRoom,
  Notice,
  NoticeGoods,
  NoticeRecipient,
  NoticeRow,
  StoppedClient,
  StoppedGoods,
} from './types'
import { post } from '../officialAccount/api'

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** Notices through the official account were planned, sent or deleted. */
    notices: undefined
  }
}

const RECORD = 'componentPushEventRecord'
const FAILURE = '网络开了个小差，请重试！'

/** Gives what the service says to it. */
export async function saveOrUpdatePushEvent(notice: Notice, ticket: SaveTicket): Promise<string> {
  const reply = await post(`${RECORD}/saveOrUpdatePushEvent`, notice, { ticket })
  accepted(reply)
  return reply.content ?? ''
}

export async function deletePushEvent(id: number, ticket: SaveTicket): Promise<void> {
  accepted(await post(`${RECORD}/deletePushEvent`, { id }, { ticket }))
}

type StoredNotice = Partial<Notice>

/** A record as the editor takes it over, with nothing in place of what it lacks. */
const toStored = (sent: Sent<Notice>) => withoutEmptyFields(sent) as StoredNotice

export async function getOnePushEvent(id: number): Promise<StoredNotice> {
  const sent = accepted(await post<Notice>(`${RECORD}/getOnePushEvent`, { id }), FAILURE)
  if (!sent) throw new RequestError('refused', { message: FAILURE })
  return toStored(sent)
}

/** Nothing when the service holds none. */
async function found(path: string, query?: object): Promise<StoredNotice | undefined> {
  const { statusCode, object } = await post<Notice>(path, query)
  return statusCode === StatusCode.success && object ? toStored(object) : undefined
}

export const getActivityPushEvent = (query: { activityId: number; businessType: number }) =>
  found(`${RECORD}/getActivityPushEvent`, query)

/** The settings of an automatic notice. */
export const getPushEventConfig = (path: string) => found(path)

const askForPage = async <Row>(path: string, query: object) =>
  accepted(await post<RowsPage<Row>>(`${RECORD}/${path}`, query), FAILURE)

export interface NoticeQuery {
  pushState?: number | string
  businessType?: number | string
  activityId?: number
}

export async function getPushEventList(page: number, query: NoticeQuery) {
  const sent = await askForPage<NoticeRow>('getPushEventList', { ...query, page })
  return pageOf(sent, (row) => filled<NoticeRow>({}, row))
}

export async function getRecordList(page: number, eventRecordId: number) {
  const query = { eventRecordId, page }
  const sent = await askForPage<NoticeRecipient>('getPushEventClientList', query)
  return pageOf(sent, (row) => filled<NoticeRecipient>({ nickname: '', clientName: '' }, row))
}

const NO_GOODS: NoticeGoods = { goodsName: '', defaultPic: '' }

export async function getGoodsByPushEventId(page: number, eventRecordId: number) {
  const query = { eventRecordId, page }
  const sent = await askForPage<NoticeGoods>('getPushEventGoodsList', query)
  return pageOf(sent, (row) => filled(NO_GOODS, row))
}

/** Whoever of these is stopped. A check that cannot be made holds nothing up. */
async function stopped<Row>(path: string, query: object) {
  const reply = await diraServices.post<Envelope<Row[]>>(path, query)
  return (reply.statusCode === StatusCode.success && reply.object) || []
}

export const checkClientList = async (clientIds: number[]) =>
  (await stopped<StoppedClient>('/admin/inner/client/getClientDtoOffStatus.ac', { clientIds })).map(
    (row) => filled<StoppedClient>({ clientName: '' }, row),
  )

export const checkGoodsList = async (goodsSns: string[]) =>
  (await stopped<StoppedGoods>('/admin/inner/goods/getGoodsOffSale.ac', { goodsSns })).map((row) =>
    filled<StoppedGoods>({ goodsName: '' }, row),
  )

/** How WeChat calls a live room whose show is long over. Such rooms are left out. */
const EXPIRED = 107

export async function getCompanyliveInfo(): Promise<LiveRoom[]> {
  const reply = await diraServices.fullPathHttpPost<Envelope<{ room_info: LiveRoom[] }>>(
    `${ServerConfig.cloudServer}/push/wechat/shop/zsm/getCompanyliveInfo.ac`,
    { queryNotLiveStatus: EXPIRED },
  )
  return (accepted(reply, FAILURE)?.room_info ?? []).flatMap(({ roomid, name, start_time }) =>
    // A notice names its room by this number.
    roomid
      ? { roomid, name: name ?? '', start_time: start_time ? start_time * 1000 : undefined }
      : [],
  )
}

/** How fans come to have a name, as formatted text. */
export async function getFansManagmentText(): Promise<string> {
  const address = `${ServerConfig.cvoServer}/download/data/fansManagementText.json`
  return (await readDocument<{ text?: string }>(address)).text ?? ''
}

export interface NoticeGoodsQuery {
  searchKey: string
  sidx: string
  sord: 'asc' | 'desc'
  categoryIdsStr: string
  blandId?: number
  isHot?: number
  isNew?: number
  isBest?: number
  addBeginTime?: string
  addEndTime?: string
}

const GOODS = '/admin/shop/wechat/commodity/commodityListJSON.ac?goodsUnion=y&searchMode=1'

type ShopGoods = NoticeGoods & { goodsSn: string }

async function readGoods(query: object) {
  const reply = await diraServices.get<RowsPage<ShopGoods>>(GOODS, {
    params: withoutEmptyFields(query),
  })
  return pageOf(unlessRefused(reply), (row) => filled<ShopGoods>({ ...NO_GOODS, goodsSn: '' }, row))
}

/** Goods that are in use and on the micro-shop. */
export function getGoodsItemList(page: number, { searchKey, ...query }: NoticeGoodsQuery) {
  const { sord, sidx, ...narrowing } = query
  const words = {
    ...{ skuSn: searchKey, skuBarCode: searchKey, commodityName: searchKey },
    ...{ goodsSn: searchKey, barCode: searchKey },
  }
  return readGoods({ goodsIsOnSale: 1, isOnSale: 1, ...words, page, sord, sidx, ...narrowing })
}

/** The numbers stand in the request's address, which has room for so many. */
const NUMBERS_AT_ONCE = 100

/** The goods with these numbers, for whoever knows no `spuId`. */
export async function findSpuIds(goodsSns: readonly string[]): Promise<number[]> {
  const spuIds = new Set<number>()
  for (const some of chunkArray(goodsSns, NUMBERS_AT_ONCE)) {
    const rows = await allPages((page) => readGoods({ goodsSns: some, page }))
    for (const { spuId } of rows) if (spuId) spuIds.add(spuId)
  }
  return [...spuIds]
}
