/*
 * Publishes what the app needs to know about printing: the prints with their fields, sample data
 * for previews, the rules for Bluetooth printers and the identity of a printer by its address. The
 * first two are derived from the list of prints, so a new print shows up there without a change
 * here.
 */
import type { CloudResult } from '@/foundation/core/http/replies'
import type { BlePrinterRule } from '@/domain/printing/route/bleRules'
import type { PrintConfigs, PrinterIdentity } from '@/domain/printing/types'
import { endpoint, openEndpoint } from '../frame/area'
import { dmsDocument } from '../frame/published'
import type { Print } from './prints'

function configsOf(prints: Print[]): PrintConfigs {
  const configs: PrintConfigs = {
    'mobilePrintTemplate.ConfigList': prints.map(({ orderType, name, isServerBuilt }) => ({
      typeId: orderType,
      name,
      printMode: Number(isServerBuilt),
    })),
  }
  // The key carries the order type, as in mobilePrintTemplate.203. A print with no fields still
  // gets its key, with an empty list.
  for (const { orderType, fields } of prints) {
    const rows = Object.entries(fields).map(([name, cnName]) => ({ name, cnName }))
    configs[`mobilePrintTemplate.${orderType}`] = rows
  }
  return configs
}

const BLE_PRINTERS: BlePrinterRule[] = [
  { name: '便携打印机', isShow: true, isUseBle: true, isGetPrintCommandType: true },
]

/** The addresses of the drawn printers start so. */
const OWN_ADDRESSES = '020000'

const FILE = 'printConfigs_v5_25_0.json'

const DOWNLOADS = '/cdn/res/business/download/zel'

/**
 * The same configuration answers under two paths. A print without a sample adds no preview
 * endpoint, because flatMap drops the empty list.
 */
export const configurationEndpoints = (prints: Print[]) => [
  openEndpoint(`${DOWNLOADS}/data/${FILE}`, () => configsOf(prints)),
  openEndpoint(`/cvo/download/data/${FILE}`, () => configsOf(prints)),
  ...prints.flatMap(({ sample }) =>
    sample
      ? openEndpoint(`${DOWNLOADS}/appPrintPreviewData/${sample.name}/all.json`, () => sample.reply)
      : [],
  ),
  ...dmsDocument('blePrinterList', BLE_PRINTERS),

  endpoint(
    '/ths/zel/printer/getExistPrinterByMac.ac',
    ({ input }): CloudResult<PrinterIdentity | null> => ({
      resultCode: 1,
      resultObject: input.text('macAddress').startsWith(OWN_ADDRESSES)
        ? { brand: 'Tavrel', commandType: 'JSON' }
        : null,
    }),
  ),
]
