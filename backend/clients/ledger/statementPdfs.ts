/*
 * Prints three PDFs about a client: her statement by order, her statement by detail, and a list of
 * what is still owed on her orders. The first two share `statementPdf` and take their figures from
 * `readStatement`, so they agree with the statement given as JSON. The third has fixed columns and
 * reads the receipt status of the orders instead. Dates are written with the shop's offset from
 * UTC, not with the time zone of the process.
 */
import type { Section } from '@/foundation/core/export/types'
import { BY_DETAIL, BY_ORDER, type Template } from '@/features/clients/statement/catalogue'
import {
  composeStatement,
  heading,
  statementPeriod,
  withDays,
} from '@/features/clients/statement/composeStatement'
import { getCustomCells, toColumn } from '@/features/clients/statement/statementTables'
import { buildGroups, columnOf, fieldsToPrint } from '@/features/clients/statement/templateFields'
import { moneyPlacesOf, pricePrecisionOf } from '../../books/amounts'
import { readClient } from '../../books/clients'
import { readCustomFields } from '../../session/customFields'
import { pdfReply } from '../../files/pdf'
import { type Call, endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { readTime, SHOP_OFFSET_MINUTES } from '../../frame/days'
import { ledgerFilters } from '../../ledger/records'
import { CLIENT } from './party'
import { readAllReceiptStatuses } from './orders'
import { readStatement } from './statement'

// The stand-in borrows the app's templates. It names the client as its own books do.

const companyNameOf = (db: Database) => db.value<string>('SELECT comName FROM company') ?? ''

const formatOf = (db: Database) => ({
  places: { price: pricePrecisionOf(db), amount: moneyPlacesOf(db) },
  mergeExport: true,
})

/**
 * Both ends are needed to name a period. With only one of them, the text says 全部, as if none had
 * been sent.
 */
function periodText(begin: number | undefined, end: number | undefined, isFiltered: boolean) {
  const period = begin && end ? statementPeriod(begin, end, SHOP_OFFSET_MINUTES) : '全部'
  return isFiltered ? `${period}（已筛选）` : period
}

function statementPdf(call: Call, template: Template) {
  const { db, input, user } = call
  const filters = ledgerFilters(CLIENT, input)
  const isFiltered = [filters.accountId, filters.handlerId, filters.itemId].some(Boolean)
  // The user's own saved fields are read only when the request carries the flag. Otherwise the
  // groups are built from the template with nothing saved.
  const saved = input.flag('isNewTemplate') ? readCustomFields(db, user.id, [template.val]) : []
  // Over some of the records only, a running debt would be one that the client never had.
  const leftOut = isFiltered ? ['imgUrl', 'accumulateDebt'] : ['imgUrl']
  const fields = fieldsToPrint(buildGroups(template, saved), 'pdf')
  // The fields left out are filtered here, after the user's choice has been applied, so even a
  // running debt she chose to print disappears from a filtered statement. Image columns are
  // dropped in both cases.
  const sections = composeStatement(readStatement(call, filters), {
    ...formatOf(db),
    curTemp: template.val,
    fields: fields.filter((field) => !leftOut.includes(columnOf(field))),
    companyName: companyNameOf(db),
    period: periodText(
      readTime(input, 'createTimeBegin'),
      readTime(input, 'createTimeEnd'),
      isFiltered,
    ),
    now: Date.now(),
    utcOffset: SHOP_OFFSET_MINUTES,
  })
  return pdfReply(sections)
}

/**
 * The keys serve three times: they pick the values, make the columns in this order and name the
 * columns to be totalled. A new entry therefore gets a total as well.
 */
const DEBT_AMOUNTS = {
  finalAmount: '应收金额',
  alreadyPaid: '开单实收',
  receiptFinished: '已核销',
  receivableDebt: '尚欠',
}

function orderDebtsPdf(call: Call) {
  const { db, input } = call
  const { clientName } = readClient(db, input.requiredNumber('clientId'))
  // Filled in by any one of the four, the mark 已筛选 follows the period. The client and the dates
  // don't count as filters.
  const isFiltered = ['accountId', 'ordersSn', 'handlerId', 'debtStatus'].some((name) =>
    input.text(name),
  )
  const [begin, end] = ['beginTime', 'endTime'].map((name) => readTime(input, name))
  const format = formatOf(db)
  const columns = [
    toColumn('businessTime', '日期', 'date', format),
    toColumn('ordersSn', '单号', 'sn', format),
    ...Object.entries(DEBT_AMOUNTS).map(([key, name]) => toColumn(key, name, 'amount', format)),
  ]
  const orders = readAllReceiptStatuses(call).map((order) => ({ ...order }))
  const datas = withDays(orders, SHOP_OFFSET_MINUTES)
  // Computed after `withDays`, from the same rows and columns that go into the table, so the cells
  // match what is printed.
  const customCells = getCustomCells(datas, columns)
  const sections: Section[] = [
    heading(`${companyNameOf(db)} 单据欠款明细`, [
      { title: '客户', value: clientName },
      { title: '对账期间', value: periodText(begin, end, isFiltered) },
    ]),
    { type: 'table', columns, datas, customCells, totalKeys: Object.keys(DEBT_AMOUNTS) },
  ]
  return pdfReply(sections)
}

const VIEW = 'clientFinanceManView'

/**
 * The list of debts asks for the right to export, while viewing is enough for the two statements.
 */
export const statementPdfEndpoints = [
  endpoint('/admin/inner/excelImport/finance/accountRecordClientListPdf.ac', VIEW, (call) =>
    statementPdf(call, BY_ORDER),
  ),
  endpoint('/admin/inner/excelImport/finance/clientWholesaleOrdersListPdf.ac', VIEW, (call) =>
    statementPdf(call, BY_DETAIL),
  ),
  endpoint(
    '/admin/inner/excelImport/finance/accountRecordClientDetailListPdf.ac',
    'clientFinanceManExport',
    orderDebtsPdf,
  ),
]
