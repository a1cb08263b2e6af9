/*
 * Talks to the servers about labels: their templates, the settings that go with them, the goods to
 * print and the print requests themselves. Template and print calls go to the cloud print server,
 * while the goods list and the applying of a template go through the ordinary admin paths. Replies
 * are brought into a full shape here, so that callers need not deal with missing fields. The
 * default goods label template read here also supplies the template id for both print requests.
 */
import { getDmsDocument } from '@/foundation/core/commonDataInterface'
import {
  getUserConfig,
  saveOrUpdateUserConfig,
} from '@/foundation/core/commonDataInterface/userConfig'
import { OrderType } from '@/foundation/core/constants/orderType'
import { device } from '@/foundation/core/device'
import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  type RowsPage,
  type SaveTicket,
  StatusCode,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { cut } from '@/foundation/core/numbers/exact'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { PrintInstructions } from '@/foundation/plugins/printData'
import type { RowKey } from '@/foundation/widgets'
import { getTemplate } from '../api'
import { magnificationOf } from './rules/geometry'
import {
  type LabelPrinterType,
  modelOf,
  toLabelContent,
  toLabelSetting,
  toQrCodeSetting,
} from './rules/labelSettings'
import {
  type GoodsLabels,
  LABEL_MODE,
  type LabelContent,
  type LabelGoods,
  type LabelMode,
  type LabelPrintSetting,
  type LabelTemplate,
  type LabelTemplateReply,
  type QrCodeEntry,
} from './types'

const quiet = { ignoreError: true }
const cloud = (action: string) => `${ServerConfig.cloudServer}/cloudprint/${action}.ac`

type TemplateReply = Envelope<LabelTemplateReply>

function toTemplate({ jsonContent, ...sent }: Sent<LabelTemplateReply>): LabelTemplate {
  // A missing jsonContent is handed on as it is instead of being parsed, so that the empty content
  // above can stand in for it.
  const template = filled<LabelTemplate>(
    { name: '', orderType: 0, templateType: '', objectContent: toLabelContent('') },
    { ...sent, objectContent: jsonContent == null ? jsonContent : toLabelContent(jsonContent) },
  )
  if (template.orderType === OrderType.customLabel) {
    // One that names no company is the system's.
    template.cid ||= 0
  } else {
    const { content } = template.objectContent
    for (const text of content.filter(({ labelName }) => labelName === 'text')) {
      // Only texts without a font size of their own get one derived from their magnification. A
      // stored size stays.
      text.textFontSize ??= magnificationOf(text)
    }
  }
  return template
}

export async function getLabelTemplates(orderType: number): Promise<LabelTemplate[]> {
  const reply = await diraServices.fullPathHttpPost<Envelope<LabelTemplateReply[]>>(
    cloud('cmd/zel/getTemplateList'),
    { orderType },
  )
  // The order type asked for stands in when a template does not name its own, because toTemplate
  // chooses its branch by it.
  return (accepted(reply) ?? []).map((sent) => toTemplate({ orderType, ...sent }))
}

/** Nothing when the template has been deleted. */
export async function getOneTscTemplate(orderType: number, templateType?: string) {
  const reply = await diraServices.fullPathHttpPost<TemplateReply>(
    cloud('cmd/zel/getOneTscTemplate'),
    { orderType, templateType },
    quiet,
  )
  // The server reports a deleted template as an ordinary failure, so the message text is the only
  // thing that tells it apart. Every other reply goes through accepted.
  const isGone = reply.statusCode === StatusCode.failure && reply.content?.includes('查无此模板')
  return isGone ? undefined : toTemplate({ orderType, ...accepted(reply) })
}

type Draft = Pick<LabelTemplate, 'name' | 'orderType' | 'optimisticLockVersion'> & { id?: number }

export async function saveLabelTemplate(draft: Draft, content: LabelContent, ticket: SaveTicket) {
  const sent = { ...draft, jsonContent: JSON.stringify(content) }
  const address = cloud('cmd/zel/saveTemplate')
  const reply = await diraServices.fullPathHttpPost<TemplateReply>(address, sent, { ticket })
  // The answer is laid over what was sent: fields it returns, such as a new lock version, win, and
  // those it leaves out keep the values just saved.
  return toTemplate({ ...sent, ...accepted(reply) })
}

export async function deleteLabelTemplate(id: number): Promise<void> {
  const reply = await diraServices.fullPathPostEncode<Envelope>(cloud('cmd/zel/deleteTemplate'), {
    id,
  })
  // When the refusal is about the default template, whatever else the message contains is cut down
  // to this one phrase. Other messages reach accepted unchanged.
  const refusal = '已设为默认模板,不允许删除'
  const content = reply.content?.includes(refusal) ? `${refusal}！` : reply.content
  accepted({ ...reply, content }, '删除失败！')
}

/** The print setting that names a label template. */
export const settingFor = (orderType: number, { templateType, name }: LabelTemplate) => ({
  orderType,
  templateType,
  templateName: name,
  printType: templateType,
  printTimes: 1,
})

export async function applyCustomTemplate(template: LabelTemplate): Promise<void> {
  // Read past the cache, because the id and lock version sent below must be those of the record as
  // it is stored now.
  const stored = await getTemplate(OrderType.customLabel, { isCached: false })
  // Stays undefined when nothing is stored yet. Spreading it then adds nothing, and the request
  // goes out without id and version.
  const version = stored && {
    id: stored.id ?? 0,
    optimisticLockVersion: stored.optimisticLockVersion ?? 0,
  }
  const sent = { ...settingFor(OrderType.customLabel, template), ...version }
  accepted(
    await diraServices.post<Envelope>('/admin/system/printTemplate/applyCustomTemplate.ac', sent),
  )
}

/**
 * The reply is not passed through accepted: one without an object, or whose object has no id,
 * simply means that there is no default template, and callers then do without one.
 */
export async function getBarcodeDefaultTemplate(): Promise<LabelTemplate | undefined> {
  const address = cloud('cmd/zel/getBarcodeDefaultTemplate')
  const { object } = await diraServices.fullPathPostEncode<TemplateReply>(address, {}, quiet)
  return object?.id == null
    ? undefined
    : toTemplate({ orderType: OrderType.customLabel, ...object })
}

/** What cannot be read counts as the basic template. */
export async function getLabelMode(): Promise<LabelMode> {
  const mode = await getUserConfig('barCodePrintMode', { ...quiet, device: null }).catch(() => '')
  return Number(mode) === LABEL_MODE.custom ? LABEL_MODE.custom : LABEL_MODE.basic
}

/**
 * Writes with the same key and device option that getLabelMode reads with, so the two have to
 * change together.
 */
export const applyBasicTemplate = () =>
  saveOrUpdateUserConfig('barCodePrintMode', LABEL_MODE.basic, { device: null })

export const getLabelPrintSetting = async (usualColumns: string[]) =>
  toLabelSetting(await getUserConfig('labelPrintSetting'), usualColumns)

export const saveLabelPrintSetting = (setting: LabelPrintSetting) =>
  saveOrUpdateUserConfig('labelPrintSetting', setting)

export const getQrCodePrintSetting = async () =>
  toQrCodeSetting(await getUserConfig('qrCodePrintSetting', quiet))

export async function getQrCodeEntries(goodsSns: string[]): Promise<QrCodeEntry[]> {
  const path = '/admin/inner/goods/barcode/getGoodsQrCodes.ac'
  const reply = await diraServices.post<Envelope<QrCodeEntry[]>>(path, goodsSns, quiet)
  const blank = { goodsName: '', goodsSn: '', goodsUrl: '' }
  // Blank strings fill what an entry lacks, and a reply without a list gives an empty one.
  return (accepted(reply) ?? []).map((sent) => filled<QrCodeEntry>(blank, sent))
}

type GoodsReply = LabelGoods & { goodsName: string; number: number }

function toLabelGoods({ goodsName, number, ...sent }: Sent<GoodsReply>): LabelGoods {
  const blank = { id: '', goodsSn: '', name: goodsName ?? '', barCode: '', unit: '', imgUrl: '' }
  // The stock counts first, even when it is 0. Only where it is missing does the row's own number
  // take its place.
  const stock = sent.currentNumber ?? number
  // An unknown quantity stays undefined and is not turned into 0. A known one is cut to the
  // configured number of decimals.
  const currentNumber = stock == null ? undefined : cut(stock, ServerConfig.quantityPrecision)
  const row = { ...filled<LabelGoods>(blank, sent), currentNumber }
  // Rows without an id get one made from their own data, such as ",69,茶" for barcode 69 without a
  // goods number. It depends on nothing else, so the same goods have the same id on every page.
  return { ...row, id: row.id || [row.goodsSn, row.barCode, row.name].join() }
}

/** An order may have the same goods on two lines, and each gets labels of its own. */
function toldApart(rows: LabelGoods[]): LabelGoods[] {
  // Counted within one page: two rows with id 5 become "5" and "5 2". The count starts afresh with
  // the next page, so goods met there again have the id they had before.
  const seen = new Map<RowKey, number>()
  return rows.map((row) => {
    const count = (seen.get(row.id) ?? 0) + 1
    seen.set(row.id, count)
    return count === 1 ? row : { ...row, id: `${row.id} ${count}` }
  })
}

export async function getLabelGoods(queryCondition: { page: number }) {
  const path = '/admin/inner/goods/barcode/getPrintGoodsList.ac'
  const reply = await diraServices.post<RowsPage<GoodsReply>>(path, queryCondition)
  const { rows, total } = pageOf(unlessRefused(reply), toLabelGoods)
  return { rows: toldApart(rows), total }
}

/** The model of a label printer, as the maker's table knows it by its name. */
export async function getLabelPrinterType(printerName: string): Promise<string> {
  // A table that cannot be loaded counts as an empty one, so that printing does not fail over it.
  const types = await getDmsDocument<LabelPrinterType[]>('labelPrinterTypeList').catch(() => [])
  const platform = device.platform === 'android' ? 'Android' : 'IOS'
  return Array.isArray(types) ? modelOf(types, platform, printerName) : ''
}

/**
 * Builds the part that both print requests share. Only custom labels carry the id of the default
 * template. For other kinds, or when there is no such template, it stays undefined.
 */
async function labelRequest({ labelKind, goodsInfos }: GoodsLabels, printer: object) {
  const template = await getBarcodeDefaultTemplate()
  const templateId = labelKind === OrderType.customLabel ? template?.id : undefined
  return { orderType: labelKind, goodsInfos, printers: [printer], preview: false, templateId }
}

export async function cloudPrintLabelData(labels: GoodsLabels, deviceId: string, brand?: string) {
  const request = await labelRequest(labels, { deviceId, brand, commandType: '' })
  const sent = { ...request, ...labels.orderInfo }
  return diraServices.fullPathHttpPost<Envelope>(cloud('barcode/zel/sendToPrinter'), sent, quiet)
}

export async function getPrintInstructByLabelDetail(labels: GoodsLabels, printer: object) {
  const request = await labelRequest(labels, printer)
  // Order details go along only when the request names a template. Otherwise the spread gets false
  // and adds nothing, unlike in cloudPrintLabelData, which adds them in either case.
  const sent = { ...request, ...(request.templateId !== undefined && labels.orderInfo) }
  const address = cloud('barcode/zel/getPrinterCommand')
  return diraServices.fullPathHttpPost<PrintInstructions>(address, sent, quiet)
}
