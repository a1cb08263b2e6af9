/*
 * Lists the paper's rows with the SKU each is linked to, and lets the user link a row to an
 * existing or a new SKU. A row is known by its place in goodsList throughout. The draft is only
 * read here; edits leave through the `change` callback. showSelectRelateModal picks the way: link
 * directly, ask for a main unit first, open the window for a new SKU, or offer a choice.
 */
import { computed, type ShallowRef } from 'vue'
import { joinFacts } from '@/foundation/core/text/texts'
import { toastShow, withSpinner } from '@/foundation/platform'
import { chooseOne } from '@/foundation/widgets'
import type { ImportItems } from '../result/useImportItems'
import { addNamedSkus, addSku, proposeSpecs } from '../rules/editing/newSkus'
import { hasFreeSku, linkToSku, mainUnitOf, onlyBareSku } from '../rules/editing/rowLinks'
import type { AddedSku } from '../rules/newSku'
import { isSameSku, skuKeyOf } from '../rules/skus'
import type { ImportItem, ImportSku } from '../types'
import { openAddSingle } from '../windows'
import type { NewUnits } from './useNewUnits'

type SkuChoice = { sku: ImportSku } | { added: AddedSku }

/**
 * "红色" and "箱" give "红色 · 箱"; a missing part is left out along with its dot.
 */
const nameOf = ({ propertyName, unitName }: Pick<ImportSku, 'propertyName' | 'unitName'>) =>
  [propertyName, unitName].filter(Boolean).join(' · ') || '没有单位'

/** Which SKU each row of the paper stands for. */
export function useRowLinks(
  item: ShallowRef<ImportItem>,
  { asOnPaper, updateLists }: Pick<ImportItems, 'asOnPaper' | 'updateLists'>,
  newUnits: NewUnits,
  change: (edited: ImportItem) => void,
) {
  /** The item with the spec names of its rows looked up among the company's. */
  const readNames = () => asOnPaper(item.value, true)

  // `name` is what the paper says, taken from originItem, while `linkedTo` names the row as it is
  // now and is there only for linked rows.
  const rows = computed(() =>
    item.value.goodsList.map((row, place) => ({
      place,
      name: nameOf(row.originItem),
      note: joinFacts(
        row.originItem.goodsSn && `货号 ${row.originItem.goodsSn}`,
        `数量 ${row.quantity}`,
      ),
      linkedTo: row.related ? nameOf(row) : undefined,
    })),
  )

  async function askNewSku(place: number): Promise<AddedSku | undefined> {
    const { goodsRelationType, skuEnable, goodsList } = item.value
    const { unitName = '', originItem } = goodsList[place] ?? {}
    const isShowUnit = mainUnitOf(item.value)?.unitId !== undefined
    // May ask the user to add the unit. If that yields none, the main unit is proposed instead.
    const unitInfo = isShowUnit ? await newUnits.findUnit(unitName) : undefined
    // Specs can be entered for new goods, or for stored ones that already have them; stored goods
    // without specs do not gain them here.
    return openAddSingle({
      item: item.value,
      skuPropertyList: proposeSpecs(item.value, place, readNames()),
      propertyName: originItem?.propertyName,
      unitInfo: unitInfo ?? mainUnitOf(item.value),
      isShowProperty: !goodsRelationType || skuEnable === 1,
      isShowUnit,
      isClearUnit: !isShowUnit,
    })
  }

  async function take(place: number, added: AddedSku): Promise<void> {
    // The window may have added a value that other rows name too.
    if (added.skuPropertyList) await withSpinner(updateLists())
    // The row's own SKU goes in first, then addNamedSkus gets the result together with the names
    // as just read. readNames must therefore run after the lists are refreshed.
    change(addNamedSkus(addSku(item.value, place, added), readNames()))
  }

  async function openAddSingleModal(place: number): Promise<void> {
    const added = await askNewSku(place)
    if (added) await take(place, added)
  }

  async function chooseSku(place: number): Promise<SkuChoice | undefined> {
    const { goodsList, skuList } = item.value
    const row = goodsList[place]
    // The row itself is left out by identity, so its own current SKU is not marked as taken. The
    // mark is only a note: a SKU that another row uses can still be chosen.
    const isTaken = (sku: ImportSku) =>
      goodsList.some((one) => one !== row && one.related && isSameSku(one, sku))
    return chooseOne<SkuChoice>({
      title: '选择规格和单位',
      items: skuList.filter(({ isOnSale }) => isOnSale).map((sku) => ({ sku })),
      key: (one) => ('sku' in one ? skuKeyOf(one.sku) : ''),
      text: (one) => ('sku' in one ? nameOf(one.sku) : ''),
      note: (one) => ('sku' in one && isTaken(one.sku) ? '已关联其他行' : undefined),
      selected: row?.related ? skuKeyOf(row) : undefined,
      // Leaving the window gives undefined instead of an empty choice, so the caller does not take
      // it for a new SKU.
      async add() {
        const added = await askNewSku(place)
        return added && { added }
      },
    })
  }

  async function showSelectRelateModal(place: number): Promise<void> {
    const { goodsList, skuEnable, goodsRelationType } = item.value
    // Goods that have no unit may do without, whatever the paper counts in.
    const only = onlyBareSku(item.value)
    // Stored goods whose only SKU is bare leave nothing to choose, so the row is linked at once.
    if (only && goodsRelationType) return change(linkToSku(item.value, place, only))
    // As soon as any row names a unit, a main unit has to be there before a row can be linked,
    // unless the only SKU is a bare one.
    if (!only && goodsList.some(({ unitName }) => unitName) && !mainUnitOf(item.value)?.unitId)
      return toastShow('请先选择主单位')
    // A row that names a spec, on new goods that have none yet, fits no existing SKU, so the
    // choice is skipped.
    const namesFirstSpecs = goodsList[place]?.propertyName && !skuEnable && !goodsRelationType
    if (namesFirstSpecs || !hasFreeSku(item.value, place)) return openAddSingleModal(place)

    const choice = await chooseSku(place)
    if (!choice) return
    // A new SKU goes through `take`, which may refresh the lists first; an existing one needs only
    // the link.
    if ('added' in choice) await take(place, choice.added)
    else change(linkToSku(item.value, place, choice.sku))
  }

  return { rows, showSelectRelateModal }
}
