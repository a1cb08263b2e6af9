/*
 * Exports the members of a crowd that match a query as a spreadsheet. exportNameOrder checks the
 * right, asks for the count and refuses empty or oversized lists before fetchWorkbook collects the
 * pieces page by page. The result is saved first and then offered for sharing.
 */
import { RequestError } from '@/foundation/core/http'
import { forEachPage } from '@/foundation/core/http/allPages'
import { DATE_MINUTE, dateFormat } from '@/foundation/core/time/dates'
import { checkRight, showChoice, toastShow, whileHere } from '@/foundation/platform'
import { saveFile } from '@/foundation/services'
import { shareFile } from '@/foundation/services/export/handOver'
import { withProgress } from '@/foundation/services/progress/progress'
import { exportPiece, getMembers } from '../api'
import type { MemberQuery } from '../types'

const PIECE_SIZE = 1000
const MOST_MEMBERS = 20_000
const PAUSE_MS = 500
const XLSX = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'

async function fetchWorkbook(query: MemberQuery, count: number): Promise<Blob> {
  // 2500 members make 3 pieces, the last one half full; the limit of 20,000 keeps it to 20 at
  // most.
  const total = Math.ceil(count / PIECE_SIZE)
  const pieces: ArrayBuffer[] = []
  await withProgress('正在导出表格，请等待...', (report) =>
    forEachPage(
      async (page) => ({ piece: await exportPiece(query, page, PIECE_SIZE), total }),
      ({ piece }, page) => {
        // Keep the pieces in page order: joining takes the header from the first one and appends
        // the rows of the rest.
        pieces.push(piece)
        report(page / total)
      },
      { pause: PAUSE_MS },
    ),
  )
  // A single piece is the file, as the back end wrote it.
  if (pieces.length === 1) return new Blob(pieces, { type: XLSX })
  // Reached only with several pieces, so a small export does not load the spreadsheet code.
  const { joinWorkbooks } = await import('./joinWorkbooks')
  return joinWorkbooks(pieces)
}

/** Saves the members that match the search as one spreadsheet, and offers to share it. */
export async function exportNameOrder(crowdName: string, query: MemberQuery) {
  const refusal = { alert: '无导出名单权限，请联系贵公司负责人授权' }
  if (!checkRight('marketingcenterExport', refusal)) return
  // The list's own count may still be on its way, or that of another search.
  const { records, total } = await whileHere(getMembers(query, 1, 1))
  // The number of matches on all pages is preferred, and the page's total stands in when it was
  // not sent.
  const count = records ?? total
  if (!count) return toastShow('当前没有客户名单，请更改查询后再导出')
  if (count > MOST_MEMBERS) {
    return toastShow('最多支持批量导出20000位客户，请筛选数据后再尝试')
  }
  // Request errors keep their own message. Anything else, such as a piece that cannot be read
  // while joining, is turned into one with a general text.
  const workbook = await fetchWorkbook(query, count).catch((error) => {
    if (error instanceof RequestError) throw error
    throw new RequestError('badReply', { message: '导出表格失败！' })
  })
  const name = `${crowdName}_${dateFormat(Date.now(), DATE_MINUTE)}.xlsx`
  const file = await saveFile(name, workbook)
  toastShow('导出表格成功！')
  const text = '已成功下载excel，可选择不同的方式进行分享'
  if (await showChoice(text, ['前往分享'], { title: '成功下载excel' })) await shareFile(file)
}
