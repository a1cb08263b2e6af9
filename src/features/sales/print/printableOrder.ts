import { groupBy } from '@/foundation/core/collections/collections'
import { OrderType } from '@/foundation/core/constants/orderType'
import { product, sumBy, toBig, toNumber } from '@/foundation/core/numbers/exact'
import type { UnitRate } from '@/foundation/core/numbers/units'

type Loose<Shape> = { [Key in keyof Shape]?: Shape[Key] | null }

interface LineFacts {
  goodsSn: string
  goodName: string
  specs: string
  barCode: string
  batchSn: string
  remark: string
  /** 1 for goods that are sold, also in exchange; any other for goods that come back. */
  type: number
  isGift: number
  unit: string
  mainUnitName: string
  unitQuantity: number
  /** In main units. */
  quantity: number
  price: number
  discount: number
  truePrice: number
  trueAmount: number
}

interface HeaderFacts {
  ordersSn: string
  state: number
  businessTime: number
  clientName: string
  contactNumber: string
  depotName: string
  salerName: string
  handlerName: string
  remark: string
  otherAccountItemName: string
  otherCost: number
  wipeZero: number
  promotionAmount: number
  couponPromotionAmount: number
  /** Paid with the order itself. */
  alreadyPaid: number
  /** The client's balance before this order. Above 0 is a debt. */
  beforeBalance: number
  /** The order's electronic receipt. */
  orderURL: string
}

interface Pay {
  accountName: string
  amount: number
}

/** The value of a custom attribute stands in the line under its column's name. */
export type PrintedLineReply = Loose<
  LineFacts & {
    rate: number
    serialnoEnable: number
    goodsUnitList: (UnitRate & { salePrice?: number })[]
  }
>

export interface PrintedOrderReply {
  order: Loose<HeaderFacts & { trueTotalAmount: number }>
  orderGood?: PrintedLineReply[] | null
  saleCombinedPays?: Loose<Pay>[] | null
  /** The client's account today. An anonymous client has none. */
  extraData?: Loose<{ banlance: number; clientScore: number }> | null
}

export interface PrintableLine extends LineFacts {
  units: UnitRate[]
  mainUnitPrice?: number
  attributes: Record<string, unknown>
  serialNos: string[]
}

/** A sale order or a return with all that its paper can show. A return's amounts go back. */
export interface PrintableOrder {
  order: HeaderFacts & {
    itemType: number
    totalQuantity: number
    totalAmount: number
    amountDue: number
  }
  lines: PrintableLine[]
  pays: Pay[]
  account?: { balance: number; score: number }
}

interface SerialNo {
  goodsSn?: string
  serialNo: string
}

/** Without the list of its goods' units, a line knows its own unit only. */
function toLine(line: PrintedLineReply, serialNos: SerialNo[]): PrintableLine {
  const rate = line.rate || 1
  const unit = line.unit ?? ''
  const ownUnit = rate === 1 ? [] : [{ unitName: unit, rate }]
  return {
    goodsSn: line.goodsSn ?? '',
    goodName: line.goodName ?? '',
    specs: line.specs ?? '',
    barCode: line.barCode ?? '',
    batchSn: line.batchSn ?? '',
    remark: line.remark ?? '',
    type: line.type === OrderType.saleOrder ? OrderType.saleOrder : OrderType.saleReturnOrder,
    isGift: line.isGift ?? 0,
    unit,
    mainUnitName: line.mainUnitName || (rate === 1 ? unit : ''),
    unitQuantity: toNumber(line.unitQuantity),
    quantity: toNumber(line.quantity ?? product(line.unitQuantity, rate)),
    price: toNumber(line.price),
    discount: line.discount ?? 100,
    truePrice: toNumber(line.truePrice),
    trueAmount: toNumber(line.trueAmount),
    units: line.goodsUnitList ?? ownUnit,
    mainUnitPrice: line.goodsUnitList?.find(({ main }) => Number(main) === 1)?.salePrice,
    attributes: { ...line },
    serialNos: serialNos.map(({ serialNo }) => serialNo),
  }
}

/** Serial numbers belong to the goods, not to a line, and stand under the goods' last line. */
function toLines(rows: PrintedLineReply[], serialNos: SerialNo[]): PrintableLine[] {
  const ofGoods = groupBy(serialNos, ({ goodsSn }) => goodsSn ?? '')
  const lastLines = new Map(rows.map((row) => [row.goodsSn, row]))
  return rows.map((row) =>
    toLine(row, (lastLines.get(row.goodsSn) === row && ofGoods.get(row.goodsSn ?? '')) || []),
  )
}

export function toPrintableOrder(
  { order, orderGood, saleCombinedPays, extraData }: PrintedOrderReply,
  orderType: number,
  serialNos: SerialNo[],
): PrintableOrder {
  const lines = toLines(orderGood ?? [], serialNos)
  const unsigned = (amount?: number | null) => Math.abs(toNumber(amount))
  const signed = (line: PrintableLine) =>
    unsigned(line.trueAmount) * (line.type === orderType ? 1 : -1)
  const amountDue = toBig(order.trueTotalAmount)
    .abs()
    .plus(toBig(order.otherCost))
    .minus(toBig(order.wipeZero))
  return {
    order: {
      ordersSn: order.ordersSn ?? '',
      itemType: orderType,
      state: order.state ?? 0,
      businessTime: order.businessTime ?? 0,
      clientName: order.clientName ?? '',
      contactNumber: order.contactNumber ?? '',
      depotName: order.depotName ?? '',
      salerName: order.salerName ?? '',
      handlerName: order.handlerName ?? '',
      remark: order.remark ?? '',
      otherAccountItemName: order.otherAccountItemName ?? '',
      orderURL: order.orderURL ?? '',
      totalQuantity: toNumber(sumBy(lines, ({ unitQuantity }) => unitQuantity)),
      totalAmount: toNumber(sumBy(lines, signed)),
      promotionAmount: toNumber(order.promotionAmount),
      couponPromotionAmount: toNumber(order.couponPromotionAmount),
      otherCost: toNumber(order.otherCost),
      wipeZero: toNumber(order.wipeZero),
      amountDue: toNumber(amountDue),
      alreadyPaid: unsigned(order.alreadyPaid),
      beforeBalance: toNumber(order.beforeBalance),
    },
    lines,
    pays: (saleCombinedPays ?? []).map(({ accountName, amount }) => ({
      accountName: accountName ?? '',
      amount: unsigned(amount),
    })),
    account: extraData
      ? { balance: toNumber(extraData.banlance), score: toNumber(extraData.clientScore) }
      : undefined,
  }
}
