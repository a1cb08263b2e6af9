import { device } from '@/foundation/core/device'
import { isRequestFailure } from '@/foundation/core/http'
import {
  confirmLeaving,
  markStale,
  showAlert,
  showConfirm,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { deleteCount } from '../api'
import { dropScans } from '../offline/scanBuffer'
import type { EditedCount } from './editedCount'
import { CANCEL_OR_CONFIRM, type Counting } from './useCounting'

/** Leaving the editor, and ending the count. */
export function useLeaving(count: EditedCount, counting: Counting, isStillScanning: () => boolean) {
  const { beforeLeave, back } = useScreen()
  const { run } = useSave()
  const isHeaderSaved = () => !count.hasChanged('storehouseId') && !count.hasChanged('remark')
  const mayLeaveHeader = async () => isHeaderSaved() || confirmLeaving('草稿单未保存，确认要退出?')

  async function leaveNew() {
    const isEmpty = counting.isEmpty()
    const mayLeave = isEmpty ? mayLeaveHeader() : confirmLeaving('单据还没有保存，确认要退出盘点？')
    if (!(await mayLeave)) return false
    // No list shows such a count, so one that stays behind does no harm.
    if (isEmpty || !device.isPhone) deleteCount(count.orderNo).catch(() => undefined)
    return true
  }

  async function leaveSaved() {
    if (counting.isChanged()) {
      if (!(await counting.settle())) return false
      // Neither saved nor given up: there is no network. Her scans stay on the device.
      if (counting.isChanged()) return confirmLeaving('草稿单未保存，确认要退出?', !isHeaderSaved())
    }
    // Nothing is given up here: what she has not changed may be her other device's unsaved work.
    return mayLeaveHeader()
  }

  const leaveFreely = beforeLeave(
    () => !isStillScanning() && (count.isNew.value ? leaveNew() : leaveSaved()),
  )

  const remove = () =>
    run(async (ticket) => {
      const question = '您确认要删除该盘点单?'
      if (!(await showConfirm(question, { ...CANCEL_OR_CONFIRM, danger: true }))) return
      markStale('documents')
      try {
        await withSpinner(deleteCount(count.orderNo, ticket))
      } catch (error) {
        if (!isRequestFailure(error)) throw error
        return showAlert(error.message, { title: '删除失败' })
      }
      leaveFreely()
      dropScans(count.orderNo).catch(() => undefined)
      await showAlert('删除成功')
      await back()
    })

  return { leaveFreely, remove }
}
