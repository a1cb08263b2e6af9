/*
 * Makes the server calls for assembly orders: a page of the list, one order, a save and a
 * deletion. What is read passes `unlessRefused` first and is then filled from blank records, so
 * that the screens need not deal with absent fields. The two writes carry the caller's
 * `SaveTicket`, and each has its own way of telling how it went.
 */
import { ORDER_STATE } from '@/domain/documents/types'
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
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { ASSEMBLY } from './screens'
import {
  ASSEMBLY_TYPE,
  type AssemblyHeader,
  type AssemblyLine,
  type AssemblyOrder,
  type AssemblyRow,
  type AssemblySave,
  SIDE,
} from './types'

const BLANK_HEADER: AssemblyHeader = {
  ordersSn: '',
  ordersType: ASSEMBLY_TYPE.assemble,
  status: ORDER_STATE.sold,
  depotId: 0,
  depotName: '',
  businessTime: 0,
  remark: '',
  handlerName: '',
}
const BLANK_LINE: AssemblyLine = {
  goodsId: 0,
  goodsSn: '',
  name: '',
  specs: '',
  unit: '',
  quantity: 0,
  type: SIDE.component,
}

export async function getAssemblyPage(query: object) {
  type Reply = Envelope & RowsPage<AssemblyRow>
  const reply = await diraServices.post<Reply>(ASSEMBLY.paths.list, query)
  // A row is a header with its kit's name, quantity and unit added, so the blank is put together
  // the same way.
  const blank = { ...BLANK_HEADER, goodsName: '', quantity: 0, unit: '' }
  return pageOf(unlessRefused(reply), (row) => filled<AssemblyRow>(blank, row))
}

export async function getAssemblyOrder(ordersSn: string): Promise<AssemblyOrder> {
  const reply = await diraServices.post<Envelope & AssemblyOrder>(
    '/admin/inner/goods/assembly/assemblyOrdersGet.ac',
    undefined,
    { params: { ordersSn } },
  )
  // A reply without an order is an error, while one without goods is an order that has no lines.
  const { order, goodsGroup } = unlessRefused(reply)
  if (!order) throw new RequestError('badReply')
  return {
    order: filled({ ...BLANK_HEADER, ordersSn }, order),
    goodsGroup: (goodsGroup ?? []).map((line) => filled(BLANK_LINE, line)),
  }
}

/** Gives the order's number. */
export async function saveAssemblyOrder(
  kind: 'insert' | 'confirm',
  order: AssemblySave,
  ticket: SaveTicket,
) {
  // The kind is part of the path: the editor sends a draft to `insertAssemblyOrders.ac` and a
  // completed order to `confirmAssemblyOrders.ac`.
  const reply = await diraServices.post<Envelope<AssemblyHeader>>(
    `/admin/inner/goods/assembly/${kind}AssemblyOrders.ac`,
    order,
    { ticket },
  )
  // May be undefined; the editor then goes back instead of opening the saved order.
  return accepted(reply)?.ordersSn
}

/** Tells whether it was deleted. */
export async function deleteAssemblyOrders(ordersSn: string, ticket: SaveTicket): Promise<boolean> {
  const reply = await diraServices.post<Envelope>(
    '/admin/inner/goods/assembly/deleteAssemblyOrders.ac',
    undefined,
    { params: { ordersSn }, ticket },
  )
  // Any other status gives false and does not throw, so the caller has to look at the result.
  return reply.statusCode === StatusCode.success
}
