import { nextTick } from 'vue'
import { showAlert, toastShow } from '@/foundation/platform'
import type { OrderLine } from '@/domain/lines/rules/types'
import { linesWithoutBatch } from '../rules/stockCheck'
import type { SavableDocument, SaveSteps } from './saveSteps'
import type { SavedDocument } from './types'
import type { Unsaved } from './useUnsaved'

interface Checked extends Pick<SavableDocument, 'store' | 'amounts'> {
  lines: Pick<SavableDocument['lines'], 'isScanning' | 'giveDefaultBatches'>
}

/** What a save must not change behind the user's back. */
interface Shown {
  amount?: number
  withoutBatch: readonly OrderLine[]
}

/** Settles what is still on its way, and runs the kind's checks, before anything is sent. */
export function useReadiness<Saved extends SavedDocument>(
  { store, lines, amounts }: Checked,
  unsaved: Pick<Unsaved, 'fingerprint'>,
  { prepare, checks }: Pick<SaveSteps<Saved>, 'prepare' | 'checks'>,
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
    isStillScanning,
    /** As she taps. */
    shown: (): Shown => ({ amount: amountDue(), withoutBatch: linesWithoutBatch(store.lines) }),
    /**
     * Nothing is sent at another amount than the one that the user saw when she tapped, and nothing
     * leaves from a batch that she has not seen.
     */
    async isReady(isDraft: boolean, { amount, withoutBatch }: Shown): Promise<boolean> {
      if (isStillScanning() || !((await prepare?.({ isDraft })) ?? true)) return false
      await lines.giveDefaultBatches?.()
      await nextTick()
      if (!isDraft && withoutBatch.some((line) => store.lineOf(line)?.batch)) {
        await showAlert('已选入最早批次，请核对后再提交')
        return false
      }
      const checked = unsaved.fingerprint.value
      const isSameAmount = amountDue() === amount
      if (isSameAmount && !(await passesChecks(isDraft))) return false
      if (isSameAmount && checked === unsaved.fingerprint.value) return !isStillScanning()
      await showAlert('单据金额有变化，请核对后再提交')
      return false
    },
  }
}
