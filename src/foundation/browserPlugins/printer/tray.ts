import { shallowReactive } from 'vue'
import { openDialog } from '@/foundation/platform'
import type { PrintElement } from '@/foundation/plugins/printData'
import PaperTray from './PaperTray.vue'

let sheets: PrintElement[][] | undefined

/** The paper gathers until the user takes it, whichever screen she has come to by then. */
export function addSheets(elements: PrintElement[], copies: number): void {
  if (!sheets) {
    sheets = shallowReactive([])
    void openDialog(PaperTray, { sheets }).then(() => (sheets = undefined))
  }
  sheets.push(...Array.from({ length: copies }, () => elements))
}
