/*
 * Keeps scanned goods in a staged list until they move into the document. Codes arrive through
 * `useCodes`; `add` puts each on a trial list, which replaces `staged` only when neither the line
 * limit nor `refusalOfScans` objects. Both `confirm` and the dismiss guard wait for pending codes
 * before `addToOrder` hands the list to the store.
 */
import { computed, onScopeDispose, ref, type Ref, shallowRef, watch } from 'vue'
import { groupBy } from '@/foundation/core/collections/collections'
import { showChoice, useWindow } from '@/foundation/platform'
import type { LineDocument } from '../lineDocument'
import { isTaken } from '../refusals'
import { overLimitRefusal } from '../rules/limits'
import { sumsOf } from '../store/lineSums'
import {
  addAllScanned,
  projectedLines,
  refusalOfScans,
  type Scanned,
  stage,
} from '../rules/scanned'
import { type ScanRecord, useCodes } from './useCodes'

/** Time to take the label away, which the camera would read again and again. */
const REST_AFTER_READ_MS = 800

/** The back button gives neither answer, and the scans stay. */
const ANSWER = { drop: 1, add: 2 }

function useRestingCamera(isHandling: () => boolean) {
  const isResting = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined
  watch(isHandling, (handling) => {
    // A new code cancels the pending wake-up, or the camera would come back while that code is
    // still being handled.
    clearTimeout(timer)
    isResting.value = true
    if (!handling) timer = setTimeout(() => (isResting.value = false), REST_AFTER_READ_MS)
  })
  onScopeDispose(() => clearTimeout(timer))
  return isResting
}

/** Gathers scans in a list of their own, which enters the document when the user says so. */
export function useContinuousScan(
  order: LineDocument,
  staged: Ref<readonly Scanned[]>,
  close: () => void,
) {
  const { store } = order
  const lines = computed(() => staged.value.map(({ line }) => line))

  function add(scanned: Scanned) {
    const next = stage(staged.value, scanned, store.policy)
    const count = projectedLines(store, next).length
    // Past the limit, only a scan that lengthens the projected list is refused here. With a limit
    // of 50, going from 50 to 51 fails, while a scan that joins a line of an already longer list,
    // 51 to 51, goes on to the next check.
    if (count > store.policy.limitNum && count > projectedLines(store, staged.value).length) {
      return overLimitRefusal(store.policy)
    }
    const refusal = refusalOfScans(store, next, scanned.line.goodsSn)
    if (!refusal) staged.value = next
    return refusal
  }

  const history = shallowRef<readonly ScanRecord[]>([])
  const { take, isHandling, allHandled } = useCodes(order, {
    add,
    // Lets `useCodes` refuse a serial number that is staged but not yet in the store.
    waitingLines: () => lines.value,
    onRecord: (record) => (history.value = [record, ...history.value]),
  })

  function remove(...gone: Scanned[]) {
    // Compares references, so callers must pass the staged entries themselves, not copies.
    staged.value = staged.value.filter((scanned) => !gone.includes(scanned))
  }

  function addToOrder(): boolean {
    const { refused, refusal } = addAllScanned(store, staged.value)
    // Only refused scans stay, so another try does not add the accepted ones twice.
    staged.value = refused
    return isTaken(refusal)
  }

  async function confirm() {
    await allHandled()
    if (addToOrder()) close()
  }

  useWindow().beforeDismiss(async () => {
    // A code still being looked up may yet be staged, so the list is judged empty only afterwards.
    await allHandled()
    if (staged.value.length === 0) return true
    const answer = await showChoice('是否将已扫描商品加入单据?', ['取消', '加入单据'], {
      title: '',
    })
    return answer === ANSWER.add ? addToOrder() : answer === ANSWER.drop
  })

  return {
    /** The scans by SKU, the newest goods first. */
    goods: computed(() =>
      [...groupBy(staged.value, ({ line }) => line.goodsSn).values()].reverse(),
    ),
    sums: computed(() => sumsOf(lines.value, store.policy)),
    /** Every code that was read, the newest first. */
    history,
    isResting: useRestingCamera(() => isHandling.value),
    take,
    remove,
    confirm,
  }
}
