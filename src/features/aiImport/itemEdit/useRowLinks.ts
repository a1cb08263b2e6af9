import { computed, type ShallowRef } from 'vue'
import { toastShow } from '@/foundation/platform'
import { chooseOne } from '@/foundation/widgets'
import { addSku, hasFreeSku, linkToSku, mainUnitOf, proposeSpecs } from '../rules/editing'
import { isSameSku, skuKeyOf } from '../rules/skus'
import type { ImportItem, ImportSku } from '../types'
import type { ItemEditProps } from './itemEditCtrl'

const nameOf = ({ propertyName, unitName }: Pick<ImportSku, 'propertyName' | 'unitName'>) =>
  [propertyName, unitName].filter(Boolean).join(' · ') || '没有单位'

/** Which SKU each row of the paper stands for. */
export function useRowLinks(
  { named }: Pick<ItemEditProps, 'named'>,
  item: ShallowRef<ImportItem>,
  change: (edited: ImportItem) => void,
) {
  const rows = computed(() =>
    item.value.goodsList.map((row, place) => ({
      place,
      name: nameOf(row.originItem),
      quantity: row.quantity,
      linkedTo: row.related ? nameOf(row) : undefined,
      isNew: row.isNew,
    })),
  )

  function openAddSingleModal(place: number): void {
    const specs = proposeSpecs(item.value, place, named)
    const skuPropertyList = specs.flatMap(({ pid, pname, vid, vname }) =>
      vid === undefined || vname === undefined ? [] : { pid, pname, vid, vname },
    )
    if (skuPropertyList.length < specs.length) return toastShow('请选择规格值')
    change(addSku(item.value, place, { skuPropertyList }))
  }

  async function showSelectRelateModal(place: number): Promise<void> {
    if (!hasFreeSku(item.value)) return openAddSingleModal(place)
    const { goodsList, skuList } = item.value
    if (goodsList.some(({ unitName }) => unitName) && !mainUnitOf(item.value)?.unitId)
      return toastShow('请先选择主单位')
    const row = goodsList[place]
    const isTaken = (sku: ImportSku) =>
      goodsList.some((one) => one !== row && one.related && isSameSku(one, sku))
    const sku = await chooseOne<ImportSku>({
      title: '选择规格和单位',
      items: skuList.filter(({ isOnSale }) => isOnSale),
      key: skuKeyOf,
      text: nameOf,
      note: (one) => (isTaken(one) ? '已关联其他行' : one.goodsSn),
      selected: row?.related ? skuKeyOf(row) : undefined,
    })
    if (sku) change(linkToSku(item.value, place, sku))
  }

  return { rows, openAddSingleModal, showSelectRelateModal }
}
