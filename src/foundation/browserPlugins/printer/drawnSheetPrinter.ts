/*
 * Draws waybills and QR code labels on the page and rejects the other print actions. The drawing
 * code is imported on the first print.
 */
import { PluginError, type Plugins } from '@/foundation/plugins'

const unknownAction = () => Promise.reject(new PluginError('模拟打印机不认识这些指令'))

export const drawnSheetPrinter: Plugins['sheetPrinter'] = {
  async printExpressArray(sheets, times) {
    const { addExpressSheet } = await import('./expressSheets')
    // The number of copies may come as text; zero or anything unreadable counts as one.
    for (const sheet of sheets) addExpressSheet(sheet, Number(times) || 1)
    return undefined
  },
  printLabelArray: unknownAction,
  async printBRDQRcodeArray(setting, codes, times) {
    const { addQrCodeLabel } = await import('./labels')
    for (const code of codes) addQrCodeLabel(setting, code, Number(times) || 1)
    return undefined
  },
  readDeviceMac: async () => undefined,
  sendCmd: unknownAction,
}
