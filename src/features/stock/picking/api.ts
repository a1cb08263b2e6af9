/*
 * Reads the orders that are to be picked or have been, builds picking tasks from their lines and
 * saves the picks. Both order lists pass through readOrders, where the caller supplies only the
 * key or number that differs from the row's businessSn. A task is known by its id:
 * buildPickingTask gives it, and the task's lines and the search among them are requested with it.
 * The setting woutOrWinStore chooses between two server actions, both for that search and for
 * saving.
 */
import { setting } from '@/domain/company/settings'
import { markBooksStale } from '@/domain/documents/staleMarks'
import { SALE_ORDER_TYPE } from '@/foundation/core/constants/saleOrderType'
import {
  accepted,
  diraServices,
  type Envelope,
  givenFields,
  ifAccepted,
  pageOf,
  RequestError,
  type RowsPage,
  type SaveTicket,
  StatusCode,
  unlessFailed,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { getAddressName } from '@/foundation/core/places/addressTexts'
import { phoneNumber } from '@/foundation/core/text/phoneNumbers'
import type { HomeTextileMark } from '@/foundation/session/types'
import { type StoreFailure, toStoreFailure } from '../storeDocuments/api'
import { OUT } from '../storeDocuments/doors'
import {
  type NewTaskLine,
  type OrderGoods,
  type OrderLine,
  PICKING_STATUS,
  type PickingRequest,
  type PickOrder,
  type PickStage,
  type TaskLine,
  type WirePickOrder,
} from './types'

const PICKING = '/admin/inner/picking'
export const USUAL_LINE_LIMIT = 1000

type OrderPage = RowsPage<WirePickOrder>

type NamesOfRow = (order: WirePickOrder) => { key?: string; sn?: string }

async function readOrder(sent: Sent<WirePickOrder>, namesOf: NamesOfRow): Promise<PickOrder> {
  const order = filled<WirePickOrder>({ businessSn: '', orderSn: '' }, sent)
  // The key falls back to businessSn only when it is undefined, while an empty sn gives way too. A
  // done store document with businessSn ROW1 and outSn CK1 has the key ROW1 and the sn CK1.
  const { key = order.businessSn, sn } = namesOf(order)
  return {
    ...order,
    key,
    sn: sn || order.businessSn,
    cellphone: phoneNumber(sent.cellphone, sent.phoneDesensitizeFlag),
    clientAddress: await getAddressName(order),
  }
}

async function readOrders(sent: Sent<OrderPage> | null | undefined, namesOf: NamesOfRow) {
  // Reading a row waits for its address, so the page first holds promises. Promise.all waits for
  // them together and keeps the rows in order, and one that fails makes the whole page fail.
  const page = pageOf(sent, (row) => readOrder(row, namesOf))
  return { ...page, rows: await Promise.all(page.rows) }
}

export async function getStoreOutsToPick(stage: PickStage, query: object) {
  const reply = await diraServices.postEncode<OrderPage>(
    `${OUT.base}/${OUT.actions[stage]}ListJSON.ac`,
    givenFields(query),
  )
  return readOrders(unlessRefused(reply), (order) => ({ sn: order[OUT.numbers[stage]] }))
}

export async function getSalesToPick(stage: PickStage, query: object) {
  const isDone = stage === 'done'
  const reply = await diraServices.post<OrderPage>(
    `${PICKING}/queryWholesaleOrdersPickingList.ac`,
    { ...query, ...(isDone && { pickingStatus: PICKING_STATUS.picked }) },
  )
  // Picked rows with the same businessSn but different pickings must not share a key, so order S1
  // in picking 7 becomes S1_7. Rows still to be picked go by businessSn alone.
  return readOrders(unlessRefused(reply, '获取列表数据失败'), ({ businessSn, pickingOrderId }) =>
    isDone ? { key: `${businessSn}_${pickingOrderId}` } : {},
  )
}

const NO_LINE: OrderLine = { id: 0, goodsSn: '', pendingUnitQuantity: 0, pickedUnitQuantity: 0 }

export async function getOrderGoods({ businessSn, pickingOrderId }: PickOrder) {
  const reply = await diraServices.post<Envelope<OrderGoods[]>>(
    `${PICKING}/queryOrderGoodsList.ac`,
    { businessSn, pickingOrderId },
  )
  return (accepted(reply) ?? []).map((sent): OrderGoods => {
    const skuList = (sent.skuList ?? []).map((line) => filled<OrderLine>(NO_LINE, line))
    // The filled lines are set again after the spread, since the spread brings the list as it was
    // sent. Without a goodsNum the number of lines is used.
    return {
      ...filled<OrderGoods>({ goodsName: '', goodsNum: skuList.length, skuList }, sent),
      skuList,
    }
  })
}

export async function getOrderIndustryType(orderSn: string): Promise<number> {
  const reply = await diraServices.post<Envelope<HomeTextileMark[]>>(
    '/admin/inner/sale/queryHomeTextileListByOrderSns.ac',
    [orderSn],
  )
  // A reply that is no success throws, because falling through would pass the order off as one of
  // the default type.
  if (reply.statusCode !== StatusCode.success) {
    throw new RequestError('refused', { status: 200, message: '获取订单状态信息失败，请重试' })
  }
  // An order that the reply does not mention counts as no home textile.
  const isHomeTextile = reply.object?.find((mark) => mark.orderSn === orderSn)?.isHomeTextile === 1
  return (isHomeTextile ? SALE_ORDER_TYPE.HOME_TEXTILE : SALE_ORDER_TYPE.DEFAULT).id
}

export async function getPickingTaskDtSizeLimit(): Promise<number> {
  const path = `${PICKING}/getPickingTaskDtSizeLimit.ac`
  const reply = await unlessFailed(diraServices.get<Envelope<number>>(path))
  // An absent answer gives NaN and an unlimited or empty one may give 0. Both are falsy, so the
  // limit is then 1000, while an answer of 500 stays 500.
  return Number(ifAccepted(reply)) || USUAL_LINE_LIMIT
}

/** Gives the task's id. A task holds nothing back, so one whose answer was lost does no harm. */
export async function buildPickingTask(pickingTaskDts: NewTaskLine[]): Promise<number> {
  const reply = await diraServices.post<Envelope<{ pickingTask: { id: number } }>>(
    `${PICKING}/buildPickingTask.ac`,
    { pickingTask: { status: 0 }, pickingTaskDts },
  )
  // The id decides whether the task was built: a reply without one is thrown as a refusal, with
  // the reply attached.
  const id = reply.object?.pickingTask?.id
  if (!id) throw new RequestError('refused', { status: 200, body: reply, message: '拣货失败' })
  return id
}

const NO_TASK_LINE: TaskLine = {
  id: 0,
  orderSn: '',
  clientName: '',
  spuId: 0,
  goodsName: '',
  goodsSn: '',
  storageLocationNames: [],
  pendingQuantity: 0,
  pickedQuantity: 0,
}

export async function getTaskLines(pickingTaskId: number): Promise<TaskLine[]> {
  const reply = await diraServices.post<Envelope<TaskLine[]>>(
    `${PICKING}/queryDtListByPickingTaskId.ac`,
    { pickingTaskId },
  )
  return (accepted(reply) ?? []).map((line) => filled(NO_TASK_LINE, line))
}

export async function getMatchingLineIds(pickingTaskId: number, searchParams: object) {
  const action = `queryDtIdListByPickingTaskId${setting('woutOrWinStore') ? 'ForWout' : ''}`
  const reply = await diraServices.post<Envelope<number[]>>(`${PICKING}/${action}.ac`, {
    pickingTaskId,
    ...searchParams,
  })
  // A Set compares strictly, so ids sent as text would not match numeric line ids without the
  // conversion. A reply without a list gives an empty set.
  return new Set(accepted(reply)?.map(Number))
}

/** With store documents the picks are also stored out. Gives the orders for which that failed. */
export async function savePickingOrder(request: PickingRequest, ticket: SaveTicket) {
  type Saved = { storeWoutOrdersResult: { errorWoutSn: StoreFailure[] } }
  const storesOut = setting('woutOrWinStore')
  const reply = await diraServices.post<Envelope<Saved>>(
    `${PICKING}/savePickingOrder${storesOut ? 'AndOut' : ''}.ac`,
    request,
    { ticket },
  )
  const failures = accepted(reply, '拣货失败')?.storeWoutOrdersResult?.errorWoutSn
  // This also runs when some orders failed, as the others may have been stored out.
  if (storesOut) markBooksStale()
  // The list of failures can be absent, for instance when nothing is stored out, and then no order
  // counts as failed.
  return Array.isArray(failures) ? failures.map(toStoreFailure) : []
}
