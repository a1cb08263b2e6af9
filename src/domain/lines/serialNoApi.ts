import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import type { GoodsContext } from './goodsDetails'
import type { SerialChoice } from './rules/policy'
import type { SerialRow } from './rules/serialNos'

/** The kinds of document whose serial numbers can be asked for. */
export const SERIAL_FROM_TYPE = {
  FROMSALEORDER: 31,
  FROMSALERETURN: 32,
  FROMPURCHASE: 41,
  FROMPURCHASERETURN: 42,
  FROMCOUNT: 51,
  WHOLESALE_OUT: 33,
  WHOLESALE_WOUT: 34,
  STORE_TRANSFER_OUT: 62,
} as const
export type SerialFromType = (typeof SERIAL_FROM_TYPE)[keyof typeof SERIAL_FROM_TYPE]

const IN_STOCK = 71

const toSerialRows = (sent?: Sent<SerialRow>[] | null) =>
  (sent ?? []).map((row) => filled<SerialRow>({ serialNo: '' }, row)).filter((row) => row.serialNo)

async function getSerialRows(path: string, query: Record<string, string>) {
  const address = `${path}?${new URLSearchParams(query)}`
  return toSerialRows(accepted(await diraServices.post<Envelope<SerialRow[]>>(address)))
}

/** Those of this warehouse; the cloud may name those of other warehouses too. */
export async function getSerialNosInStock(goodsSn: string, storehouseId: number) {
  const reply = await diraServices.postEncode<Envelope<SerialRow[]>>(
    '/admin/inner/goods/goodssn/goodsSnListJSONForSnlistEdit.ac',
    { goodsSn, storehouseId, type: IN_STOCK },
  )
  return toSerialRows(accepted(reply)).map((row) => ({ storehouseId, ...row }))
}

/** What lies in another warehouse cannot leave this one. */
const heldIn = (rows: readonly SerialRow[], storehouseId: number) =>
  rows.filter((row) => (row.storehouseId ?? storehouseId) === storehouseId)

const SOLD = { type: String(SERIAL_FROM_TYPE.FROMSALEORDER), orderStatus: '2' }

/**
 * What a line can take: those in the document's warehouse, and those that it holds already. Goods
 * that come back take those that were sold.
 */
export async function getOfferedSerialNos(
  goodsSn: string,
  { storehouseId = -1, ordersSn }: Pick<GoodsContext, 'storehouseId' | 'ordersSn'>,
  side?: SerialChoice['side'],
) {
  if (side === 'sentBack')
    return heldIn(await getSerialNosInStock(goodsSn, storehouseId), storehouseId)
  const rows = await getSerialRows(
    '/admin/inner/goods/goodssn/goodsSnListJSONForSnlistEditNew.ac',
    {
      goodsSn,
      storehouseId: String(storehouseId),
      type: String(IN_STOCK),
      ...(ordersSn && { ordersSn, orderStatus: '1' }),
      ...(side && (side === 'returned' ? SOLD : { orderStatus: '' })),
    },
  )
  return side === 'returned' ? rows : heldIn(rows, storehouseId)
}

export function getOrderSerialNos(ordersSn: string, type: SerialFromType) {
  return getSerialRows('/admin/inner/goods/goodssn/goodsSnListJSONForSnlistEdit.ac', {
    ordersSn,
    type: String(type),
  })
}
