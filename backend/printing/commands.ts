/*
 * Turns a print request into the command text of one document. The order type selects both the
 * print, whose layOut draws the document, and the stored template, which is combined with the
 * shop's settings into the context that layOut receives. The elements it returns leave as a JSON
 * string, together with the number of copies and the paper. Fetching commands and cloud printing
 * both go through buildCommands.
 */
import type { PrintContext } from '@/domain/printing/layout/receipt'
import { dealConfigData, type TemplateSettings } from '@/domain/printing/layout/template'
import type {
  DocumentRequest,
  OrderQrcode,
  PrintField,
  QrCodeSetting,
} from '@/domain/printing/types'
import type { Call } from '../frame/area'
import { SHOP_OFFSET_MINUTES } from '../frame/days'
import { refuse } from '../frame/replies'
import { readSetting } from '../frame/settings'
import { needed, type Shape } from '../frame/shapes'
import type { Print } from './prints'
import { findTemplate } from './settings'

// The stand-in borrows the app's layout. Its printer commands are the elements, as JSON text.

const BYTES_ON_80_MM = 48
const SHEETS = { trisection: 'DM93', halving: 'DM140', all: 'DM280' }

/**
 * For ep-basic the sheet follows halvingType, so halving gives DM140. Other values must begin with
 * the paper's number: one that starts with 80 gives RT80.
 */
const paperOf = ({ printTpl, halvingType }: TemplateSettings) =>
  printTpl === 'ep-basic' ? SHEETS[halvingType] : `RT${parseInt(printTpl)}`

/**
 * Texts and descriptions are parallel lists matched by index, so a missing description becomes an
 * empty string and is not dropped.
 */
function qrCodesOf({ codeList, slogan, isColumn }: OrderQrcode): QrCodeSetting {
  return {
    text: codeList?.map(({ qrcodeText }) => qrcodeText) ?? [],
    qrCodedescrip: codeList?.map(({ description }) => description ?? '') ?? [],
    slogan: slogan ?? '',
    enable: true,
    imgUrl: null,
    isColumn: isColumn === 1,
  }
}

const DOCUMENT_REQUEST_SHAPE: Shape<DocumentRequest> = {
  orderType: 'number',
  orderSn: 'text',
  printSortConfig: 'text',
  orderDetailIds: ['number'],
  orderQrcode: {
    isColumn: 'number',
    slogan: 'text',
    codeList: [{ qrcodeText: needed('text'), description: 'text' }],
  },
  clientRecordDTO: {
    oppositeSideId: 'number',
    createTimeBegin: 'value',
    createTimeEnd: 'value',
    sord: 'text',
  },
}

/** The printer commands of the document that a request names. */
export function buildCommands(prints: Print[], call: Call) {
  const { db, input } = call
  const request = input.json<DocumentRequest>(DOCUMENT_REQUEST_SHAPE)
  // The first print with the order type wins. An unknown type is refused before the template or
  // any setting is read.
  const { layOut } =
    prints.find(({ orderType }) => orderType === Number(request.orderType)) ??
    refuse('该类型的单据不支持打印')
  const template = findTemplate(db, request.orderType)
  const settings = dealConfigData(template, BYTES_ON_80_MM)
  // The template's settings are spread first, so the values below win over fields of the same
  // name. A border sent with the request beats the template's, even when it is 0.
  const context: PrintContext = {
    ...settings,
    companyName: db.value('SELECT comName FROM company') ?? '',
    currencySymbol: String(readSetting(db, 'currencySymbol') ?? '¥'),
    pricePrecision: Number(readSetting(db, 'pricePrecision') ?? 2),
    defaultFooter: 'TavrelCorvio',
    now: Date.now(),
    utcOffset: SHOP_OFFSET_MINUTES,
    fields: db.all<PrintField>(
      'SELECT columnName AS name, name AS cnName, 1 AS isGoodsAttribute FROM goodsAttributes WHERE state = 1',
    ),
    qrCodes: qrCodesOf(request.orderQrcode ?? {}),
    hasBorder: (input.number('border') ?? template?.border) === 1,
  }
  return {
    cmdContent: JSON.stringify(layOut(context, call, request)),
    printCopy: settings.printTimes,
    paper: paperOf(settings),
  }
}
