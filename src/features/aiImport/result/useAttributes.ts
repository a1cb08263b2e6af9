/*
 * Lets the list set category, brand, specs, units and the SKU of a row without opening the goods
 * editor. Each handler asks in a window or menu first and writes back by the item's key. Plain
 * fields go through `change`, while whatever touches units, specs or SKUs goes through `complete`.
 * Where an answer may name something just created, the lists of the company are loaded again.
 */
import { shallowRef } from 'vue'
import { createBland } from '@/domain/goods/api/dictionaries'
import { askFigure } from '@/domain/goods/askBatchFigure'
import { pickBrand, pickCategory } from '@/domain/goods/pickers'
import { showConfirm, withSpinner } from '@/foundation/platform'
import { showMenu } from '@/foundation/widgets'
import { useNewUnits } from '../itemEdit/useNewUnits'
import { useRowLinks } from '../itemEdit/useRowLinks'
import { withUnits } from '../rules/editing/mainUnit'
import { withSpecs } from '../rules/editing/newSkus'
import { linkToSku, mainUnitOf } from '../rules/editing/rowLinks'
import { isSameSku } from '../rules/skus'
import type { ImportItem, ImportRow } from '../types'
import { openUpdateProperty, openUpdateUnit } from '../windows'
import type { ImportItems } from './useImportItems'

/** What the list itself sets of a goods item, without its editor. */
export function useAttributes(goods: ImportItems) {
  const { items, change, complete, updateLists } = goods

  // `undefined` means that nothing was chosen, and the item stays as it is. An empty answer such
  // as `null` passes on and clears both the id and the name.
  async function openGoodsCategoryModal({ key, categoryId }: ImportItem): Promise<void> {
    const category = await pickCategory({ selectedId: categoryId })
    if (category === undefined) return
    change(key, (item) => ({
      ...item,
      categoryId: category?.id,
      categoryName: category?.name ?? '',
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
    // Only items without a brand id whose name is exactly the same get the new brand. One that is
    // linked to a brand already keeps it.
    for (const item of items.value) {
      if (!item.blandId && item.blandName === blandName)
        change(item.key, (current) => ({ ...current, blandId: brand.id }))
    }
    await updateLists()
  }

  // The lists are loaded anew before the specs are applied, so that specs created in the window
  // are known by then.
  async function openPropertyGroupModal(item: ImportItem): Promise<void> {
    const answer = await openUpdateProperty({ item })
    if (!answer?.isUpdateProperty) return
    await withSpinner(updateLists())
    const named = goods.asOnPaper(item, true)
    await complete(item.key, (current) => withSpecs(current, answer.skuPropertyList, named))
  }

  // The window gets `updateLists` itself, so it can refresh the units while it is still open.
  async function openUnitModal(item: ImportItem): Promise<void> {
    const answer = await openUpdateUnit({ item, updateAllUnitList: updateLists })
    if (answer?.isUpdateUnit) await complete(item.key, (current) => withUnits(current, answer))
  }

  // Works as a switch. An item with several units goes back to its main one without a question,
  // and its unit relations go too: of 个, 盒 and 箱 with 个 as main, only 个 remains. An item with one
  // unit is asked about, and then gets the window for units.
  async function checkOpenUnitModal(item: ImportItem): Promise<void> {
    if (item.unitInfoList.length > 1) {
      const unitInfoList = item.unitInfoList.filter(({ main }) => main)
      const units = { unitInfoList, goodsUnitRelatedList: [] }
      return complete(item.key, (current) => withUnits(current, units))
    }
    const question = '若为多单位商品，请先设置单位及换算关系。'
    if (await showConfirm(question, { buttons: ['取消', '去确认'] })) await openUnitModal(item)
  }

  // The row is linked on a reference of its own, outside the list. `take` then puts the changed
  // item in place of the listed one as a whole, rather than merging it with the current one.
  async function chooseSku(item: ImportItem, place: number): Promise<void> {
    const edited = shallowRef(item)
    const newUnits = useNewUnits(edited, goods.asOnPaper(item), updateLists)
    const take = (changed: ImportItem) => void complete(item.key, () => changed)
    await useRowLinks(edited, goods, newUnits, take).showSelectRelateModal(place)
  }

  /** In which of the goods item's units the row counts, or which SKU it is at all. */
  function openUnitPopover(tap: Event, item: ImportItem, row: ImportRow): unknown {
    // Rows are found by identity, so `row` must be the very object in `item.goodsList`; an equal
    // copy would give -1.
    const place = item.goodsList.indexOf(row)
    // A row without a link needs a main unit with an id first, so the units are asked for before
    // any SKU.
    if (!row.related && !mainUnitOf(item)?.unitId) return openUnitModal(item)
    // A missing property key counts as empty on both sides, so goods without specs match too. For
    // a row without a link the list is empty.
    const ofSameSpecs = item.skuList.filter(
      ({ propertyKey = '' }) => row.related && propertyKey === (row.propertyKey ?? ''),
    )
    // With fewer than two units for these specs a menu would offer no real choice, so the SKU is
    // chosen directly.
    if (ofSameSpecs.length < 2) return chooseSku(item, place)
    return showMenu(tap, [
      ...ofSameSpecs.map((sku) => ({
        text: sku.unitName,
        checked: isSameSku(sku, row),
        // `place` is the row's position at the tap, while the item is taken as it is when the
        // entry is chosen.
        run: () => complete(item.key, (current) => linkToSku(current, place, sku)),
      })),
      { text: '更换规格', icon: 'exchange', run: () => chooseSku(item, place) },
    ])
  }

  // Only `undefined` counts as no answer, so a typed 0 is passed on.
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
    openGoodsCategoryModal,
    openGoodsBlandModal,
    addBlandAlert,
    openPropertyGroupModal,
    openUnitModal,
    checkOpenUnitModal,
    openUnitPopover,
    showBatchMenu,
  }
}

export type Attributes = ReturnType<typeof useAttributes>
