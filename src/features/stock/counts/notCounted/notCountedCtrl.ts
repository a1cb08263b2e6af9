/*
 * Drives the window that lists goods not yet counted and lets the user count them by scan, singly
 * or many at once. Quantities for scanned, single and ticked goods go through the tally of the
 * opened share, and such goods leave the list at once instead of waiting for a reload. Counting
 * all that match is left to the cloud, after the tally has been flushed. Scans and bulk entry run
 * through one queue, so neither works on goods while the other is changing them.
 */
import { computed, nextTick, ref } from 'vue'
import { setting } from '@/domain/company/settings'
import type { SaveTicket } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { showAlert, toastShow, useSave, useWindow, withSpinner } from '@/foundation/platform'
import { useScanner } from '@/foundation/services'
import { openKeyBoard, usePagedList, useSelection } from '@/foundation/widgets'
import { pickGoodsBatch } from '../../lines/goodsBatch'
import { isStillScanning } from '../../lines/isStillScanning'
import { enterQuantity } from '../../lines/quantityEntry'
import type { EditedCount } from '../countEdit/editedCount'
import type { ShareWork } from '../countEdit/shareWork'
import type { Counting } from '../countEdit/useCounting'
import { countTheRest, getNotCountedPage } from '../linesApi'
import { createQueue } from '../queue'
import { isCounted, withQuantity } from '../rules/counted'
import type { CountedGoods } from '../types'
import type { NotCountedChoice } from './notCountedChoice'

export interface NotCountedProps {
  count: EditedCount
  counting: Counting
  choice: NotCountedChoice
  openWork: () => Promise<ShareWork | undefined>
  takeCode: ShareWork['takeCode']
}

export const usesBatches = (goods: CountedGoods) => goods.batchEnable && setting('goodsBatchEnable')

async function haveBatches(rows: readonly CountedGoods[]) {
  // Only the first goods without a batch are named; the user meets the next one on trying again.
  const lacking = rows.find((goods) => usesBatches(goods) && !goods.batch)
  if (lacking) await showAlert(`【${lacking.name}】为批次商品,请选择批次后进行盘点`)
  return !lacking
}

export function useNotCounted(
  { count, counting, choice, openWork, takeCode }: NotCountedProps,
  closeAfterAll: () => void,
) {
  const keyword = ref('')
  function conditions() {
    const { category, brand, specs = '' } = choice.filters.values.value
    return { searchKey: keyword.value, specs, blandId: brand?.id, categoryId: category?.ids }
  }

  const addedSinceLoad = ref(0)
  const list = usePagedList({
    query: () => ({ ...conditions(), ...choice.sort }),
    async load(page, query) {
      // The page tells what the cloud holds as not counted. Asking before the tally has settled
      // could bring back goods that were taken out a moment ago.
      await counting.share.value?.tally.settled()
      addedSinceLoad.value = 0
      return getNotCountedPage(count.header(), { ...query, page })
    },
    key: (goods: CountedGoods) => goods.goodsSn,
  })
  // The total of the last load less what was taken out since: 50 records and 3 goods added give
  // 47. Before there is a summary it has no number.
  const left = computed(
    () => list.summary.value && list.summary.value.records - addedSinceLoad.value,
  )
  const selection = useSelection(list)
  const isPartial = computed(() => selection.selected.value.length > 0 && !selection.isAll.value)
  const { saving, run } = useSave()
  /** The rows and their number are still those of the last search. */
  const isSearching = computed(() => list.loading.value === 'first')

  // Removing a row and raising the counter belong together, or `left` would no longer fit the rows
  // shown.
  function takeOut(goodsSn: string) {
    list.remove(goodsSn)
    addedSinceLoad.value++
  }

  async function countCode(code: string, readAt: number) {
    const counted = await takeCode(code, readAt)
    // No row is found when `takeCode` answers nothing, or when the goods are not among the loaded
    // rows; the list then stays as it is.
    const row = list.rows.value.find(({ goodsSn }) => goodsSn === counted?.goodsSn)
    if (!row) return
    takeOut(row.goodsSn)
    // `row` is still at hand after its removal, so a batch chosen on it is not lost with the list
    // entry.
    if (row.batch) await counting.share.value?.tally.setBatch(row.goodsSn, row.batch)
  }
  /** What she scans while many are counted is added to them, and not overwritten. */
  const inTurn = createQueue()
  const scanner = useScanner((code, readAt) => inTurn(() => countCode(code, readAt)))

  /**
   * By hand, which becomes a draft as she closes the window. All at once is none yet, whatever was counted
   * before it: she may still give it up.
   */
  let hasAdded = false
  // The window stays open while a scan is being handled. The save is started without waiting for
  // it, so it does not hold up the closing.
  useWindow().beforeDismiss(() => {
    if (isStillScanning(scanner)) return false
    if (hasAdded) void counting.save()
    return true
  })

  // The choice is kept on the row only. It reaches the tally when the goods are added or scanned.
  async function chooseBatch(goods: CountedGoods) {
    const { storehouseId, storehouseName } = count
    const place = {
      storehouseId: storehouseId.value,
      storehouseName: storehouseName.value,
      zeroNumber: true,
    }
    const batch = await pickGoodsBatch(goods, goods.batch, place)
    if (batch) list.update(goods.goodsSn, { batch })
  }

  /** `enter` gives the goods a quantity, or none when the user backs out. Answers whether it did. */
  async function add({ share: { tally } }: ShareWork, goods: CountedGoods, enter: () => unknown) {
    // The order matters: the tally has to know the goods before a batch or a quantity is set by
    // `goodsSn`, and it has to be idle before the result is read back. The row goes only if the
    // tally then holds the goods as counted, so backing out leaves it in the list.
    tally.learn([goods], goods.stockOf)
    if (goods.batch) await tally.setBatch(goods.goodsSn, goods.batch)
    await enter()
    await tally.idle()
    const isAdded = isCounted(tally.goodsOf(goods.goodsSn))
    if (isAdded) takeOut(goods.goodsSn)
    return isAdded
  }

  async function countOne(goods: CountedGoods) {
    // Batches are checked first, so no share is opened for goods that cannot be counted yet.
    const work = (await haveBatches([goods])) && (await openWork())
    if (!work) return
    if (await add(work, goods, () => enterQuantity(work.document, goods.goodsSn))) hasAdded = true
  }

  /** The cloud counts "all" by the filters, and knows nothing of ticks and of chosen batches. */
  async function enterMany(ticket: SaveTicket) {
    const ticked = selection.selected.value
    // True when nothing is ticked as well as when everything is, since `isPartial` is false in
    // both cases.
    const takesAll = !isPartial.value
    const work = (await haveBatches(ticked)) && (await openWork())
    if (!work) return
    const quantity = await openKeyBoard({
      title: `${takesAll ? left.value : ticked.length} 种商品的盘点数量`,
      hint: '每种商品都按这个数量盘点（主单位）',
      value: 0,
      places: ServerConfig.quantityPrecision,
    })
    // Only undefined means that the user backed out. Zero is a valid quantity, and the keyboard
    // starts with it.
    if (quantity === undefined) return

    const { tally, place } = work.share
    // Sets the quantity on the first unit in the list, which the hint above calls the main unit.
    const inMainUnit = (goods: CountedGoods) =>
      withQuantity(goods, goods.unitList[0]?.unitId ?? 0, quantity)
    // When all are taken, loaded rows with a chosen batch still go through the tally, as the
    // request to the cloud carries no batches. `filter` makes a new array, which matters because
    // `add` removes rows from the list during the loop.
    for (const goods of takesAll ? list.rows.value.filter((row) => row.batch) : ticked) {
      await add(work, goods, () => tally.change(goods.goodsSn, inMainUnit))
    }
    // Ticked goods end here: setting `hasAdded` has them saved on closing, and the cloud is not
    // asked to count the rest.
    if (!takesAll) {
      hasAdded = true
      return selection.stop()
    }

    // What was just added has to reach the cloud before it counts the rest, or it would take those
    // goods for uncounted and give them the quantity as well.
    await withSpinner(tally.flush())
    const answer = await withSpinner(countTheRest(place(), conditions(), quantity, ticket))
    // She can still give it up, also where it cannot be read now.
    tally.isChanged.value = true
    await withSpinner(Promise.all([counting.reopenChanged(), count.notCounted.reload()]))
    // Wrapped in an object, so that `countMany` can tell a finished count with an empty answer
    // from an early return.
    return { answer }
  }

  const countMany = () =>
    run(async (ticket) => {
      // Words that were typed just now are searched for first: she must see what she counts.
      await nextTick()
      if (isSearching.value || isStillScanning(scanner)) return
      // Taking a turn in the scan queue makes codes read during the entry wait until it is over.
      const allCounted = await inTurn(() => enterMany(ticket))
      if (!allCounted) return
      // Codes that queued up meanwhile are dealt with before the window closes.
      await scanner.allHandled()
      if (allCounted.answer) toastShow(allCounted.answer)
      closeAfterAll()
    })

  return {
    keyword,
    list,
    left,
    selection,
    isPartial,
    saving,
    isSearching,
    chooseBatch,
    countOne,
    countMany,
  }
}
