/*
 * Ties together the page on which a count is edited: the count itself, the counting in a
 * sub-order, the scanner, the offline mode and the windows. A code runs from the scanner through
 * `takeCode` and `openWork` to the work of the open sub-order, and windows get the same functions,
 * so scans are counted alike in them. Steps that open a window go through `openAfterCodes`. On
 * mounting, kept work is restored first, then offline counting is offered, and last the goods to
 * begin with are entered.
 */
import { onMounted, shallowRef, watch } from 'vue'
import { pickStorehouse } from '@/domain/company/pickers/stores'
import type { LineBatch } from '@/domain/goods/types/batches'
import { getUserAccResource } from '@/foundation/core/appContext'
import { sleep } from '@/foundation/core/time/clock'
import {
  checkRight,
  defineWindow,
  reportFailure,
  showAlert,
  toastShow,
  useScreen,
  useWindowsAhead,
  withSpinner,
} from '@/foundation/platform'
import { useScanner } from '@/foundation/services'
import { isStillScanning } from '../../lines/isStillScanning'
import { enterQuantity } from '../../lines/quantityEntry'
import type { SubOrder } from '../types'
import { useNotCountedChoice } from '../notCounted/notCountedChoice'
import { useCountOverview } from './countOverview'
import { useEditedCount } from './editedCount'
import { offerKeptScans } from './keptScans'
import { moveBatches } from './moveCount'
import type { Opening } from './opening'
import { findGoods } from './scanning'
import { shareWork, type ShareWork } from './shareWork'
import { EMPTY_COUNT, useCounting } from './useCounting'
import { useLeaving } from './useLeaving'

const openOwnLines = defineWindow(() => import('./OwnLines.vue'))
const openShownLines = defineWindow(() => import('./ShownLines.vue'))
const openNotCounted = defineWindow(() => import('../notCounted/NotCounted.vue'))

/** On a poor line she begins without the last windows, which still load as she counts. */
const WINDOWS_PATIENCE_MS = 10_000

export function useCountEdit(opening: Opening) {
  const screen = useScreen()
  const count = useEditedCount(opening)
  const counting = useCounting(count)
  const { share, offline } = counting
  const loadWindows = useWindowsAhead()
  const notCountedChoice = useNotCountedChoice()
  const overview = useCountOverview(count, counting)

  /** Made once for each sub-order, as it keeps how she left the picker. */
  const work = shallowRef<ShareWork>()
  // Runs at once, because `openWork` reads `work` right after the sub-order opens; a later flush
  // could still give the work of the former one.
  watch(share, (opened) => (work.value = opened && shareWork(count, counting, opened)), {
    flush: 'sync',
  })
  /** What she counts adds to what the device has kept, so it waits until that is back. */
  let restoring = Promise.resolve(true)
  // Gives undefined when restoring failed or the sub-order did not open, and callers stop there.
  const openWork = async (subOrderId?: number) =>
    (await restoring) && (await counting.open(subOrderId)) ? work.value : undefined
  const takeCode = async (code: string, readAt?: number) =>
    (await openWork())?.takeCode(code, readAt)

  const scanner = useScanner(takeCode)
  const { leaveFreely, remove } = useLeaving(count, counting, () => isStillScanning(scanner))

  async function countIn(subOrderId?: number) {
    // Codes already read belong to the sub-order that was open, so they are dealt with before
    // another one may open.
    await scanner.allHandled()
    const opened = await openWork(subOrderId)
    if (!opened) return
    const saved = await scanner.openAfterCodes(() =>
      openOwnLines({ count, counting, work: opened }),
    )
    // A refresh asks the cloud, so it is left out offline, and also while changes are unsaved.
    if (!saved && !offline.isOn.value && !counting.isChanged()) await counting.refresh()
  }

  async function createSubOrder() {
    if (!counting.mayCount() || !(await counting.settle()) || counting.isChanged()) return
    const id = await counting.create()
    if (id !== undefined) await countIn(id)
  }

  async function openSubOrder(subOrder: SubOrder & { isOwn: boolean }) {
    if (subOrder.isOwn) return countIn(subOrder.id)
    await scanner.openAfterCodes(() => openShownLines({ count, subOrder }))
    if (!offline.isOn.value) await counting.refresh()
  }

  /** A refusal may mean that a colleague has saved meanwhile, so the user is shown what is there now. */
  const commit = (reloadLines: () => unknown) =>
    counting.commit(
      () => counting.refreshWhole().catch(reportFailure).then(reloadLines),
      (orderNo) => {
        leaveFreely()
        return screen.replace('eventmenu.storeDetail', { orderNo })
      },
    )

  /** The commit would refuse what she has not seen in the whole, her own too. */
  async function countInWhole(code: string, readAt: number) {
    // A code read while the commit is under way is turned down with a message, so she knows that
    // it is not in the count.
    if (counting.isCommitting.value) return showAlert(`正在提交盘点，${code} 没有计入`)
    if (!(await takeCode(code, readAt))) return
    await counting.passGate()
    await counting.refreshWhole()
  }

  async function showWhole() {
    const toast = '您没有盘点单的盘点权限，请联系贵公司负责人授权'
    if (!checkRight('storeOrderConfirm', { toast }) || isStillScanning(scanner)) return
    await withSpinner(counting.passGate())
    await counting.tellOfOtherPhones()
    await withSpinner(counting.refreshWhole())
    // Tested after the refresh, so that what colleagues have counted keeps the count from passing
    // for empty.
    if (counting.isEmpty()) return showAlert(EMPTY_COUNT)
    await scanner.openAfterCodes(() =>
      openShownLines({
        count,
        commit,
        isCommitting: counting.isCommitting,
        takeCode: getUserAccResource('storeOrderEdit') ? countInWhole : undefined,
      }),
    )
  }

  const save = async () => !isStillScanning(scanner) && counting.mayCount() && counting.save()

  async function showNotCounted() {
    if (!counting.mayCount()) return
    await withSpinner(counting.passGate())
    const isAllCounted = await scanner.openAfterCodes(() =>
      openNotCounted({ count, counting, choice: notCountedChoice, openWork, takeCode }),
    )
    // The choice outlives the window and is dropped once nothing is left to count.
    if (isAllCounted) notCountedChoice.clear()
  }

  // Handed to each move, and kept outside it so that choices made in one that failed are there for
  // the next.
  const chosenBatches = new Map<string, LineBatch>()
  async function chooseStorehouse() {
    if (!counting.mayCount()) return
    const chosen = await pickStorehouse({ selectedId: count.storehouseId.value })
    if (!chosen || chosen.id === count.storehouseId.value) return
    await scanner.allHandled()
    // Without lines of her own there is nothing to move, so no sub-order is opened and only the
    // warehouse changes.
    const hasOwnLines = !counting.isEmpty() && count.subOrders.value.some(count.isOwn)
    const opened = hasOwnLines ? await counting.open() : undefined
    const former = count.storehouseId.value
    // Whatever lines are sent again are those of the new warehouse.
    count.storehouseId.value = chosen.id
    try {
      if (opened) await withSpinner(moveBatches(opened, chosen.id, chosenBatches))
    } catch (error) {
      // Puts the former warehouse back, as the move did not succeed, and throws on, which also
      // skips the reload below.
      count.storehouseId.value = former
      throw error
    }
    await count.notCounted.reload()
  }

  async function prepareOffline() {
    await scanner.allHandled()
    const opened = await counting.open()
    // Stops waiting after ten seconds, while the windows go on loading. The lines have no such
    // limit, as `loadAll` is awaited in full.
    const windowsLoaded = Promise.race([loadWindows(), sleep(WINDOWS_PATIENCE_MS)])
    if (opened) await withSpinner(Promise.all([opened.loadAll(), windowsLoaded]))
    return opened
  }

  async function beginWith(goodsSn: string) {
    const opened = await openWork()
    if (!opened) return
    if (await withSpinner(findGoods(opened.share, goodsSn))) {
      await enterQuantity(opened.document, goodsSn)
    }
    // Opens her lines whether or not the goods were found.
    await countIn()
  }

  onMounted(async () => {
    // A viewer gets neither the restoring nor the offline offer nor the first goods.
    if (count.isViewOnly) return toastShow('您只有此单据的查看权限！')
    // Set before the first `await`, so a code read from here on waits in `openWork` until the kept
    // work is back.
    restoring = counting
      .resume()
      .then(() => offerKeptScans(opening, count, counting, screen.isAlive))
    if (!(await restoring)) {
      leaveFreely()
      return screen.back()
    }
    await offline.offer(prepareOffline)
    if (opening.firstGoodsSn) await beginWith(opening.firstGoodsSn)
  })

  return {
    count,
    counting,
    overview,
    countIn,
    createSubOrder,
    openSubOrder,
    showWhole,
    save,
    showNotCounted,
    chooseStorehouse,
    remove,
  }
}
