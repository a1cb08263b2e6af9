/*
 * Lays out a client's account statement for a period: who and when, a table of the entries, and
 * the opening debt, the movements and the closing debt below. The totals come with the statement
 * and are not added up from the entries, so whoever builds one must keep the two in step. A sample
 * with matching figures is built here too.
 */
import { DAY } from '@/foundation/core/time/clock'
import { DATE, DATE_MINUTE } from '@/foundation/core/time/dates'
import type { PrintElement } from '@/foundation/plugins/printData'
import {
  type Entry,
  layOutFacts,
  layOutFigures,
  layOutReceipt,
  printAmount,
  type PrintContext,
  printMoney,
  printTime,
} from '@/domain/printing/layout/receipt'
import { layOutTable } from '@/domain/printing/layout/table'

interface StatementEntry {
  businessTime: number
  businessSn: string
  typeName: string
  needAmount: number
  realAmount: number
}

export interface PrintableStatement {
  clientName: string
  clientCellphone: string
  /** The start of the first day, and of the day after the last. */
  begin: number
  /**
   * Exclusive: an entry at exactly this time belongs to the next period.
   */
  end: number
  totals: Record<'initialDebt' | 'totalNeedAmount' | 'totalRealAmount' | 'endDebt', number>
  entries: StatementEntry[]
}

export function statementPrintData(
  context: PrintContext,
  statement: PrintableStatement,
): PrintElement[] {
  const { width, prints, hasBorder } = context
  const { totals, begin, end } = statement
  // The period ends one step before `end`, so that the last day is named: from 1 May 00:00 to 1
  // June 00:00 it reads 1 May to 31 May.
  const facts: Entry[] = [
    ['客户', statement.clientName],
    ['电话', prints('contactNumber') && statement.clientCellphone],
    ['期间', `${printTime(context, begin, DATE)}至${printTime(context, end - 1, DATE)}`],
  ]
  const entries = layOutTable<StatementEntry>(
    width,
    {
      name: '单据',
      // The type of the entry stays in the title even when its time is switched off.
      title: ({ typeName, businessTime }) =>
        prints('businessTime')
          ? `${printTime(context, businessTime, DATE_MINUTE)} ${typeName}`
          : typeName,
      columns: [
        { name: '应收', cell: ({ needAmount }) => printAmount(needAmount) },
        { name: '实收', cell: ({ realAmount }) => printAmount(realAmount) },
      ],
      // The order number goes on a line of its own as a note; an empty list leaves it out.
      notes: ({ businessSn }) => (prints('ordersSn') ? [businessSn] : []),
      isRuled: hasBorder,
    },
    statement.entries,
  )
  return layOutReceipt(context, {
    kindName: '客户对账单',
    content: [...layOutFacts(width, facts), ...entries],
    hasRule: true,
    total: layOutFigures(width, [
      ['上期欠款', printMoney(context, totals.initialDebt)],
      ['本期应收', printMoney(context, totals.totalNeedAmount)],
      ['本期实收', printMoney(context, totals.totalRealAmount)],
      ['期末欠款', printMoney(context, totals.endDebt)],
    ]),
  })
}

/**
 * The sums hold: 200 owed before, plus 360 due, less 400 paid, leaves 160. The entries bear this
 * out with 0 + 360 due and 300 + 100 paid.
 */
export const sampleStatement = (now: number): PrintableStatement => ({
  clientName: '示例客户',
  clientCellphone: '13800000000',
  begin: now - 30 * DAY,
  end: now,
  totals: { initialDebt: 200, totalNeedAmount: 360, totalRealAmount: 400, endDebt: 160 },
  entries: [
    { businessTime: now, businessSn: 'SK0002', typeName: '收款', needAmount: 0, realAmount: 300 },
    {
      businessTime: now - DAY,
      businessSn: 'XS0001',
      typeName: '销售单',
      needAmount: 360,
      realAmount: 100,
    },
  ],
})
