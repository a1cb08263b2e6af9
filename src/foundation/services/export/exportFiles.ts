import { isSwitchedOn } from '@/foundation/core/commonDataInterface/configValue'
import { loadAllImages } from '@/foundation/core/export/loadPictures'
import {
  type UsualPictureScale,
  getCompressPictureUrl,
  getScaleValue,
  getThumbnailUrl,
  rowsWithPictureColumn,
  securedUrl,
} from '@/foundation/core/export/pictureScale'
import {
  layOutReport,
  type ReportColumn,
  type ReportOptions,
} from '@/foundation/core/export/reportSheet'
import { layOutSections } from '@/foundation/core/export/sectionSheet'
import type { Sheet } from '@/foundation/core/export/sheet'
import type { Generation, Pictures, Section, TableRow } from '@/foundation/core/export/types'
import { nextPaint, openDialog } from '@/foundation/platform'
import { saveFile } from '../files'
import { withProgress } from '../progress/progress'
import { SOCIALSHARINGTYPE } from '../sharing/share'
import { NO_EXCEL_VIEWER, NO_PDF_VIEWER, shareFile, tellWhereSaved, viewFile } from './handOver'
import SelectImageScale from './SelectImageScale.vue'

// Each export shows its own progress. It answers whether the user has her file: not when she has
// cancelled, or sharing has failed. A file that cannot be written or saved throws.

interface FileExport {
  /** Without its extension. */
  fileName: string
  sections: Section[]
  isShare: boolean
  /** The key of a picture scale. Without one, the company's usual scale holds. */
  imageScale?: string
  imageScaleChangeFn?: (scale: string) => void
  notSelectScale?: boolean
  /** The company's setting `scaleImage`. */
  usualScale?: UsualPictureScale
}

export interface ExcelExport extends FileExport {
  generation: Generation
  /** The first generation shares to WeChat unless this is set. */
  notWechatShare?: boolean
}

const PROGRESS_TEXT = '导出数据处理中'
const [PICTURES_FROM, PICTURES_SHARE] = [0.1, 0.8]

const loadExcelWriter = () => import('@/foundation/core/export/writeExcel')
const loadPdfWriter = () => import('@/foundation/core/export/writePdf')

type ScaleChoice = Pick<
  FileExport,
  'imageScale' | 'imageScaleChangeFn' | 'notSelectScale' | 'usualScale'
>

/** The percentage at which pictures are fetched, or nothing when the user has cancelled. */
export async function choosePictureScale(
  hasPictures: boolean,
  { imageScale, imageScaleChangeFn, notSelectScale, usualScale = {} }: ScaleChoice,
) {
  const { enable, isSelectScale = '1' } = usualScale
  const scale = imageScale || String(isSelectScale)
  if (!isSwitchedOn(enable) || notSelectScale || !hasPictures) return getScaleValue(scale)
  const chosen = await openDialog(SelectImageScale, { scale, imageScaleChangeFn })
  return chosen === undefined ? undefined : getScaleValue(chosen)
}

const settleScale = ({ sections, ...choice }: FileExport) =>
  choosePictureScale(
    rowsWithPictureColumn(sections).some((row) => row.imgUrl || row.spuImgUrl),
    choice,
  )

async function gatherPictures(
  rows: TableRow[],
  addressOf: (url: string) => string,
  report: (fraction: number) => void,
) {
  report(PICTURES_FROM)
  const pictures = await loadAllImages(rows, addressOf, (fraction) =>
    report(PICTURES_FROM + fraction * PICTURES_SHARE),
  )
  report(PICTURES_FROM + PICTURES_SHARE)
  // Writing holds the thread, so the progress is drawn first.
  await nextPaint()
  return pictures
}

export async function exportExcelTableByImgeScale(request: ExcelExport): Promise<boolean> {
  const { fileName, sections, isShare, generation, notWechatShare } = request
  const percentage = await settleScale(request)
  if (!percentage) return false
  const isFirst = generation === 'first'
  const addressOf = (url: string) =>
    (!isFirst && getThumbnailUrl(url)) || getCompressPictureUrl(url, percentage)

  const file = await withProgress(PROGRESS_TEXT, async (report) => {
    const { writeExcel } = await loadExcelWriter()
    const pictures = await gatherPictures(rowsWithPictureColumn(sections), addressOf, report)
    const content = await writeExcel(layOutSections(sections, pictures, generation))
    return saveFile(`${fileName}.xlsx`, content)
  })

  const target = isFirst && !notWechatShare ? SOCIALSHARINGTYPE.WeChat : undefined
  if (isShare) return shareFile(file, target)
  if (isFirst) tellWhereSaved(file)
  else await viewFile(file, NO_EXCEL_VIEWER)
  return true
}

interface SheetExport {
  /** Without its extension. */
  fileName: string
  isShare: boolean
  /** What `choosePictureScale` has answered. */
  scale: string
  /** Loads what the sheet shows, while the progress is shown already. */
  load(): Promise<{ pictureRows: TableRow[]; layOut(pictures: Pictures): Sheet }>
}

/** Writes a sheet that has a layout of its own, and keeps it or sends it to WeChat. */
export async function exportSheet({ fileName, isShare, scale, load }: SheetExport) {
  const file = await withProgress(PROGRESS_TEXT, async (report) => {
    const [{ writeExcel }, { pictureRows, layOut }] = await Promise.all([loadExcelWriter(), load()])
    const addressOf = (url: string) => getCompressPictureUrl(url, scale)
    const content = await writeExcel(layOut(await gatherPictures(pictureRows, addressOf, report)))
    return saveFile(`${fileName}.xlsx`, content)
  })
  if (isShare) return shareFile(file, SOCIALSHARINGTYPE.WeChat)
  tellWhereSaved(file)
  return true
}

export async function exportPdfByImgeScale(request: FileExport): Promise<boolean> {
  const { fileName, sections, isShare } = request
  const percentage = await settleScale(request)
  if (!percentage) return false
  const addressOf = (url: string) => getCompressPictureUrl(securedUrl(url), percentage)

  const content = await withProgress(PROGRESS_TEXT, async (report) => {
    const { setCustomFonts, writePdf } = await loadPdfWriter()
    await setCustomFonts(sections)
    const pictures = await gatherPictures(rowsWithPictureColumn(sections), addressOf, report)
    return writePdf(sections, pictures)
  })
  return handOverPdf(`${fileName}.pdf`, content, isShare)
}

/** Saves a PDF under its whole name, and shares or shows it. */
export async function handOverPdf(name: string, content: Blob, isShare: boolean) {
  const file = await saveFile(name, content)
  if (isShare) return shareFile(file)
  await viewFile(file, NO_PDF_VIEWER)
  return true
}

/** Writes a report's rows as one table, and sends the file to WeChat. */
export async function shareWeChatExportTable(
  options: ReportOptions,
  columns: ReportColumn[],
  rows: TableRow[],
): Promise<boolean> {
  const pictureRows = columns
    .filter(({ type }) => type === 'image')
    .flatMap(({ val }) => rows.map((row) => ({ imgUrl: row[val] })))
  const file = await withProgress(PROGRESS_TEXT, async (report) => {
    const { writeExcel } = await loadExcelWriter()
    const pictures = await gatherPictures(pictureRows, (url) => url, report)
    const content = await writeExcel(layOutReport(options, columns, rows, pictures))
    return saveFile(options.fileName, content)
  })
  return shareFile(file, SOCIALSHARINGTYPE.WeChat)
}
