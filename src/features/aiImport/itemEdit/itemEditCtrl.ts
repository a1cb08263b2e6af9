import { computed, shallowRef } from 'vue'
import { units } from '@/domain/goods/api/dictionaries'
import { pickUnit } from '@/domain/goods/pickers'
import { isSet } from '@/domain/goods/rules/unitPrices'
import { getUserAccResource } from '@/foundation/core/appContext'
import { toNumber } from '@/foundation/core/numbers/exact'
import { toastShow, withSpinner } from '@/foundation/platform'
import { saveEntry, showActions, useUnsavedGuard } from '@/foundation/widgets'
import {
  findItemFault,
  goodsSnOf,
  linkNamedRows,
  mainUnitOf,
  withGoodsSn,
  withMainUnit,
  withNumbers,
  withoutMainUnit,
  withSkus,
} from '../rules/editing'
import { getNeedGoodsSnInfo, PRICE_KEYS, PRICE_NAMES } from '../rules/skus'
import type { ImportItem, SkuPrices } from '../types'
import { useNumberCheck } from './useNumberCheck'
import { useRowLinks } from './useRowLinks'

export interface ItemEditProps {
  item: ImportItem
  /** As the paper has it, to go back to. */
  onPaper: ImportItem
  /** The same, with its spec names looked up among the company's. */
  named: ImportItem
  /** Whether another goods item of the import bears the number. */
  goodsSnIsRepeat(goodsSn: string): boolean
  generateMultipleGoodsSn(amount: number): Promise<string[]>
}

export function useItemEdit(props: ItemEditProps, onDone: (edited: ImportItem) => void) {
  const { onPaper, generateMultipleGoodsSn } = props
  const item = shallowRef(linkNamedRows(props.item))
  const { isDirty, markSaved } = useUnsavedGuard(() => item.value)

  const isStored = Boolean(item.value.goodsRelationType)
  const mainUnit = computed(() => mainUnitOf(item.value))
  const numberCheck = useNumberCheck(props.goodsSnIsRepeat)

  /** New SKUs get numbers where the company has them given. That alone is no work of the user's. */
  async function setGoodsSnWidthNew(): Promise<void> {
    const wasDirty = isDirty.value
    const { skuEnable, skuList } = item.value
    const { needGoodsSnKeys } = getNeedGoodsSnInfo(item.value)
    const lacksOwn = !skuEnable && skuList.length > 0 && !goodsSnOf(item.value)
    const goodsSns = await generateMultipleGoodsSn(lacksOwn ? 1 : needGoodsSnKeys.length)
    const [own = ''] = goodsSns
    if (!own) return
    if (!lacksOwn) item.value = withNumbers(item.value, needGoodsSnKeys, goodsSns)
    else if (!goodsSnOf(item.value)) item.value = withGoodsSn(item.value, own)
    if (!wasDirty) markSaved()
  }

  function change(edited: ImportItem): void {
    item.value = edited
    void setGoodsSnWidthNew()
  }
  void setGoodsSnWidthNew()

  /** Names of units on the paper that the company does not have. */
  const unknownUnits = computed(() => [
    ...new Set(
      item.value.goodsList.flatMap(({ unitId, originItem: { unitName } }) =>
        unitId === undefined && unitName ? unitName : [],
      ),
    ),
  ])

  async function addNewUnit(name: string): Promise<void> {
    const texts = { saidOfSuccess: '单位新增成功！', saidOfFailure: '单位新增失败！' }
    const saved = await withSpinner(saveEntry(units, { ...units.blank, name }, texts))
    if (saved) change(withMainUnit(item.value, saved))
  }

  async function selectUnit(): Promise<void> {
    const unit = await pickUnit({ selectedId: mainUnit.value?.unitId })
    if (unit === undefined) return
    change(unit ? withMainUnit(item.value, unit) : withoutMainUnit(item.value, onPaper))
  }

  function showSelectUnitModal() {
    if (unknownUnits.value.length === 0 || !getUserAccResource('unitEdit')) return selectUnit()
    return showActions([
      ...unknownUnits.value.map((name) => ({
        text: `新增单位“${name}”`,
        run: () => addNewUnit(name),
      })),
      { text: '选择已有单位', run: selectUnit },
    ])
  }

  /** Goods with one SKU have their prices on the item itself. */
  const prices = computed(() => {
    const [sku, ...others] = item.value.skuList
    if (!sku || others.length > 0 || item.value.skuEnable) return []
    const keys = PRICE_KEYS.filter(
      (key) => key !== 'factoryPrice' || getUserAccResource('goodsManPurchasePrice'),
    )
    return keys.map((key) => ({
      ...{ key, label: PRICE_NAMES[key] },
      value: isSet(sku[key]) ? toNumber(sku[key]) : null,
    }))
  })

  function setSingleSkuPrice(key: keyof SkuPrices, price: number | null | undefined): void {
    const skuList = item.value.skuList.map((sku) => ({ ...sku, [key]: price ?? '' }))
    item.value = withSkus(item.value, skuList)
  }

  function confirmUpdateModal(): void {
    const { value: edited } = item
    const fault = findItemFault(edited) ?? numberCheck.faultOf(goodsSnOf(edited))
    if (fault) return toastShow(fault)
    onDone(edited)
  }

  return {
    ...{ item, isStored, mainUnit, unknownUnits, prices, numberCheck },
    rowLinks: useRowLinks(props, item, change),
    goodsSn: computed(() => goodsSnOf(item.value)),
    setName: (goodsName: string) => (item.value = { ...item.value, goodsName }),
    setGoodsSn: (goodsSn: string) => (item.value = withGoodsSn(item.value, goodsSn)),
    ...{ showSelectUnitModal, setSingleSkuPrice, confirmUpdateModal },
  }
}
