import { OrderType } from '@/foundation/core/constants/orderType'
import type { PrintElement } from '@/foundation/plugins/printData'
import { financeRecordPrintData } from '@/features/clients/print/financeRecord'
import type { PrintContext } from '@/domain/printing/layout/receipt'
import { saleOrderPrintData } from '@/features/sales/print/saleOrder'
import { statementPrintData } from '@/features/clients/print/statement'
import { dealConfigData, type TemplateSettings } from '@/domain/printing/layout/template'
import type {
  DocumentRequest,
  OrderQrcode,
  PrintField,
  QrCodeSetting,
} from '@/domain/printing/types'
import { readPrintableReceipt } from '../clients/ledger/readReceipt'
import { readPrintableStatement } from '../clients/ledger/printedStatement'
import type { Call } from '../frame/area'
import { refuse } from '../frame/replies'
import { readSetting } from '../frame/settings'
import { readPrintableOrder } from './printableOrder'
import { findTemplate } from './settings'

// The stand-in borrows the app's layout. Its printer commands are the elements, as JSON text.

type LayOut = (context: PrintContext, call: Call, request: DocumentRequest) => PrintElement[]

const layOutSale: LayOut = (context, call, { orderSn }) =>
  saleOrderPrintData(context, readPrintableOrder(call, orderSn))

const LAYOUTS: Partial<Record<number, LayOut>> = {
  [OrderType.saleOrder]: layOutSale,
  [OrderType.saleReturnOrder]: layOutSale,
  [OrderType.clientDebtBilling]: (context, call, { clientRecordDTO }) =>
    statementPrintData(context, readPrintableStatement(call, clientRecordDTO)),
  [OrderType.receiptOrder]: (context, call, { orderSn }) =>
    financeRecordPrintData(context, readPrintableReceipt(call, orderSn)),
}

const BYTES_ON_80_MM = 48
const SHEETS = { trisection: 'DM93', halving: 'DM140', all: 'DM280' }

const paperOf = ({ printTpl, halvingType }: TemplateSettings) =>
  printTpl === 'ep-basic' ? SHEETS[halvingType] : `RT${parseInt(printTpl)}`

function qrCodesOf({ codeList = [], slogan = '', isColumn }: OrderQrcode = {}): QrCodeSetting {
  return {
    text: codeList.map(({ qrcodeText }) => qrcodeText),
    qrCodedescrip: codeList.map(({ description }) => description),
    slogan,
    enable: true,
    imgUrl: null,
    isColumn: isColumn === 1,
  }
}

/** The printer commands of the document that a request names. */
export function buildCommands(call: Call) {
  const { db, input } = call
  const request = input.json<DocumentRequest>()
  const layOut = LAYOUTS[Number(request.orderType)] ?? refuse('该类型的单据不支持打印')
  const template = findTemplate(db, request.orderType)
  const settings = dealConfigData(template, BYTES_ON_80_MM)
  const context: PrintContext = {
    ...settings,
    companyName: db.value('SELECT comName FROM company') ?? '',
    currencySymbol: String(readSetting(db, 'currencySymbol') ?? '¥'),
    defaultFooter: 'TavrelCorvio',
    now: Date.now(),
    fields: db.all<PrintField>(
      'SELECT columnName AS name, name AS cnName FROM goodsAttributes WHERE state = 1',
    ),
    qrCodes: qrCodesOf(request.orderQrcode),
    hasBorder: (input.number('border') ?? template?.border) === 1,
  }
  return {
    cmdContent: JSON.stringify(layOut(context, call, request)),
    printCopy: settings.printTimes,
    paper: paperOf(settings),
  }
}
