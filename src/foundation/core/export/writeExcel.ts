import writeXlsxFile from 'write-excel-file/universal'
import type { Sheet } from './sheet'

// Import this module on demand: it brings the spreadsheet writer along.

export const writeExcel = (sheet: Sheet): Promise<Blob> => writeXlsxFile([sheet]).toBlob()
