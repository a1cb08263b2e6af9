import { computed, shallowRef } from 'vue'
import { sumBy, toNumber } from '@/foundation/core/numbers/exact'
import type { LineHost } from '../../goodsDetails'
import { isTaken } from '../../refusals'
import { buildSpecTree, skusWith } from '../../rules/specTree'
import type { GoodsEntry } from '../../rules/types'
import { useLineRows } from '../lineEditor/useLineRows'

/** Chooses among the SKUs of one goods item, and lists the lines of the choice. */
export function useSpecLines(host: LineHost, entries: readonly GoodsEntry[]) {
  const { store, context } = host
  const { skus, spuPropertyList } = buildSpecTree(entries)
  const multiUnitEnable = entries.some((entry) => entry.unitList.some((line) => !line.main))
  // The rows are the units of one SKU; where there is only one unit, the values of the last group.
  const groups = multiUnitEnable ? spuPropertyList : spuPropertyList.slice(0, -1)

  const first = skus.find((sku) => sku.goods.totalQuantity > 0) ?? skus[0]
  const selectSpec = shallowRef(first?.values.slice(0, groups.length).map(({ vid }) => vid) ?? [])

  const rows = computed(() =>
    skusWith(skus, selectSpec.value).map(({ goods: entry, values }) => ({
      entry,
      valueName: multiUnitEnable ? undefined : values.at(-1)?.vname,
    })),
  )

  const pickedSkus = computed(() => skus.filter((sku) => sku.goods.totalQuantity > 0))

  /** What is picked of a value, under the values chosen in the groups above it. */
  function pickedOf(position: number, valueId: number): number {
    const picked = skusWith(pickedSkus.value, [...selectSpec.value.slice(0, position), valueId])
    return toNumber(sumBy(picked, (sku) => sku.goods.totalQuantity))
  }

  function chooseValue(position: number, valueId: number) {
    selectSpec.value = selectSpec.value.map((id, index) => (index === position ? valueId : id))
  }

  /** Each line is judged by itself; of the refusals, the user hears the first. */
  function stepAll(step: 1 | -1) {
    const answers = rows.value
      .flatMap(({ entry }) => entry.unitList)
      .map((line) => store.stepQuantity(line, step))
    isTaken(answers.find(Boolean))
    const key = selectSpec.value.join('-')
    context.logStep?.('多规格弹窗 - 批量点击加减多单位单品的数量', { key, step })
  }

  return {
    lineRows: useLineRows(host, entries),
    hasSeveralLines: computed(() => rows.value.length > (multiUnitEnable ? 0 : 1)),
    groups: groups.map(({ id, name, propertyValueList }) => ({
      id,
      name,
      options: propertyValueList.map((value) => ({ value: value.id, text: value.name })),
    })),
    rowsName: multiUnitEnable ? '单位' : spuPropertyList.at(-1)?.name,
    selectSpec,
    rows,
    pickedOf,
    chooseValue,
    stepAll,
  }
}
