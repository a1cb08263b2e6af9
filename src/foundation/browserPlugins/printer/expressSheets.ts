/*
 * Puts a waybill on the paper tray, either from ready elements or from CPCL commands.
 */
import { h } from 'vue'
import { PluginError } from '@/foundation/plugins'
import { type ExpressSheet, sheetElements } from '@/foundation/plugins/printData'
import { readCpcl } from './cpcl'
import DrawnWaybill from './DrawnWaybill.vue'
import { addPaper, addSheets } from './tray'

export function addExpressSheet(sheet: ExpressSheet, copies: number): void {
  if ('content' in sheet) return addSheets(sheetElements(sheet), copies)
  const label = readCpcl(sheet.CPCL)
  // Unreadable commands are refused before the tray is touched, so no empty paper appears.
  if (!label) throw new PluginError('模拟打印机不认识这些指令')
  addPaper(() => h(DrawnWaybill, { label }), copies)
}
