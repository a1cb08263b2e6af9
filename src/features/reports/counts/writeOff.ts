/*
 * Writes off a count by putting a marked text before its remark. `text` offers this only while the
 * mark is absent; `run` asks for the text, saves the joined remark with the row's lock version,
 * and then changes the row, which ends the offer.
 */
import type { RowAction } from '@/domain/reporting/report'
import {
  accepted,
  diraServices,
  type Envelope,
  hasStatusCode,
  StatusCode,
} from '@/foundation/core/http'
import { showAlert, showPrompt, withSpinner } from '@/foundation/platform'
import type { CountRow } from './types'

/** A count is written off once its remark begins so. Nothing here takes that back. */
const WRITTEN_OFF = '核销：'

export const writtenOffRemark = (typed: string, remark?: string | null) =>
  `${WRITTEN_OFF}${typed}${remark ? `/${remark}` : ''}`

async function saveRemark({ orderNo, optimisticLockVersion }: CountRow, remark: string) {
  const path = '/admin/inner/report/store/updateStoreOrderRemark.ac'
  const body = { orderNo, remark, optimisticLockVersion }
  accepted(await diraServices.post<Envelope>(path, body, { ignoreError: true }))
}

export const writeOff: RowAction<CountRow> = {
  text: ({ orderNo, remark }) => (orderNo && !remark?.startsWith(WRITTEN_OFF) ? '核销' : undefined),
  async run(row, { change, reload }) {
    const typed = await showPrompt('核销备注', {
      placeholder: '可输入60个字',
      maxlength: 60,
      buttons: ['取消', '确认'],
      check: (text) => (text ? undefined : '核销备注不能为空！'),
    })
    // Without a typed text nothing is sent and the row stays as it is.
    if (typed === undefined) return
    const remark = writtenOffRemark(typed, row.remark)
    try {
      await withSpinner(saveRemark(row, remark))
      change({ remark })
    } catch (error) {
      // Only a count that was changed meanwhile is handled here; other failures go on to the
      // caller.
      if (!hasStatusCode(error, StatusCode.changedMeanwhile)) throw error
      // An answer that was lost may have stored it all the same.
      const now = await withSpinner(reload())
      // If the reloaded row holds exactly this remark, it counts as saved and no alert is shown.
      if (now?.remark !== remark) {
        await showAlert('该盘点单刚被其他人修改过，核销备注没有保存。请核对后再核销。')
      }
    }
  },
}
