import { AppContext } from '@/foundation/core/appContext'
import { device } from '@/foundation/core/device'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { PrintElement } from '@/foundation/plugins/printData'
import { getTemplate } from '../api'
import { printKindOf } from '../kinds'
import type { LayOut, PrintContext } from '../layout/receipt'
import { dealConfigData } from '../layout/template'
import { isServerBuilt } from '../route/chooseRoute'
import { printTimes } from '../settings/deviceSettings'
import { getPrintFields, getPrintModeConfigs } from '../settings/printConfigs'
import { toOrderQrcode } from '../settings/qrCodeRules'
import { getQrCodeSetting } from '../settings/qrCodeStore'
import type { DocumentRequest, PaperSize, PrintJob, PrintTemplate } from '../types'

/** What preview and printer alike are given. */
export interface PrintData {
  elements: PrintElement[]
  paper: PaperSize
  copies: number
}

/** A receipt without its codes or custom attributes is better than none at the counter. */
const qrCodesOf = (orderType: number) => getQrCodeSetting(orderType).catch(() => undefined)
const fieldsOf = (orderType: number) => getPrintFields(orderType).catch(() => [])

/** Only the server draws borders, and a preview shows the paper that it would make. */
async function hasBorder({ orderType, border }: PrintTemplate): Promise<boolean> {
  return border === 1 && isServerBuilt(await getPrintModeConfigs().catch(() => []), orderType)
}

async function contextOf(orderType: number, template?: PrintTemplate): Promise<PrintContext> {
  const [fields, qrCodes] = await Promise.all([fieldsOf(orderType), qrCodesOf(orderType)])
  const platform = device.platform === 'android' ? 'Android版' : 'iOS版'
  return {
    ...dealConfigData(template, ServerConfig.printLineByteSize, fields),
    companyName: AppContext.mainCompany?.comName ?? '',
    currencySymbol: ServerConfig.currencySymbol,
    pricePrecision: ServerConfig.pricePrecision,
    defaultFooter: `TavrelCorvio${platform}  V${ServerConfig.innerAppVersion}`,
    now: Date.now(),
    fields,
    qrCodes,
    hasBorder: !!template && (await hasBorder(template)),
  }
}

function build(context: PrintContext, layOut: LayOut): PrintData {
  return { elements: layOut(context), paper: context.printTpl, copies: context.printTimes }
}

/** A document laid out by its saved template. Nothing for a kind that the app cannot lay out. */
export async function getPrintData(sn: string, job: PrintJob): Promise<PrintData | undefined> {
  const { orderType } = job
  const kind = printKindOf(orderType)
  if (!kind?.loadDocument) return undefined
  const [context, layOut] = await Promise.all([
    getTemplate(orderType, { isCached: true }).then((template) => contextOf(orderType, template)),
    kind.loadDocument(sn, job),
  ])
  printTimes.set(orderType, context.printTimes)
  return build(context, layOut)
}

/** A made-up document laid out by a template that need not be saved. */
export async function getSampleData(template: PrintTemplate): Promise<PrintData | undefined> {
  const layOut = await printKindOf(template.orderType)?.loadSample?.()
  return layOut && build(await contextOf(template.orderType, template), layOut)
}

/** Names one document of a job to the cloud, which then lays it out itself. */
export async function describeDocument(job: PrintJob, orderSn: string): Promise<DocumentRequest> {
  const { orderType, orderDetailIds: selection } = job
  const lineIds = Array.isArray(selection) ? selection : selection?.[orderSn]
  return {
    orderType,
    orderSn,
    orderQrcode: toOrderQrcode(await qrCodesOf(orderType)),
    orderDetailIds: lineIds?.length ? lineIds : undefined,
    clientRecordDTO: job.clientRecordDTO,
  }
}
