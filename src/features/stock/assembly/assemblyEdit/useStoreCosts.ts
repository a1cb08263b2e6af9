import { shallowReactive, watch } from 'vue'
import { askerOf, getUnitsOf } from '@/domain/lines/goodsDetails'
import type { LineDocument } from '@/domain/lines/lineDocument'
import { getUserAccResource } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'

/**
 * What goods without a purchase price have cost in the order's warehouse. Those that are made here
 * have none, and would else go into the next kit for nothing.
 */
export function useStoreCosts({ store, context }: LineDocument) {
  const costs = shallowReactive(new Map<string, number | undefined>())
  const storehouseId = () => context().storehouseId

  /** Asks for those that are still missing. */
  async function readCosts(): Promise<void> {
    const asked = { ...askerOf({ store, context: context() }), source: { asksCostPrice: true } }
    const goods = store.entries.filter(
      ({ goodsSn, unitList: [line] }) => !line?.factoryPrice && !costs.has(goodsSn),
    )
    const seesCosts = getUserAccResource('goodsManPurchasePrice')
    if (!asked.storehouseId || !seesCosts || goods.length === 0) return
    const units = await getUnitsOf(goods, asked, { mayLackAll: true })
    if (asked.storehouseId !== storehouseId()) return readCosts()
    const told = new Map(units.map((unit) => [unit.goodsSn, unit.storeCostPrice]))
    for (const { goodsSn } of goods) costs.set(goodsSn, told.get(goodsSn))
  }

  watch(storehouseId, () => costs.clear(), { flush: 'sync' })
  // A save asks again for what could not be read.
  watch([storehouseId, () => store.entries], () => unlessFailed(readCosts()), { immediate: true })

  return { costOf: (goodsSn: string) => costs.get(goodsSn), readCosts }
}
