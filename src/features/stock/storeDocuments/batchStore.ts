import { markBooksStale } from '@/domain/documents/staleMarks'
import { RIGHT_REFUSED } from '@/foundation/core/appContext'
import { isRefused, isRequestFailure } from '@/foundation/core/http'
import {
  checkRight,
  messageOf,
  showAlert,
  showChoice,
  showConfirm,
  toastShow,
  useSave,
  withSpinner,
} from '@/foundation/platform'
import { type StoreFailure, storeWholeDocuments } from './api'
import type { Door } from './doors'

export const BATCH_LIMIT = 100

export function showStoreFailures(heading: string, failures: readonly StoreFailure[]) {
  const rows = failures.map(({ orderSn, tipsMessage }) => `${orderSn}\n${tipsMessage}`)
  return showChoice([heading, ...rows].join('\n\n'), ['取消', '我知道了'])
}

/**
 * Gives the action that stores whole pending documents out or in, with its checks, its question and
 * its outcome. That answers whether a request went out, after which the list is to be read anew.
 */
export function useBatchStore(door: Door) {
  const { word, kind } = door
  const { run } = useSave()
  const tell = (message: string) => showAlert(message, { button: '我知道了' }).then(() => false)

  function report(failures: StoreFailure[], count: number) {
    if (failures.length === 0) return toastShow(`批量${word}成功`)
    const outcome = failures.length < count ? '成功' : '失败'
    void showStoreFailures(`批量${word}${outcome}，以下单据${word}失败`, failures)
  }

  return (pendingSns: string[], warning = '') =>
    run(async (ticket) => {
      if (!checkRight(kind.rights.edit, { toast: RIGHT_REFUSED })) return false
      if (pendingSns.length === 0) return tell(`请选择需要${word}的单据！`)
      if (pendingSns.length > BATCH_LIMIT) {
        return tell(`批量${word}单据数量不能大于${BATCH_LIMIT},请减少`)
      }
      if (!(await showConfirm(`确定批量${word}已勾选的单据？${warning}`))) return false
      try {
        report(await withSpinner(storeWholeDocuments(door, pendingSns, ticket)), pendingSns.length)
      } catch (error) {
        // What may have been stored all the same has not failed. The ticks stay for asking once more.
        if (!isRequestFailure(error) || error.kind === 'unknownOutcome') throw error
        toastShow(isRefused(error) ? messageOf(error) : `批量${word}失败,请重试`)
      }
      markBooksStale()
      return true
    })
}
