import { computed } from 'vue'
import { lbCurrency } from '@/core/filters/money'
import { defineWindow } from '@/platform'
import { MAIN_UNIT } from '../../rules/unitChain'
import { fillBlankPrices, isSet, type PriceKind, priceOf } from '../../rules/unitPrices'
import { rememberSwitch } from '../devicePreferences'
import type { GoodsEditor } from '../editor'
import { clientPrices, type NamedPrice, priceRange } from './priceKinds'

const editUnitPrices = defineWindow(() => import('./UnitPricesWindow.vue'))
const editSkuPrices = defineWindow(() => import('./SkuPricesWindow.vue'))

export function usePrices(editor: GoodsEditor) {
  const isPerSku = computed(() => editor.draft.multSpecIsOpen && editor.draft.isOpenSingle)
  const holders = computed(() =>
    isPerSku.value ? editor.draft.selectedSpecList : [editor.draft.single],
  )

  const pricesOf = (unitKey: number, kind: PriceKind) =>
    holders.value.map((holder) => priceOf(holder.units, unitKey, kind))

  function summaryOf(kind: PriceKind): string {
    if (isPerSku.value) return priceRange(pricesOf(MAIN_UNIT, kind))
    const texts = editor.draft.unitList.flatMap(({ key, unitName }) =>
      pricesOf(key, kind)
        .filter(isSet)
        .map((price) => `${lbCurrency(price)}/${unitName}`),
    )
    return texts.join('，')
  }

  /** One for each client category and unit that has a price anywhere. */
  const clientItemPriceNum = computed(
    () =>
      clientPrices(editor).flatMap(({ kind }) =>
        editor.draft.unitList.filter(({ key }) => pricesOf(key, kind).some(isSet)),
      ).length,
  )

  /** Without a price, those of the client categories. */
  async function openPrices(price?: NamedPrice): Promise<void> {
    if (isPerSku.value) return editSkuPrices({ editor, first: price ?? clientPrices(editor)[0] })
    const units = await editUnitPrices({ editor, price })
    if (units) editor.draft.single.units = units
  }

  /** The prices that were shown until now fill those that are still empty. */
  function isOpenSingleChange(isOn = false): void {
    const shown = holders.value[0]?.units ?? {}
    editor.draft.isOpenSingle = isOn
    rememberSwitch('isOpenSinglePrice', isOn)
    for (const holder of holders.value) holder.units = fillBlankPrices(holder.units, shown)
  }

  return { isPerSku, summaryOf, clientItemPriceNum, openPrices, isOpenSingleChange }
}
