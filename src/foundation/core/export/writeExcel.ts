import writeXlsxFile from 'write-excel-file/universal'
import {
  getOrderOfSiblings,
  insertElementMarkupAccordingToOrderOfSiblings as insertInOrder,
} from 'write-excel-file/utility'
import type { Sheet } from './sheet'

// Import this module on demand: it brings the spreadsheet writer along.

const SHEET_FILE = 'xl/worksheets/sheet{id}.xml'

/** In characters. A wider table would come out too small to read on upright A4. */
const UPRIGHT_WIDTH = 110

/** One page wide, and as many pages long as it takes. The writer has no option for that. */
function fitToPage(xml: string, { columns }: Sheet): string {
  const width = columns.reduce((sum, column) => sum + column.width, 0)
  const orientation = width > UPRIGHT_WIDTH ? 'landscape' : 'portrait'
  const order = getOrderOfSiblings(SHEET_FILE, 'worksheet') ?? []
  return [
    '<sheetPr><pageSetUpPr fitToPage="1"/></sheetPr>',
    `<pageSetup paperSize="9" orientation="${orientation}" fitToWidth="1" fitToHeight="0"/>`,
  ].reduce((whole, element) => insertInOrder(whole, element, order, 'worksheet'), xml)
}

export function writeExcel(sheet: Sheet): Promise<Blob> {
  const transform = (xml: string) => fitToPage(xml, sheet)
  const features = [{ files: { transform: { [SHEET_FILE]: { transform } } } }]
  return writeXlsxFile([sheet], { features }).toBlob()
}
