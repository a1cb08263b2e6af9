import { computed } from 'vue'
import { defineWindow } from '@/platform'
import { MAIN_UNIT } from '../../rules/unitChain'
import { fillBlankPrices, isSet, type PriceKind, priceOf } from '../../rules/unitPrices'
import { rememberSwitch } from '../devicePreferences'
import type { GoodsEditor } from '../editor'
import { useSummary } from '../useSummary'
import { clientPrices, type NamedPrice, ownPrices, priceRange } from './priceKinds'

const editUnitPrices = defineWindow(() => import('./UnitPricesWindow.vue'))
const editSkuPrices = defineWindow(() => import('./SkuPricesWindow.vue'))

export function usePrices(editor: GoodsEditor) {
  const isPerSku = computed(() => editor.draft.multSpecIsOpen && editor.draft.isOpenSingle)
  const holders = computed(() =>
    isPerSku.value ? editor.draft.selectedSpecList : [editor.draft.single],
  )

  const pricesOf = (unitKey: number, kind: PriceKind) =>
    holders.value.map((holder) => priceOf(holder.units, unitKey, kind))

  /** The main unit's price, and below it the other units' or how many SKUs still lack theirs. */
  function summaryOf(kind: PriceKind): { text: string; hint: string } {
    const [text = '', ...others] = editor.draft.unitList.map(({ key, unitName }) => {
      const range = priceRange(pricesOf(key, kind))
      return range && unitName ? `${range}/${unitName}` : range
    })
    const lacking = pricesOf(MAIN_UNIT, kind).filter((price) => !isSet(price)).length
    const hint = text && lacking ? `${lacking}个单品未设置` : others.filter(Boolean).join('，')
    return { text, hint }
  }

  const priceRows = useSummary(() =>
    ownPrices().map((price) => ({ price, summary: summaryOf(price.kind) })),
  )

  /** One for each client category and unit that has a price anywhere. */
  const clientItemPriceNum = useSummary(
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

  return { isPerSku, priceRows, clientItemPriceNum, openPrices, isOpenSingleChange }
}
