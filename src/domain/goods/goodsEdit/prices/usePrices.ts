import { computed, toRaw } from 'vue'
import { defineWindow, whileHere } from '@/foundation/platform'
import { useSummary } from '@/foundation/services'
import { getClientItems } from '../../api/clientItems'
import { MAIN_UNIT } from '../../rules/unitChain'
import {
  fillBlankPrices,
  isSet,
  type PriceKind,
  priceOf,
  withPricesOf,
} from '../../rules/unitPrices'
import { wasOpenSingle } from '../devicePreferences'
import type { GoodsEditor } from '../editor'
import { clientPrices, type NamedPrice, ownPrices, priceRange } from './priceKinds'

const editUnitPrices = defineWindow(() => import('./UnitPricesWindow.vue'))
const editSkuPrices = defineWindow(() => import('./SkuPricesWindow.vue'))

export function usePrices(editor: GoodsEditor) {
  const isPerSku = computed(() => editor.draft.multSpecIsOpen && editor.draft.isOpenSingle)
  const holders = computed(() =>
    isPerSku.value ? editor.draft.selectedSpecList : [editor.draft.single],
  )

  // A changed price gives its holder new `units`, so what is in them need not be watched.
  const valuesOfHolders = computed(() => holders.value.map(({ units }) => toRaw(units)))
  const pricesOf = (unitKey: number, kind: PriceKind) =>
    valuesOfHolders.value.map((units) => priceOf(units, unitKey, kind))

  /** The main unit's price, and below it the other units' or how many SKUs still lack theirs. */
  function summaryOf(kind: PriceKind): { text: string; hint: string } {
    const [text = '', ...others] = editor.draft.unitList.map(({ key, unitName }) => {
      const range = priceRange(pricesOf(key, kind))
      return range && unitName ? `${range}/${unitName}` : range
    })
    const lacking = pricesOf(MAIN_UNIT, kind).filter((price) => price === '').length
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
    if (!price) editor.clientItems ??= await whileHere(getClientItems({ priceEnable: true }))
    if (isPerSku.value) return editSkuPrices({ editor, first: price ?? clientPrices(editor)[0] })
    const units = await editUnitPrices({ editor, price })
    if (units) editor.draft.single.units = units
  }

  /** Unless the shared prices were changed, switching off and on again loses no SKU's own. */
  let sharedAtSwitch = describeShared()

  function describeShared(): string {
    return JSON.stringify(editor.draft.single.units)
  }

  function isOpenSingleChange(isOn = false): void {
    const { draft } = editor
    const { single, selectedSpecList: skus, unitList } = draft
    draft.isOpenSingle = isOn
    wasOpenSingle.value = isOn
    if (!isOn) {
      single.units = withPricesOf(single.units, skus[0]?.units ?? {}, unitList)
      sharedAtSwitch = describeShared()
      return
    }
    const wasRepriced = describeShared() !== sharedAtSwitch
    for (const sku of skus) {
      sku.units = wasRepriced
        ? withPricesOf(sku.units, single.units, unitList)
        : fillBlankPrices(sku.units, single.units)
    }
  }

  return { isPerSku, priceRows, clientItemPriceNum, openPrices, isOpenSingleChange }
}
