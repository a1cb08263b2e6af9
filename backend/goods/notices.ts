/*
 * Answers the notice query from a fixed table. The `noticeModel` asked for picks the entries and
 * is itself left out of the reply; a model that has none gives an empty list.
 */
import type { WarningNotice } from '@/domain/goods/types'
import { endpoint } from '../frame/area'
import { ok } from '../frame/replies'

const NOTICES: (WarningNotice & { noticeModel: number })[] = [
  { noticeModel: 1, noticeType: 'stockBelowLimit', noticeSwitch: 1 },
  { noticeModel: 1, noticeType: 'stockAboveLimit', noticeSwitch: 0 },
  { noticeModel: 2, noticeType: 'batchExpiring', noticeSwitch: 1 },
]

/** No screen changes them, so every shop has the same. */
export const noticeEndpoint = endpoint('/admin/inner/notice/queryNoticeList.ac', ({ input }) =>
  ok(
    NOTICES.filter((notice) => notice.noticeModel === input.number('noticeModel')).map(
      ({ noticeModel, ...notice }) => notice,
    ),
  ),
)
