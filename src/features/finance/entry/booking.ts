import { getAccountBalances } from '@/domain/accounts/managementApi'
import { RIGHT_REFUSED } from '@/foundation/core/appContext'
import { checkRight, showAlert, toastShow, useLoad, withSpinner } from '@/foundation/platform'
import type { AttachedPicture, StoredPictures } from '@/foundation/services/attachments/types'
import type { Problem } from '../rules/entries'

export const mayBook = () => checkRight('financeManChargeEdit', { alert: `${RIGHT_REFUSED}!` })

/** Tells the problem, if there is one, and whether the save may go on. */
export function passes(problem: Problem | undefined): boolean {
  if (!problem) return true
  if ('toast' in problem) toastShow(problem.toast)
  else void showAlert(problem.alert)
  return false
}

/** What the accounts hold. A balance is missing while it is not known. */
export function useBalances() {
  const { data, reload } = useLoad(getAccountBalances)
  return { of: (account?: { id: number }) => account && data.value?.(account.id), reload }
}

/** Attaches a new record's pictures and says how the save went. The record stands in any case. */
export async function finishBooking(
  businessSn: string | undefined,
  pictures: readonly AttachedPicture[],
  storedPictures: (businessSn: string) => StoredPictures,
  doneText: string,
): Promise<void> {
  const imgIds = pictures.map(({ imgId }) => imgId)
  const attach = (number: string) =>
    withSpinner(storedPictures(number).attach(imgIds)).then(
      () => true,
      () => false,
    )
  const isWhole = imgIds.length === 0 || (!!businessSn && (await attach(businessSn)))
  if (isWhole) toastShow(doneText, { duration: 'short' })
  // Told of the failure alone, she would book the money again.
  else toastShow(`${doneText}，但上传图片失败！`)
}
