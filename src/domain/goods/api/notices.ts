import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import type { WarningNotice } from '../types'

async function getNoticeList(noticeModel: 1 | 2) {
  const reply = await diraServices.postEncode<Envelope<WarningNotice[]>>(
    '/admin/inner/notice/queryNoticeList.ac',
    { noticeModel },
    { ignoreError: true },
  )
  return accepted(reply) ?? []
}

/** The notices by which the company is told of warnings, whether they are switched on or not. */
export async function getAllNoticelist() {
  return (await Promise.all([getNoticeList(1), getNoticeList(2)])).flat()
}
