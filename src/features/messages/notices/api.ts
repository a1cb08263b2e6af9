import {
  accepted,
  diraServices,
  type Envelope,
  ifAccepted,
  pageOf,
  RequestError,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
  withoutEmptyFields,
} from '@/foundation/core/http'
import { allPages } from '@/foundation/core/http/allPages'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { readDocument } from '@/foundation/core/commonDataInterface/remoteDocuments'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { getShopGoods } from '@/features/shop/goodsApi'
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
export async function getActivityPushEvent(query: {
  activityId: number
  businessType: number
}): Promise<StoredNotice | undefined> {
  const sent = ifAccepted(await post<Notice>(`${RECORD}/getActivityPushEvent`, query))
  return sent && toStored(sent)
}

/** The settings of an automatic notice. A save takes their place, so a refusal is no "none". */
export async function getPushEventConfig(path: string): Promise<StoredNotice | undefined> {
  const sent = accepted(await post<Notice>(path))
  return sent ? toStored(sent) : undefined
}

async function readPage<Row extends object>(path: string, query: object, blank: Row) {
  const sent = accepted(await post<RowsPage<Row>>(`${RECORD}/${path}`, query), FAILURE)
  return pageOf(sent, (row) => filled(blank, row))
}

export interface NoticeQuery {
  pushState?: number | string
  businessType?: number | string
  activityId?: number
}

/** A row need not tell its state: it has the one that was asked for. */
export const getPushEventList = (page: number, query: NoticeQuery) =>
  readPage<NoticeRow>(
    'getPushEventList',
    { ...query, page },
    query.pushState ? { pushState: Number(query.pushState) } : {},
  )

const NO_RECIPIENT: NoticeRecipient = { nickname: '', clientName: '' }

export const getRecordList = (page: number, eventRecordId: number) =>
  readPage('getPushEventClientList', { eventRecordId, page }, NO_RECIPIENT)

const NO_GOODS: NoticeGoods = { goodsName: '', defaultPic: '' }

export const getGoodsByPushEventId = (page: number, eventRecordId: number) =>
  readPage('getPushEventGoodsList', { eventRecordId, page }, NO_GOODS)

/** Whoever of these is stopped. A check that cannot be made holds nothing up. */
async function stopped<Row extends object>(path: string, query: object, blank: Row) {
  const reply = await diraServices.post<Envelope<Row[]>>(path, query)
  return (ifAccepted(reply) ?? []).map((row) => filled(blank, row))
}

export const checkClientList = (clientIds: number[]) =>
  stopped<StoppedClient>(
    '/admin/inner/client/getClientDtoOffStatus.ac',
    { clientIds },
    { clientName: '' },
  )

export const checkGoodsList = (goodsSns: string[]) =>
  stopped<StoppedGoods>('/admin/inner/goods/getGoodsOffSale.ac', { goodsSns }, { goodsName: '' })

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

/** Goods that are in use and on the micro-shop. */
export async function getGoodsItemList(page: number, { searchKey, ...query }: NoticeGoodsQuery) {
  const { sord, sidx, ...narrowing } = query
  const words = {
    skuSn: searchKey,
    skuBarCode: searchKey,
    commodityName: searchKey,
    goodsSn: searchKey,
    barCode: searchKey,
  }
  const sent = { goodsIsOnSale: 1, isOnSale: 1, ...words, page, sord, sidx, ...narrowing }
  const reply = await diraServices.get<RowsPage<ShopGoods>>(GOODS, {
    params: withoutEmptyFields(sent),
  })
  return pageOf(unlessRefused(reply), (row) => filled<ShopGoods>({ ...NO_GOODS, goodsSn: '' }, row))
}

/** The goods with these numbers, for whoever knows no `spuId`. */
export async function findSpuIds(goodsSns: readonly string[]): Promise<number[]> {
  const rows = await allPages((page) => getShopGoods({ goodsSns, page }))
  return [...new Set(rows.flatMap(({ spuId }) => spuId ?? []))]
}
