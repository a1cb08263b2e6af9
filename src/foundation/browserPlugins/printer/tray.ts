import { type FunctionalComponent, h, shallowReactive } from 'vue'
import { openDialog } from '@/foundation/platform'
import type { PrintElement } from '@/foundation/plugins/printData'
import PrintedPaper from '@/foundation/widgets/paper/PrintedPaper.vue'
import PaperTray from './PaperTray.vue'

let sheets: FunctionalComponent[] | undefined

/** The paper gathers until the user takes it, whichever screen she has come to by then. */
export function addPaper(draw: FunctionalComponent, copies: number): void {
  if (!sheets) {
    sheets = shallowReactive([])
    void openDialog(PaperTray, { sheets }).then(() => (sheets = undefined))
  }
  sheets.push(...Array.from({ length: copies }, () => draw))
}

export const addSheets = (elements: PrintElement[], copies: number) =>
  addPaper(() => h(PrintedPaper, { elements }), copies)
