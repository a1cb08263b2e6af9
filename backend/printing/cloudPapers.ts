/*
 * Shows the latest printed cloud jobs as pieces of paper in a web page. The stored commands of a
 * job decide its look: labels are drawn as SVG, mark by mark, other commands become lines of text,
 * and what cannot be parsed is shown raw. The `html` templates escape the texts put into them,
 * while markup from a nested `html` goes in unchanged.
 */
import { html } from 'hono/html'
import { TASK_STATUS } from '@/domain/printing/tasks/taskRules'
import { OrderType } from '@/foundation/core/constants/orderType'
import { parseJson } from '@/foundation/core/text/texts'
import type { LabelMark, PlacedLabel } from '@/foundation/plugins/labelData'
import { barsOf } from '@/foundation/widgets/paper/bars'
import { markTransform, READABLE_LINE, textPlace } from '@/foundation/widgets/paper/labelShapes'
import { qrCode } from '../files/qrCode'
import type { OutsideSection } from '../frame/area'
import type { Commands } from './prints'

/**
 * Draws from the mark's own corner at 0, 0. The group around it in `drawLabel` moves it to its
 * place.
 */
function drawMark(mark: LabelMark) {
  const { width, height } = mark
  if (mark.kind === 'image')
    return html`<image href="${mark.src}" width="${width}" height="${height}" />`
  if (mark.kind === 'text') {
    const { x, y } = textPlace(mark)
    return html`<text x="${x}" y="${y}" font-size="${mark.fontSize}" text-anchor="${mark.anchor}"
      >${mark.text}</text
    >`
  }
  if (mark.kind === 'qrcode') {
    const { path, size } = qrCode(mark.text, 2)
    // The path is `size` units wide, so this factor makes it as wide as the mark: 25 units at
    // width 50 are doubled.
    return html`<path d="${path}" transform="scale(${width / size})" />`
  }
  // Gives nothing for a text that this type of barcode cannot hold. The message then stands in
  // place of the figures, even where the mark is not readable.
  const bars = barsOf(mark.text, mark.type)
  const figures = bars ? mark.isReadable && mark.text : `无法生成条码 ${mark.text}`
  // The bars leave `READABLE_LINE` free at the bottom for the figures. Across, 95 modules at width
  // 190 are drawn 2 wide each.
  return html`${bars && html`<path d="${bars.path}" transform="scale(${width / bars.modules} ${height - READABLE_LINE})" />`}
    <text x="${width / 2}" y="${height - 1}" font-size="9" text-anchor="middle"
      >${figures || ''}</text
    >`
}

/**
 * Marks keep the label's own units through the `viewBox`; only the outer width is enlarged, so 100
 * is shown as 150.
 */
const drawLabel = ({ width, height, marks }: PlacedLabel) =>
  html`<svg
    width="${width * 1.5}"
    viewBox="0 0 ${width} ${height}"
    style="margin: 4px; max-width: 100%; outline: 1px solid #bbb"
  >
    ${marks.map((mark) => html`<g transform="${markTransform(mark)}">${drawMark(mark)}</g>`)}
  </svg>`

/** Commands that are no JSON, such as a waybill's, show as they are. */
function drawPaper(cmdContent: string) {
  const commands = parseJson(cmdContent) as Commands | undefined
  // Labels come as an object with `labels`, everything else as a list of commands, so this must be
  // settled before `map`.
  if (commands && 'labels' in commands) return commands.labels.map(drawLabel)
  // An array as `text` stands for a QR code, whose contents are written out after a tag instead of
  // being drawn.
  const texts = commands?.map(({ text }) =>
    Array.isArray(text) ? `[二维码] ${text.join(' ')}\n` : text,
  )
  return html`<pre style="overflow: auto; font-size: 12px">${texts?.join('') ?? cmdContent}</pre>`
}

interface Job {
  printerName: string
  orderType: number
  orderSn: string
  cmdContent: string
}

export const cloudPaperSection: OutsideSection = {
  id: 'cloudPrinters',
  title: '云打印机',
  render({ db }) {
    // Waiting and failed jobs have given no paper and are left out. The highest ids are the latest
    // jobs.
    const sql = 'SELECT * FROM cloudPrintJobs WHERE status = ? ORDER BY id DESC LIMIT 10'
    const papers = db
      .all<Job>(sql, TASK_STATUS.printed)
      .map(
        ({ printerName, orderType, orderSn, cmdContent }) =>
          html`<li>
            <small>${printerName} · ${OrderType.typeName[orderType]} ${orderSn}</small
            >${drawPaper(cmdContent)}
          </li>`,
      )
    return html`<small>云打印机最近打出的纸。新增云打印机时，校验码是制造编号的后4位。</small>
      <ul>
        ${papers}
      </ul>`
  },
}
