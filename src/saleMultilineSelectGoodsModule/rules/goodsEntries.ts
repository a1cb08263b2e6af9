import { computed, shallowReactive, shallowRef } from 'vue'
import { cutStock, factsOf, isPicked } from './lines'
import { createRunningSums, type LineSums, sumsOf } from './lineSums'
import type { LinePolicy } from './policy'
import type { GoodsEntry, GoodsFacts, OrderLine } from './types'

/**
 * The state under a line store. Each entry is reactive by itself and the list of picked goods
 * changes only when goods enter or leave, so a changed quantity wakes its own row and the sums.
 */
export function createGoodsEntries(policy: LinePolicy) {
  const singleGoodsGroupMap = shallowReactive(new Map<string, GoodsEntry>())
  const picked = shallowRef<readonly GoodsEntry[]>([])
  const revision = shallowRef(0)
  const { move, ...running } = createRunningSums(policy)

  function ensureEntry(goods: GoodsFacts): GoodsEntry {
    const known = singleGoodsGroupMap.get(goods.goodsSn)
    if (known) return known
    const facts = { ...factsOf(goods), ...cutStock(goods, policy) }
    const entry = shallowReactive({ ...facts, unitList: [], totalQuantity: 0, totalPrice: 0 })
    singleGoodsGroupMap.set(goods.goodsSn, entry)
    return entry
  }

  function keepOrderOfEntry(entry: GoodsEntry, from: LineSums, to: LineSums): void {
    if (from.lineCount === 0) picked.value = [...picked.value, entry]
    else if (to.lineCount === 0) picked.value = picked.value.filter((other) => other !== entry)
  }

  /** The only way in which lines change. */
  function write(entry: GoodsEntry, unitList: readonly OrderLine[]): void {
    const from = sumsOf(entry.unitList, policy)
    const to = sumsOf(unitList, policy)
    Object.assign(entry, { unitList, totalQuantity: to.totalQuantity, totalPrice: to.totalAmount })
    if (from.lineCount === 0 && to.lineCount === 0) return
    move(entry, from, to)
    keepOrderOfEntry(entry, from, to)
    revision.value++
  }

  const lines = computed(() => picked.value.flatMap((entry) => entry.unitList.filter(isPicked)))

  return { singleGoodsGroupMap, picked, lines, revision, ensureEntry, write, ...running }
}
