/*
 * Keeps one side of the order open to edits: quantities live in the line store, unit costs in a
 * map beside it, and `parts` joins the two for the editor. Tapping, typing and scanning share one
 * input, which gets this side's own rules: a kit replaces the one before it, while components add
 * up to a list. Stock figures come from outside through `refreshStock`, and costs of goods without
 * a purchase price from `useStoreCosts`.
 */
import { computed, shallowReactive, shallowRef, watch } from 'vue'
import { NO_STOCK } from '@/domain/lines/goodsDetails'
import type { LineDocument } from '@/domain/lines/lineDocument'
import { GOODS_MAX_NUMBER } from '@/domain/lines/rules/policy'
import type { StockFigures } from '@/domain/lines/rules/types'
import { NO_FIGURE, stockText, type WithUnits } from '@/domain/lines/stockTexts'
import { toastShow } from '@/foundation/platform'
import { openKeyBoard } from '@/foundation/widgets'
import { storeQuantities } from '../../lines/storeQuantities'
import { useStockInput } from '../../lines/useStockLines'
import { COST_PLACES, type Part, type Side } from '../../rules/assembly'
import type { OpenedSide } from './opening'
import { useStoreCosts } from './useStoreCosts'

/** The kit or the components: goods in their main units, each with a unit cost. */
export function useSide(side: Side, opened: OpenedSide, context: LineDocument['context']) {
  const { store } = opened
  const order = { store, context }
  const quantities = storeQuantities(order, '组装拆卸单')

  /** The components stay, so a kit that is tapped or scanned in place of another is as many. */
  function setKit(goodsSn: string, unitId: number, quantity: number, isTyped?: boolean) {
    const former = store.entries.find((entry) => entry.goodsSn !== goodsSn)
    const isAsMany = former && quantity === 1 && !isTyped
    // With 5 of one kit entered, a tap on another that asks for 1 gives 5 of the new kit. A typed
    // 1 stays 1, and so does the first kit's.
    const wanted = isAsMany ? former.totalQuantity : quantity
    const refusal = quantities.setQuantity(goodsSn, unitId, wanted)
    // The new kit is set before the former is removed, so a refusal leaves the former in place. A
    // quantity of 0 replaces nothing.
    if (!refusal && former && quantity > 0) {
      store.removeGoods(former.goodsSn)
      toastShow(`组合件只能有一个，已替换【${former.name}】`)
    }
    return refusal
  }

  const input = useStockInput(order, {
    ...quantities,
    // Stands after the spread so that it wins over the general one. It offers just the first unit,
    // since a part's quantity and cost are read from the first line alone.
    goodsOf(goodsSn) {
      const goods = quantities.goodsOf(goodsSn)
      return goods && { ...goods, unitList: goods.unitList.slice(0, 1) }
    },
    setQuantity: side === 'kit' ? setKit : quantities.setQuantity,
    replacesQuantity: true,
    stepsAllSkus: side === 'component',
    categoryCounts: side === 'kit' ? () => new Map() : quantities.categoryCounts,
  })

  const { costOf, readCosts } = useStoreCosts(order)
  /** Typed, or saved with the order. They go with their line. */
  const costs = shallowReactive(opened.costs)
  // Goods that are removed and added again later start without the cost once typed for them.
  watch(
    () => store.entries,
    (entries) => {
      const kept = new Set(entries.map(({ goodsSn }) => goodsSn))
      for (const goodsSn of costs.keys()) if (!kept.has(goodsSn)) costs.delete(goodsSn)
    },
  )
  // A typed or saved cost wins even when it is 0. A purchase price of 0 does not: it falls through
  // to the warehouse's cost, which may be undefined.
  const parts = computed(() =>
    store.entries.map(({ goodsSn, unitList: [line] }): Part => ({
      goodsSn,
      quantity: line?.quantity ?? 0,
      unitCost: costs.get(goodsSn) ?? (line?.factoryPrice || costOf(goodsSn)),
    })),
  )
  // Takes the cost from the map and not from `parts`, so that only typed or saved costs count as
  // entered.
  const entered = () =>
    parts.value.map(({ goodsSn, quantity }) => [goodsSn, quantity, costs.get(goodsSn)])

  async function changeCost({ goodsSn, unitCost }: Part) {
    const cost = await openKeyBoard({
      title: '单位成本',
      hint: store.entryOf(goodsSn)?.name,
      value: Number(unitCost ?? 0),
      places: COST_PLACES,
      max: GOODS_MAX_NUMBER.PRICE,
    })
    // Undefined leaves the cost as it was, while a 0 is kept as a cost of its own.
    if (cost !== undefined) costs.set(goodsSn, cost)
  }

  /** These count as 0, but it does not say so: the warehouse has no entry of them. */
  const withoutEntry = shallowRef<ReadonlySet<string>>(new Set())

  function refreshStock(counts: ReadonlyMap<string, StockFigures>) {
    store.refreshStock([...counts].map(([goodsSn, figures]) => ({ goodsSn, ...figures })))
    // Compares by identity, so it must look at the counts as they came: the copies made for the
    // store above are no longer `NO_STOCK` itself.
    const missing = [...counts].filter(([, figures]) => figures === NO_STOCK)
    withoutEntry.value = new Set(missing.map(([goodsSn]) => goodsSn))
  }

  function stockOf(entry: StockFigures & WithUnits & { goodsSn: string }) {
    // Without a warehouse, the goods come with the stock of all.
    const number = context().storehouseId ? entry.number : undefined
    // Goods without an entry show the missing-figure text, though `number` may still say 0.
    const isMissing = withoutEntry.value.has(entry.goodsSn)
    return { label: '库存', number, text: isMissing ? NO_FIGURE : stockText(number, entry) }
  }

  return { ...input, store, parts, entered, readCosts, changeCost, refreshStock, stockOf }
}

export type EditedSide = ReturnType<typeof useSide>
