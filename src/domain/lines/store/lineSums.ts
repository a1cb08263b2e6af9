import { shallowReactive } from 'vue'
import { add } from '@/foundation/core/numbers/exact'
import { isPicked, totalAmountOf, totalQuantityOf } from '../rules/lines'
import type { LinePolicy } from '../rules/policy'
import type { GoodsFacts, OrderLine } from '../rules/types'

export interface LineSums {
  lineCount: number
  /** Each line counts in its own unit. */
  totalQuantity: number
  /** The lines alone, each with its sign, before anything that the document adds or takes off. */
  totalAmount: number
}

export type LineTest = (line: OrderLine) => boolean

export function sumsOf(lines: readonly OrderLine[], policy: LinePolicy): LineSums {
  const picked = lines.filter(isPicked)
  return {
    lineCount: picked.length,
    totalQuantity: totalQuantityOf(picked),
    totalAmount: totalAmountOf(picked, policy),
  }
}

const moved = (total: number | undefined, from: number, to: number) => add(total, -from, to)

export function moveSums(sums: LineSums, from: LineSums, to: LineSums): void {
  for (const key of ['lineCount', 'totalQuantity', 'totalAmount'] as const) {
    if (from[key] !== to[key]) sums[key] = moved(sums[key], from[key], to[key])
  }
}

/** The sums of a document, moved by the difference that each change makes. Being exact, they never drift. */
export function createRunningSums(policy: LinePolicy) {
  const sums = shallowReactive(sumsOf([], policy))
  const quantityBySpu = shallowReactive(new Map<number, number>())
  const amountBySpu = shallowReactive(new Map<number, number>())
  // Goods may lie in several categories and count once in each root above them, so the whole set is the key.
  const quantityByCategories = shallowReactive(new Map<string, number>())

  function move(goods: GoodsFacts, from: LineSums, to: LineSums): void {
    moveSums(sums, from, to)
    if (from.totalAmount !== to.totalAmount) {
      amountBySpu.set(
        goods.spuId,
        moved(amountOfSpu(goods.spuId), from.totalAmount, to.totalAmount),
      )
    }
    if (from.totalQuantity === to.totalQuantity) return
    const moveIn = <Key>(quantities: Map<Key, number>, key: Key) =>
      quantities.set(key, moved(quantities.get(key), from.totalQuantity, to.totalQuantity))
    moveIn(quantityBySpu, goods.spuId)
    moveIn(quantityByCategories, goods.categoryIds.join())
  }

  /** The quantity picked under each first-level category that has any; goods without one count under -1. */
  function categoryCounts(rootOf: (categoryId: number) => number | undefined): Map<number, number> {
    const counts = new Map<number, number>()
    for (const [key, quantity] of quantityByCategories) {
      const roots = key.split(',').map((id) => (id ? rootOf(Number(id)) : undefined) ?? -1)
      for (const root of new Set(roots)) counts.set(root, moved(counts.get(root), 0, quantity))
    }
    return new Map([...counts].filter(([, quantity]) => quantity !== 0))
  }

  const quantityOfSpu = (spuId: number): number => quantityBySpu.get(spuId) ?? 0
  const amountOfSpu = (spuId: number): number => amountBySpu.get(spuId) ?? 0

  return { sums, move, quantityOfSpu, amountOfSpu, categoryCounts }
}
