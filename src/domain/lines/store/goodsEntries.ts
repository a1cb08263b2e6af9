import { computed, shallowReactive, shallowRef } from 'vue'
import { cutStock, factsOf, isPicked, knownPrice, serialNosOf } from '../rules/lines'
import { createRunningSums, type LineSums, type LineTest, moveSums, sumsOf } from './lineSums'
import type { LinePolicy } from '../rules/policy'
import type { GoodsEntry, GoodsFacts, OrderLine } from '../rules/types'

/** What a save would send of these lines: stock figures and prices on offer are no part of it. */
function contentOf(lines: readonly OrderLine[]): string {
  const content = lines.filter(isPicked).map((line) => {
    const { unitId, type, quantity, price, discount, isGift, remark, batch } = line
    return [
      unitId,
      type,
      quantity,
      price,
      discount,
      knownPrice(line),
      isGift,
      remark,
      batch && [batch.batchSn, batch.produceDate, batch.expireDate],
      serialNosOf(line),
    ]
  })
  return JSON.stringify(content)
}

/**
 * The state under a line store. Each entry is reactive by itself and the list of picked goods
 * changes only when goods enter or leave, so a changed quantity wakes its own row and the sums.
 */
export function createGoodsEntries(policy: LinePolicy) {
  const loaded = shallowReactive(new Map<string, GoodsEntry>())
  const picked = shallowRef<readonly GoodsEntry[]>([])
  const revision = shallowRef(0)
  const { move, ...running } = createRunningSums(policy)
  const subtotals = new Map<LineTest, LineSums>()

  function ensureEntry(goods: GoodsFacts): GoodsEntry {
    const known = loaded.get(goods.goodsSn)
    if (known) return known
    const facts = { ...factsOf(goods), ...cutStock(goods, policy) }
    const entry = shallowReactive({ ...facts, unitList: [], totalQuantity: 0, totalPrice: 0 })
    loaded.set(goods.goodsSn, entry)
    return entry
  }

  function keepOrderOfEntry(entry: GoodsEntry, from: LineSums, to: LineSums): void {
    if (from.lineCount === 0) picked.value = [...picked.value, entry]
    else if (to.lineCount === 0) picked.value = picked.value.filter((other) => other !== entry)
  }

  /** The only way in which lines change. */
  function write(entry: GoodsEntry, unitList: readonly OrderLine[]): void {
    // Most lines that are written are only on offer: a page of a search brings dozens.
    if (entry.totalQuantity === 0 && !unitList.some(isPicked)) {
      entry.unitList = unitList
      return
    }
    const from = sumsOf(entry.unitList, policy)
    const to = sumsOf(unitList, policy)
    for (const [test, subtotal] of subtotals) {
      const partOf = (lines: readonly OrderLine[]) => sumsOf(lines.filter(test), policy)
      moveSums(subtotal, partOf(entry.unitList), partOf(unitList))
    }
    const isEdited = contentOf(entry.unitList) !== contentOf(unitList)
    Object.assign(entry, { unitList, totalQuantity: to.totalQuantity, totalPrice: to.totalAmount })
    move(entry, from, to)
    if (!isEdited) return
    keepOrderOfEntry(entry, from, to)
    revision.value++
  }

  const lines = computed(() => picked.value.flatMap((entry) => entry.unitList.filter(isPicked)))

  function subtotal(test: LineTest): LineSums {
    const sums = subtotals.get(test) ?? shallowReactive(sumsOf(lines.value.filter(test), policy))
    subtotals.set(test, sums)
    return sums
  }

  return { loaded, picked, lines, subtotal, revision, ensureEntry, write, ...running }
}
