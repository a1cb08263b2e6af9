import { chunkArray } from '@/foundation/core/collections/collections'
import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  type RowsPage,
  type SaveTicket,
  StatusCode,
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
  const sent = accepted(await post<Sent<Notice>>(`${RECORD}/getOnePushEvent`, { id }))
  return toStored(sent ?? accepted({ object: {} }, FAILURE))
}

/** Nothing when the service holds none. */
async function found(path: string, query?: object): Promise<StoredNotice | undefined> {
  const { statusCode, object } = await post<Sent<Notice>>(path, query)
  return statusCode === StatusCode.success && object ? toStored(object) : undefined
}

export const getActivityPushEvent = (query: { activityId: number; businessType: number }) =>
  found(`${RECORD}/getActivityPushEvent`, query)

/** The settings of an automatic notice. */
export const getPushEventConfig = (path: string) => found(path)

type SentPage<Row> = Sent<RowsPage<Row>>

async function readPage<Row extends object>(path: string, query: object, blank: Row) {
  const page = accepted(await post<SentPage<Row>>(`${RECORD}/${path}`, query), FAILURE)
  return pageOf(page as Parameters<typeof pageOf<Sent<Row>>>[0], (row) => filled(blank, row))
}

export interface NoticeQuery {
  pushState?: number | string
  businessType?: number | string
  activityId?: number
}

const NO_NOTICE: NoticeRow = {
  ...{ id: 0, businessType: 0, pushFlag: 0, pushName: '', pushTime: 0, nowSend: 0, delayTime: 0 },
  ...{ pushState: 0, recipientCount: 0 },
}

export const getPushEventList = (page: number, query: NoticeQuery) =>
  readPage('getPushEventList', { ...query, page }, NO_NOTICE)

const NO_RECIPIENT: NoticeRecipient = {
  ...{ id: 0, nickname: '', clientName: '', sendTime: 0, state: 1 },
}

export const getRecordList = (page: number, eventRecordId: number) =>
  readPage('getPushEventClientList', { eventRecordId, page }, NO_RECIPIENT)

const NO_GOODS: NoticeGoods = { spuId: 0, goodsName: '', defaultPic: '' }

export const getGoodsByPushEventId = (page: number, eventRecordId: number) =>
  readPage('getPushEventGoodsList', { eventRecordId, page }, NO_GOODS)

/** Whoever of these is stopped. A check that cannot be made holds nothing up. */
async function stopped<Row>(path: string, query: object): Promise<Row[]> {
  const reply = await diraServices.post<Envelope<Row[] | null>>(path, query)
  return (reply.statusCode === StatusCode.success && reply.object) || []
}

export const checkClientList = (clientIds: number[]) =>
  stopped<StoppedClient>('/admin/inner/client/getClientDtoOffStatus.ac', { clientIds })

export const checkGoodsList = (goodsSns: string[]) =>
  stopped<StoppedGoods>('/admin/inner/goods/getGoodsOffSale.ac', { goodsSns })

/** How WeChat calls a live room whose show is long over. Such rooms are left out. */
const EXPIRED = 107

export async function getCompanyliveInfo(): Promise<LiveRoom[]> {
  const reply = await diraServices.fullPathHttpPost<
    Envelope<{ room_info?: Sent<LiveRoom>[] | null } | null>
  >(`${ServerConfig.cloudServer}/push/wechat/shop/zsm/getCompanyliveInfo.ac`, {
    queryNotLiveStatus: EXPIRED,
  })
  return (accepted(reply, FAILURE)?.room_info ?? []).map((room) => ({
    ...{ roomid: room.roomid ?? 0, name: room.name ?? '' },
    start_time: (room.start_time ?? 0) * 1000,
  }))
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
  const reply = await diraServices.get<SentPage<ShopGoods>>(GOODS, {
    params: withoutEmptyFields(query),
  })
  return pageOf(reply as Parameters<typeof pageOf<Sent<ShopGoods>>>[0], (row) =>
    filled({ ...NO_GOODS, goodsSn: '' }, row),
  )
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
    for (const { spuId } of rows) spuIds.add(spuId)
  }
  return [...spuIds]
}
