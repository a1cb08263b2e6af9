import { createBland } from '@/domain/goods/api/dictionaries'
import { askFigure } from '@/domain/goods/askBatchFigure'
import { pickBrand, pickCategory } from '@/domain/goods/pickers'
import { showConfirm, withSpinner } from '@/foundation/platform'
import { showMenu } from '@/foundation/widgets'
import { mainUnitOf } from '../rules/editing'
import {
  withoutMultiUnit,
  withRowSpecs,
  withRowUnit,
  withSpecs,
  withUnits,
} from '../rules/newGoods'
import { hasValue } from '../rules/specEntries'
import type { ImportItem, ImportRow } from '../types'
import { openAddSingle, openUpdateProperty, openUpdateUnit } from '../windows'
import type { ImportItems } from './useImportItems'

/** What the list itself sets of a goods item, without its editor. */
export function useAttributes(goods: ImportItems) {
  const { items, change, complete, companyLists, updateLists } = goods

  async function openGoodsCategoryModal({ key, categoryId }: ImportItem): Promise<void> {
    const category = await pickCategory({ selectedId: categoryId })
    if (category === undefined) return
    const chosen = category?.id === categoryId ? null : category
    change(key, (item) => ({
      ...{ ...item, categoryId: chosen?.id, categoryName: chosen?.name ?? '' },
    }))
  }

  async function openGoodsBlandModal({ key, blandId }: ImportItem): Promise<void> {
    const brand = await pickBrand({ selectedId: blandId })
    if (brand === undefined) return
    change(key, (item) => ({ ...item, blandId: brand?.id, blandName: brand?.name ?? '' }))
  }

  /** All goods of the paper that are of this brand have it then. */
  async function addBlandAlert({ blandName }: ImportItem): Promise<void> {
    if (!(await showConfirm(`"${blandName}"品牌不存在, 是否新增?`))) return
    const brand = await withSpinner(createBland(blandName))
    if (!brand) return
    for (const item of items.value) {
      if (!item.blandId && item.blandName === blandName)
        change(item.key, (current) => ({ ...current, blandId: brand.id }))
    }
    await updateLists()
  }

  async function openPropertyGroupModal(item: ImportItem): Promise<void> {
    const answer = await openUpdateProperty({ item, lists: companyLists.value })
    if (!answer?.isUpdateProperty) return
    await withSpinner(updateLists())
    const specs = answer.skuPropertyList.map(({ pid, pname }) => ({ id: pid, name: pname }))
    await complete(item.key, (current) => withSpecs(current, specs, companyLists.value.specValues))
  }

  async function openUnitModal(item: ImportItem): Promise<void> {
    const answer = await openUpdateUnit({ item, updateAllUnitList: updateLists })
    if (answer?.isUpdateUnit) await complete(item.key, (current) => withUnits(current, answer))
  }

  async function checkOpenUnitModal(item: ImportItem): Promise<void> {
    if (item.unitInfoList.length > 1) return complete(item.key, withoutMultiUnit)
    const question = '若为多单位商品，请先设置单位及换算关系。'
    if (await showConfirm(question, { buttons: ['取消', '去确认'] })) await openUnitModal(item)
  }

  async function openRowSpecs(item: ImportItem, row: ImportRow): Promise<void> {
    const added = await openAddSingle({
      ...{ item, propertyName: row.originItem.propertyName, isShowProperty: true },
      unitInfo: row,
    })
    const specs = added?.skuPropertyList?.filter(hasValue)
    if (!specs) return
    await withSpinner(updateLists())
    const place = item.goodsList.indexOf(row)
    await complete(item.key, (current) =>
      withRowSpecs(current, place, specs, companyLists.value.specValues),
    )
  }

  /** What the row does not say itself: its specs, and in which of the goods item's units it counts. */
  function completeRow(tap: Event, item: ImportItem, row: ImportRow): unknown {
    const place = item.goodsList.indexOf(row)
    if (!row.unitName && !mainUnitOf(item)?.unitId && !item.skuEnable) return openUnitModal(item)
    const units = item.unitInfoList.filter(({ unitId }) => unitId)
    return showMenu(tap, [
      ...units.map((unit) => ({
        ...{ text: unit.unitName, checked: unit.unitId === row.unitId },
        run: () => complete(item.key, (current) => withRowUnit(current, place, unit)),
      })),
      units.length === 0 && { text: '设置单位', run: () => openUnitModal(item) },
      { text: '选择规格值', icon: 'edit', run: () => openRowSpecs(item, row) },
    ])
  }

  async function batchUpdateData(item: ImportItem, field: 'quantity' | 'price'): Promise<void> {
    const title = field === 'quantity' ? '批量编辑数量' : '批量编辑拿货价'
    const typed = await askFigure(title)
    if (typed !== undefined) goods.batchUpdateData(item, field, typed)
  }

  const showBatchMenu = (tap: Event, item: ImportItem) =>
    showMenu(tap, [
      { text: '批量编辑数量', run: () => batchUpdateData(item, 'quantity') },
      { text: '批量编辑拿货价', run: () => batchUpdateData(item, 'price') },
    ])

  return {
    ...{ openGoodsCategoryModal, openGoodsBlandModal, addBlandAlert },
    ...{ openPropertyGroupModal, openUnitModal, checkOpenUnitModal, completeRow, showBatchMenu },
  }
}

export type Attributes = ReturnType<typeof useAttributes>
