import type { ReportColumn } from '@/foundation/core/export/reportSheet'
import type { TableRow } from '@/foundation/core/export/types'
import { toastShow } from '@/foundation/platform'
import { shareWeChatExportTable } from '@/foundation/services/export/exportFiles'

/** The rows of a list or report, ready to be written. */
export interface Sheet {
  fileName: string
  columns: ReportColumn[]
  rows: TableRow[]
}

/** `fileName` has its extension here. */
export async function shareSheet({ fileName, columns, rows }: Sheet): Promise<void> {
  if (await shareWeChatExportTable({ fileName }, columns, rows)) toastShow('分享成功')
}
