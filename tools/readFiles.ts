import { strFromU8, unzipSync } from 'fflate'
import { readSheet } from 'read-excel-file/node'
import { extractImages, extractText, getDocumentProxy, getResolvedPDFJS } from 'unpdf'

// Tests open exported files with other libraries than those that wrote them.

/** As it loads, before any setting can reach it, the reader advises a build that it does not ship. */
async function loadPdfReaderQuietly() {
  const { log } = console
  console.log = () => {}
  await getResolvedPDFJS().finally(() => (console.log = log))
}

let pdfReaderLoad: Promise<void> | undefined

export async function readPdf(bytes: Uint8Array) {
  await (pdfReaderLoad ??= loadPdfReaderQuietly())
  const pdf = await getDocumentProxy(new Uint8Array(bytes))
  const { text, totalPages } = await extractText(pdf)
  return { text: text.join('\n'), totalPages, pictures: await extractImages(pdf, 1) }
}

/** Rows and columns count from 0. */
export async function readSpreadsheet(bytes: Uint8Array) {
  const files = unzipSync(bytes)
  const textOf = (name: string) => strFromU8(files[name] ?? new Uint8Array())
  const anchors = /<xdr:col>(\d+)<.*?<xdr:row>(\d+)</gs
  return {
    rows: await readSheet(Buffer.from(bytes)),
    sheetXml: textOf('xl/worksheets/sheet1.xml'),
    pictureCells: [...textOf('xl/drawings/drawing1.xml').matchAll(anchors)].map(
      ([, column, row]) => ({ row: Number(row), column: Number(column) }),
    ),
  }
}
