import { parseSkuProperty } from '@/domain/goods/rules/skuName'
import { toastShow } from '@/foundation/platform'
import { useUnsavedGuard } from '@/foundation/widgets'
import { takenValueIds } from '../../rules/specEntries'
import type { CompanyLists, ImportItem, ImportRow, SpecEntry } from '../../types'
import { useSpecEntries } from './useSpecEntries'

export interface SpecQuestion {
  item: ImportItem
  /** The row whose spec values are set. Without one, the item's specs are, and have no values. */
  row?: ImportRow
  lists: Pick<CompanyLists, 'specs' | 'specValues'>
  /** Called after values were added to the company's. */
  updateAllPropertyValueList?: () => unknown
}

export interface SpecsAnswer {
  /** Of a row each with its value. */
  skuPropertyList: readonly SpecEntry[]
  isUpdateProperty: boolean
}

const describe = (entries: readonly SpecEntry[]) =>
  JSON.stringify(entries.map(({ pid, pname, vid, vname }) => [pid, pname, vid, vname]))

export function useSpecValues(
  { item, row, lists }: SpecQuestion,
  close: (answer: SpecsAnswer) => void,
) {
  const own = parseSkuProperty(row?.skuProperty)
  const opened = item.skuPropertyGroup.map(
    ({ id: pid, name: pname }): SpecEntry =>
      own.find((value) => value.pid === pid) ?? { pid, pname },
  )

  /** What is returned is another thing than what is bought, even if it is the same SKU. */
  const isReturn = (one?: ImportRow) => Number(one?.quantity) < 0
  const taken = [
    ...item.relationGoodsList,
    ...item.goodsList.filter(
      (one) => one !== row && one.propertyKey && isReturn(one) === isReturn(row),
    ),
  ]
  const values = lists.specValues.map(({ propertyId: pid, ...value }) => ({ ...value, pid }))
  const specs = useSpecEntries(opened, (entries, pid) =>
    takenValueIds(entries, pid, row?.unitId, taken, values),
  )
  const { skuPropertyList } = specs
  useUnsavedGuard(() => skuPropertyList.value)

  function confirmUpdatePropertyModal(): void {
    if (row && !specs.isComplete.value) return toastShow('请选择规格值')
    close({
      skuPropertyList: skuPropertyList.value,
      isUpdateProperty: describe(skuPropertyList.value) !== describe(opened),
    })
  }

  return {
    specs,
    isFixed: Boolean(item.goodsRelationType) && item.skuPropertyGroup.length > 0,
    confirmUpdatePropertyModal,
  }
}
