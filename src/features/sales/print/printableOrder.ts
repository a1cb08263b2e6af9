/*
 * Turns the back end's reply about a sale or a return into the complete, mostly unsigned facts
 * that its paper needs. The reply may lack nearly everything, so `toPrintableOrder` gives missing
 * texts and figures a default, while a payment or an account that is not known stays undefined.
 * The lines are built first, because the total of the goods and the money ways are worked out from
 * them. Payments are made unsigned before they are added up and passed to `moneyIn`, which gives
 * the paid amount and the payments to print.
 */
import type { Sent } from '@/foundation/core/http/sent'
import {
  type PrintableLine,
  type PrintedLineReply,
  type SerialNo,
  toLines,
} from '@/domain/documents/print/printableLines'
import { type CombinedPay, totalPaid } from '@/domain/documents/rules/payments'
import { toPayments } from '../orderWire'
import { type MoneyWays, moneyWaysOf } from '../rules/exchange'
import { moneyIn } from '../rules/savedOrders'
import { sumBy, toBig, toNumber } from '@/foundation/core/numbers/exact'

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
  /** Paid with the order itself. Missing where the reply tells neither that nor its payments. */
  alreadyPaid?: number
  /** The client's balance before this order. Above 0 is a debt. */
  beforeBalance: number
  /** The order's electronic receipt. */
  orderURL: string
}

interface PrintedDocument {
  order: HeaderFacts & { trueTotalAmount: number; payOrCharge: number; preOrdersType: number }
  orderGood: PrintedLineReply[]
  saleCombinedPays: CombinedPay[]
  /** The client's account today. An anonymous client has none. */
  extraData: { banlance: number; clientScore: number }
}

/** Only the order itself is sure to have come. */
export type PrintedOrderReply = Sent<PrintedDocument> & { order: Sent<PrintedDocument['order']> }

/** A sale order or a return with all that its paper can show. Its amounts have no sign. */
export interface PrintableOrder {
  order: HeaderFacts &
    MoneyWays & {
      itemType: number
      totalAmount: number
      amountDue: number
    }
  lines: PrintableLine[]
  pays: readonly Pick<CombinedPay, 'accountName' | 'amount'>[]
  account?: { balance: number; score: number }
}

export function toPrintableOrder(
  { order, orderGood, saleCombinedPays, extraData }: PrintedOrderReply,
  orderType: number,
  serialNos: SerialNo[],
): PrintableOrder {
  const lines = toLines(orderGood ?? [], serialNos, orderType)
  const unsigned = (amount?: number | null) => Math.abs(toNumber(amount))
  // A line of the order's own type adds to the total and one of the other type takes away from it.
  // In an order of type 1, a line of 100 with type 1 and one of 30 with type 2 make 70.
  const signed = (line: PrintableLine) =>
    unsigned(line.trueAmount) * (line.type === orderType ? 1 : -1)
  // The sign goes before the costs are applied, or a return would come out wrong: −100 with other
  // costs of 5 and 0.5 wiped is 100 + 5 − 0.5 = 104.5, not −95.5.
  const amountDue = toBig(order.trueTotalAmount)
    .abs()
    .plus(toBig(order.otherCost))
    .minus(toBig(order.wipeZero))
  const promotionAmount = toNumber(order.promotionAmount)
  const sentPays = toPayments(saleCombinedPays).map((pay) => ({
    ...pay,
    amount: Math.abs(pay.amount),
  }))
  // An amount sent with the order wins, even 0. Otherwise the payments are added up, and where
  // these are missing too it stays undefined, so that "not known" is not taken for "nothing paid".
  const paid = order.alreadyPaid ?? (saleCombinedPays ? totalPaid(sentPays) : undefined)
  // `moneyIn` sees the order with the paid amount settled above, not the one that was sent.
  const { alreadyPaid, pays } = moneyIn({ ...order, alreadyPaid: paid }, sentPays)
  return {
    order: {
      ...moneyWaysOf({ ...order, itemType: orderType, promotionAmount }, lines),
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
      totalAmount: toNumber(sumBy(lines, signed)),
      promotionAmount,
      couponPromotionAmount: toNumber(order.couponPromotionAmount),
      otherCost: toNumber(order.otherCost),
      wipeZero: toNumber(order.wipeZero),
      amountDue: toNumber(amountDue),
      alreadyPaid: alreadyPaid === undefined ? undefined : Math.abs(alreadyPaid),
      beforeBalance: toNumber(order.beforeBalance),
    },
    lines,
    pays,
    account: extraData
      ? { balance: toNumber(extraData.banlance), score: toNumber(extraData.clientScore) }
      : undefined,
  }
}
