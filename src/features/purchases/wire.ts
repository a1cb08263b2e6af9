/*
 * Turns purchase replies from the server into the complete records that the screens use. The
 * header and each line are laid over blank records, and a line then gets its derived members. The
 * types name what a reply leaves out, prices among them for users who may not see them.
 */
import { filled, type Sent } from '@/foundation/core/http/sent'
import { ORDER_STATE } from '@/domain/documents/types'
import { toSavedRow } from '@/domain/lines/wire'
import { product, roundHalfUp } from '@/foundation/core/numbers/exact'
import { moneyPlaces } from '@/foundation/core/numbers/money'
import type { PurchaseDetail, PurchaseLine, PurchaseOrder } from './types'

/** What a line's record has from the picker's rows, or works out. */
type NotSent =
  | 'name'
  | 'imagine'
  | 'unitName'
  | 'barCode'
  | 'tradePrice'
  | 'factoryPrice'
  | 'availableNumber'
  | 'storageLocationName'
  | 'isUnpriced'

type Untold = 'price' | 'discount' | 'truePrice' | 'trueAmount'

/** Who is shown no purchase prices gets none. */
export type WireLine = Omit<PurchaseLine, NotSent | Untold> & Partial<Pick<PurchaseLine, Untold>>

export interface PurchaseReply {
  order: PurchaseOrder
  orderGood: WireLine[]
}

const BLANK_ORDER = {
  id: 0,
  purchaseSn: '',
  state: ORDER_STATE.sold,
  supplierId: 0,
  supplierName: '',
  depotId: 0,
  depotName: '',
  handlerName: '',
  remark: '',
  otherCost: 0,
  wipeZero: 0,
}

const BLANK_LINE = {
  id: 0,
  goodName: '',
  imgUrl: '',
  unit: '',
  mainUnitName: '',
  unitQuantity: 0,
  quantity: 0,
  price: 0,
  discount: 100,
  truePrice: 0,
}

export const toPurchaseOrder = (sent: Sent<PurchaseOrder> | null | undefined) =>
  filled<PurchaseOrder>(BLANK_ORDER, sent)

function toPurchaseLine(sent: Sent<WireLine>, place: number): PurchaseLine {
  const line = filled(BLANK_LINE, sent)
  // A unitQuantity of 0 counts as not sent, and quantity stands in for it.
  const unitQuantity = line.unitQuantity || line.quantity
  // Later members override the spreads. A line without an id gets its place, so the third gets 3.
  // The unpriced mark reads the raw reply, because the filled line has a price of 0 in either
  // case. A missing amount is worked out: 2.5 for 3 units gives 7.5, rounded to the money places.
  return {
    ...line,
    ...toSavedRow(line),
    id: line.id || place + 1,
    mainUnitName: line.mainUnitName,
    unitQuantity,
    isUnpriced: (sent.price ?? undefined) === undefined,
    trueAmount:
      sent.trueAmount ?? roundHalfUp(product(line.truePrice, unitQuantity), moneyPlaces()),
  }
}

export const toPurchaseDetail = ({ order, orderGood }: Sent<PurchaseReply>): PurchaseDetail => ({
  order: toPurchaseOrder(order),
  orderGood: (orderGood ?? []).map(toPurchaseLine),
})
