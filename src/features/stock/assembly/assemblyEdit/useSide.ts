import { computed, shallowReactive } from 'vue'
import type { LineDocument } from '@/domain/lines/lineDocument'
import { GOODS_MAX_NUMBER } from '@/domain/lines/rules/policy'
import type { StockFigures } from '@/domain/lines/rules/types'
import { toastShow } from '@/foundation/platform'
import { openKeyBoard } from '@/foundation/widgets'
import { storeQuantities } from '../../lines/storeQuantities'
import { useStockInput } from '../../lines/useStockLines'
import { COST_PLACES, type Part, type Side } from '../../rules/assembly'
import type { OpenedSide } from './opening'

/** The kit or the components: goods in their main units, each with a unit cost. */
export function useSide(side: Side, opened: OpenedSide, context: LineDocument['context']) {
  const { store } = opened
  const order = { store, context }
  const quantities = storeQuantities(order, '组装拆卸单')

  function keepOnly(goodsSn: string) {
    const former = store.entries.find((entry) => entry.goodsSn !== goodsSn)
    if (!former) return
    store.removeGoods(former.goodsSn)
    toastShow(`组合件只能有一个，已替换【${former.name}】`)
  }

  const input = useStockInput(order, {
    ...quantities,
    goodsOf(goodsSn) {
      const goods = quantities.goodsOf(goodsSn)
      return goods && { ...goods, unitList: goods.unitList.slice(0, 1) }
    },
    setQuantity(goodsSn, unitId, quantity) {
      const refusal = quantities.setQuantity(goodsSn, unitId, quantity)
      if (!refusal && side === 'kit' && quantity > 0) keepOnly(goodsSn)
      return refusal
    },
    replacesQuantity: true,
    stepsAllSkus: side === 'component',
    categoryCounts: side === 'kit' ? () => new Map() : quantities.categoryCounts,
  })

  const costs = shallowReactive(opened.costs)
  const parts = computed(() =>
    store.entries.map(({ goodsSn, unitList: [line] }): Part => ({
      goodsSn,
      quantity: line?.quantity ?? 0,
      unitCost: costs.get(goodsSn) ?? line?.factoryPrice,
    })),
  )

  async function changeCost({ goodsSn, unitCost }: Part) {
    const cost = await openKeyBoard({
      title: '单位成本',
      hint: store.entryOf(goodsSn)?.name,
      value: Number(unitCost ?? 0),
      places: COST_PLACES,
      max: GOODS_MAX_NUMBER.PRICE,
    })
    if (cost !== undefined) costs.set(goodsSn, cost)
  }

  /** Without a warehouse, the goods come with the stock of all. */
  const stockOf = ({ number }: StockFigures) => (context().storehouseId ? number : undefined)

  return { ...input, store, parts, changeCost, stockOf }
}

export type EditedSide = ReturnType<typeof useSide>
