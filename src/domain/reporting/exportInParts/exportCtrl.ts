import { reactive } from 'vue'
import { type ExportPart, exportParts, workbookName } from '../rules/exportParts'
import { shareSheet, type Sheet } from '../shareSheet'

export interface ExportInParts {
  /** How many rows the search has found. */
  exportCount: number
  /** Rows in a part. */
  maxExportCount?: number
  /** False offers the parts only, and no workbook of all rows. */
  isShowDownloadBtn?: boolean
  /** Fetches one page of the search. */
  build(page: number, pageSize: number): Promise<Sheet>
}

export function useExportInParts({ exportCount, maxExportCount = 1000, build }: ExportInParts) {
  const parts = exportParts(exportCount, maxExportCount)
  const running = reactive(new Set<number | 'all'>())

  /** Without a part, all of them in one workbook, fetched in turn. */
  async function exportRows(part?: ExportPart) {
    const mark = part?.page ?? 'all'
    if (running.has(mark)) return
    running.add(mark)
    try {
      const sheets: Sheet[] = []
      for (const { page } of part ? [part] : parts) sheets.push(await build(page, maxExportCount))
      const { fileName = '', columns = [] } = sheets.at(-1) ?? {}
      const rows = sheets.flatMap((sheet) => sheet.rows)
      await shareSheet({ fileName: workbookName(fileName, part), columns, rows })
    } finally {
      running.delete(mark)
    }
  }

  return { parts, running, exportRows }
}
