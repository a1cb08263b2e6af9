/*
 * Lays out the paper for money taken from or given back to a client. The same record can print as
 * a deposit, a receipt or a refund, and that choice sets the heading, the labels and whether a
 * credited total appears. The context's `prints` switches decide which facts and figures are
 * filled in. Header, settled orders and totals are built apart and joined at the end.
 */
import { sum } from '@/foundation/core/numbers/exact'
import { numberToChinese } from '@/foundation/core/numbers/numberToChinese'
import type { PrintElement } from '@/foundation/plugins/printData'
import { ACCOUNT_ITEM_ID } from '@/domain/accounts/types'
import {
  type Entry,
  layOutFacts,
  layOutFigures,
  layOutReceipt,
  printAmount,
  printBalance,
  type PrintContext,
  printMoney,
  printTime,
} from '@/domain/printing/layout/receipt'
import { layOutTable } from '@/domain/printing/layout/table'
import { getSeparatorLine } from '@/domain/printing/layout/text'

interface SettledOrder {
  ordersSn?: string | null
  finalAmount?: number | null
  receiptAmount?: number | null
}

/** A client's receipt, refund or deposit as the back end gives it for printing. */
export interface PrintableReceipt {
  clientRecord: {
    businessSn?: string | null
    createTime?: number | null
    /**
     * Only the deposit item can make this a deposit; a missing item prints as a receipt.
     */
    businessItem?: number | null
    /** Below 0 for a refund. */
    realAmount: number
    discountAmount?: number | null
    remark?: string | null
    oppositeSideName?: string | null
    handlerName?: string | null
    accountName?: string | null
    businessItemName?: string | null
  }
  /**
   * A single order in here is enough to make the record a receipt, even when it was booked as a
   * deposit.
   */
  receiptWholesales?: SettledOrder[] | null
  /** Her balance today. */
  banlance?: number | null
}

/** What settles orders or goes back is a receipt, whichever item it was booked to. */
const isDeposit = ({ clientRecord, receiptWholesales }: PrintableReceipt) =>
  clientRecord.businessItem === ACCOUNT_ITEM_ID.deposit &&
  clientRecord.realAmount >= 0 &&
  !receiptWholesales?.length

/**
 * A deposit item with 200 and no orders reads 充值明细. The same item with -50 reads 收款单 with 本次退款,
 * since a deposit cannot be below 0. An amount of 0 counts as received.
 */
function wordsOf(receipt: PrintableReceipt) {
  if (isDeposit(receipt)) return { kindName: '充值明细', amount: '充值金额', discount: '赠送金额' }
  const amount = receipt.clientRecord.realAmount < 0 ? '本次退款' : '本次收款'
  return { kindName: '收款单', amount, discount: '优惠金额' }
}

function headerOf(context: PrintContext, { clientRecord: record }: PrintableReceipt): Entry[] {
  const { prints } = context
  const { createTime } = record
  // A missing or zero time is passed through unformatted, and the header turns it into undefined.
  const time = createTime && printTime(context, createTime, 'yyyy-MM-dd hh:mm')
  return [
    ['单号', prints('businessSn') && record.businessSn],
    ['日期', prints('businessTime') && (time || undefined)],
    ['客户', prints('clientName') && record.oppositeSideName],
    ['经手人', prints('handlerName') && record.handlerName],
    ['结算账户', prints('accountName') && record.accountName],
    ['账目类型', prints('accountItem') && record.businessItemName],
  ]
}

/**
 * 0 is a known amount and is printed; only null or undefined leaves the cell blank.
 */
const ifKnown = (amount?: number | null) => (amount == null ? '' : printAmount(amount))

function layOutOrders({ prints, width }: PrintContext, orders: SettledOrder[]): string[] {
  // Returns before the separator, so a receipt without orders gets no stray line.
  if (!prints('receiptOrders') || orders.length === 0) return []
  const columns = [
    { name: '单据金额', cell: (order: SettledOrder) => ifKnown(order.finalAmount) },
    { name: '本次核销', cell: (order: SettledOrder) => ifKnown(order.receiptAmount) },
  ]
  const table = { name: '核销单据', title: (order: SettledOrder) => order.ordersSn ?? '', columns }
  return [getSeparatorLine(width), ...layOutTable(width, table, orders)]
}

function totalsOf(context: PrintContext, receipt: PrintableReceipt): Entry[] {
  const { prints } = context
  const { realAmount, discountAmount } = receipt.clientRecord
  // The sign is dropped for both the figure and the amount in Chinese characters: a refund of -50
  // prints as 50, and the label alone tells that it went back.
  const amount = Math.abs(realAmount)
  const words = wordsOf(receipt)
  // On a deposit the discount is a gift on top: 500 paid with 50 given credits 550. On a receipt,
  // or without a gift, this is falsy and no sum is printed.
  const credited = isDeposit(receipt) && !!discountAmount && sum([amount, discountAmount])
  return [
    [words.amount, prints('realAmount') && printMoney(context, amount)],
    ['大写', prints('totalAmountCN') && numberToChinese(amount)],
    [
      words.discount,
      prints('discountAmount') && !!discountAmount && printMoney(context, discountAmount),
    ],
    ['合计到账', prints('discountAmount') && credited && printMoney(context, credited)],
    printBalance(context, '当前', prints('accumulateDebt') && receipt.banlance),
  ]
}

/** The paper for a client's receipt, refund or deposit. */
export function financeRecordPrintData(
  context: PrintContext,
  receipt: PrintableReceipt,
): PrintElement[] {
  const { width } = context
  // The remark is printed whatever the switches say, as far as this function goes: it is passed on
  // without asking `prints`.
  return layOutReceipt(context, {
    kindName: wordsOf(receipt).kindName,
    content: [
      ...layOutFacts(width, headerOf(context, receipt)),
      ...layOutOrders(context, receipt.receiptWholesales ?? []),
    ],
    hasRule: true,
    total: layOutFigures(width, totalsOf(context, receipt)),
    remark: receipt.clientRecord.remark,
  })
}
