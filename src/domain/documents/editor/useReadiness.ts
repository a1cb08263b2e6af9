import { nextTick } from 'vue'
import { showAlert, toastShow } from '@/foundation/platform'
import type { SavableDocument, SaveSteps } from './saveSteps'
import type { SavedDocument } from './types'
import type { Unsaved } from './useUnsaved'

/** Settles what is still on its way, and runs the kind's checks, before anything is sent. */
export function useReadiness<Saved extends SavedDocument>(
  { lines, amounts }: SavableDocument,
  unsaved: Unsaved,
  { prepare, checks }: SaveSteps<Saved>,
) {
  const amountDue = () => amounts?.totalInvoiceAmount.value

  function isStillScanning(): boolean {
    if (lines.isScanning.value) toastShow('正在查找扫到的商品，请稍候再提交')
    return lines.isScanning.value
  }

  async function passesChecks(isDraft: boolean): Promise<boolean> {
    for (const check of checks) {
      if (!(await check({ isDraft }))) return false
    }
    return true
  }

  return {
    amountDue,
    isStillScanning,
    /** Nothing is sent at another amount than the one that the user saw when she tapped. */
    async isReady(isDraft: boolean, shownAmount?: number): Promise<boolean> {
      if (isStillScanning() || !((await prepare?.()) ?? true)) return false
      await lines.giveDefaultBatches?.()
      await nextTick()
      const checked = unsaved.fingerprint.value
      const isSameAmount = amountDue() === shownAmount
      if (isSameAmount && !(await passesChecks(isDraft))) return false
      if (isSameAmount && checked === unsaved.fingerprint.value) return !isStillScanning()
      await showAlert('单据金额有变化，请核对后再提交')
      return false
    },
  }
}
