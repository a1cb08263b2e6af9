/*
 * Holds the draft of one imported goods item while the user edits it, and hands the result to
 * onDone once it passes the checks. The draft is a single shallow ref that the price, unit and row
 * helpers share, and every edit replaces the whole item. Edits to units, specs or row links go
 * through `change`, which reprices by rates and then asks for missing goods numbers; names,
 * numbers, barcodes and prices are written straight to the draft. Confirming looks for faults
 * first and validates the form last.
 */
import { computed, shallowRef } from 'vue'
import { pickUnit } from '@/domain/goods/pickers'
import { uniqueArray } from '@/foundation/core/collections/collections'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { toastShow, withSpinner } from '@/foundation/platform'
import { showActions, useForm, useUnsavedGuard } from '@/foundation/widgets'
import type { ImportItems } from '../result/useImportItems'
import type { Road } from '../roads'
import {
  findItemFault,
  goodsSnOf,
  withGoodsSn,
  withNumbers,
  withTypedNumber,
} from '../rules/editing/goodsNumbers'
import {
  pricedByRates,
  startEditing,
  withMainUnit,
  withoutMainUnit,
  withUnits,
} from '../rules/editing/mainUnit'
import { withoutUnused, withSpecs } from '../rules/editing/newSkus'
import { mainUnitOf, withSkus } from '../rules/editing/rowLinks'
import { getNeedGoodsSnInfo } from '../rules/skus'
import type { ImportItem } from '../types'
import { openSkuBarCodes, openSkuNumbers, openUpdateProperty, openUpdateUnit } from '../windows'
import { useItemPrices } from './useItemPrices'
import { useNewUnits } from './useNewUnits'
import { useNumberCheck } from './useNumberCheck'
import { useRowLinks } from './useRowLinks'

export interface ItemEditProps {
  item: ImportItem
  /**
   * Its completesInList decides whether an edit of the row links keeps all SKUs or first goes
   * through withoutUnused.
   */
  road: Road
  goods: ImportItems
}

/**
 * 2 gives "2个未设置", and 0 gives "已设置".
 */
const lackingText = (count: number) => (count > 0 ? `${count}个未设置` : '已设置')

export function useItemEdit(props: ItemEditProps, onDone: (edited: ImportItem) => void) {
  const { asOnPaper, generateMultipleGoodsSn, updateLists } = props.goods
  // Read from the item as it was handed in, not from the draft, so it stays the same through all
  // edits. It tells which units the paper names, and is what withoutMainUnit gets when the main
  // unit is taken away.
  const onPaper = asOnPaper(props.item)
  // Being shallow, the ref notices only a new object. Changing a field of item.value in place
  // would update neither the view nor the computed values.
  const item = shallowRef(startEditing(props.item))
  const { isDirty, markSaved } = useUnsavedGuard(() => item.value)
  const { validate } = useForm()

  const mainUnit = computed(() => mainUnitOf(item.value))
  const needs = computed(() => getNeedGoodsSnInfo(item.value))
  const numberCheck = useNumberCheck((goodsSn) => props.goods.goodsSnIsRepeat(goodsSn, props.item))
  const newUnits = useNewUnits(item, onPaper, updateLists)

  /** New SKUs get numbers where the company has them given. That alone is no work of the user's. */
  async function setGoodsSnWidthNew(): Promise<void> {
    const { skuEnable, skuList } = item.value
    const { needGoodsSnKeys } = needs.value
    const lacksOwn = !skuEnable && skuList.length > 0 && !goodsSnOf(item.value)
    // Goods without specs need one number for themselves, others one for each key that lacks it:
    // three keys ask for three numbers.
    const goodsSns = await generateMultipleGoodsSn(lacksOwn ? 1 : needGoodsSnKeys.length)
    const [own] = goodsSns
    // Without a first number there is nothing to hand out, and the draft stays as it is.
    if (!own) return
    // Has to be read before the draft is written, since the write itself makes it dirty. It is
    // read after the wait, so edits made meanwhile count as the user's.
    const wasDirty = isDirty.value
    // Writes to the draft as it is now, not as it was before the wait. The second branch looks
    // again for a number, so one typed in the meantime is not overwritten.
    if (!lacksOwn) item.value = withNumbers(item.value, needGoodsSnKeys, goodsSns)
    else if (!goodsSnOf(item.value)) item.value = withGoodsSn(item.value, own)
    if (!wasDirty) markSaved()
  }

  // Needs the draft from before the edit too, so it compares before it replaces. The numbers come
  // afterwards because the edit may have brought SKUs that lack one.
  function change(edited: ImportItem): void {
    item.value = pricedByRates(item.value, edited, ServerConfig.pricePrecision)
    void setGoodsSnWidthNew()
  }
  void setGoodsSnWidthNew()

  async function addUnit(name: string): Promise<void> {
    const unit = await newUnits.addNewUnit(name)
    if (unit) change(withMainUnit(item.value, unit))
  }

  async function selectUnit(): Promise<void> {
    const others = item.value.unitInfoList.filter(({ main }) => !main)
    const unit = await pickUnit({
      selectedId: mainUnit.value?.unitId,
      usedIds: others.flatMap(({ unitId }) => unitId ?? []),
    })
    // Undefined means the picker was closed without a choice, and nothing changes. An empty
    // choice, by contrast, takes the main unit away.
    if (unit === undefined) return
    change(unit ? withMainUnit(item.value, unit) : withoutMainUnit(item.value, onPaper))
  }

  // The extra menu appears only if rows wait for units that the company lacks and the user may add
  // them; otherwise the picker opens at once.
  function showSelectUnitModal() {
    const { waiting, mayAdd } = newUnits
    if (waiting.value.length === 0 || !mayAdd) return selectUnit()
    return showActions([
      ...waiting.value.map((name) => ({ text: `新增单位“${name}”`, run: () => addUnit(name) })),
      { text: '选择已有单位', run: selectUnit },
    ])
  }

  async function showUnits(): Promise<void> {
    const units = await openUpdateUnit({ item: item.value, updateAllUnitList: updateLists })
    if (units?.isUpdateUnit) change(withUnits(item.value, units))
  }

  async function showSpecs(): Promise<void> {
    const answer = await openUpdateProperty({ item: item.value })
    if (!answer?.isUpdateProperty) return
    // The lists must be fresh before asOnPaper looks the spec names up, or values added in the
    // window would not be found.
    await withSpinner(updateLists())
    const named = asOnPaper(item.value, true)
    change(withSpecs(item.value, answer.skuPropertyList, named))
  }

  async function showNumbers(): Promise<void> {
    const { skuList: goodsList } = item.value
    const skuList = await openSkuNumbers({ goodsList, generateMultipleGoodsSn })
    // Assigned without `change`: the window returns the same kind of SKU list with other numbers,
    // so no repricing is wanted and no numbers need generating.
    if (skuList) item.value = withSkus(item.value, skuList)
  }

  async function showBarCodes(): Promise<void> {
    const skuList = await openSkuBarCodes({ goodsList: item.value.skuList })
    if (skuList) item.value = withSkus(item.value, skuList)
  }

  /** A check of the number that still runs holds nobody up. */
  function confirmUpdateModal(): void {
    // Once there are specs, the number that was typed for the goods may be nobody's.
    const { skuEnable, skuList } = item.value
    const numbers = skuEnable ? skuList.map(({ goodsSn }) => goodsSn) : [goodsSnOf(item.value)]
    // Faults of the item come before taken numbers, and only the first one is shown. faultOf reads
    // what earlier checks have found and asks the server nothing.
    const fault = findItemFault(item.value) ?? numbers.map(numberCheck.faultOf).find(Boolean)
    if (fault) return toastShow(fault)
    // withTypedNumber is applied only to what is handed over; the draft itself stays as typed.
    if (validate()) onDone(withTypedNumber(item.value))
  }

  // isStored is read once, at setup, whereas the computed entries follow the draft.
  return {
    item,
    mainUnit,
    numberCheck,
    isStored: Boolean(item.value.goodsRelationType),
    unitHint: computed(() => {
      // Joining with closing and opening quotes lets the outer pair fit: 箱 and 袋 read as “箱”“袋”.
      // No names give an empty text, and so no hint.
      const names = newUnits.waiting.value.join('”“')
      return names && `还没有单位“${names}”`
    }),
    prices: useItemPrices(item),
    rowLinks: useRowLinks(item, props.goods, newUnits, (edited) =>
      change(props.road.completesInList ? edited : withoutUnused(edited)),
    ),
    goodsSn: computed(() => goodsSnOf(item.value)),
    numbersText: computed(() => {
      const { length } = needs.value.needGoodsSnKeys
      const numbers = item.value.skuList.map((sku) => sku.goodsSn)
      // Three missing numbers show "3个未设置"; once none is missing, the distinct numbers themselves
      // are listed.
      return length > 0 ? lackingText(length) : uniqueArray(numbers).join('、')
    }),
    barCodesText: computed(() => lackingText(needs.value.needBarCodeKeys.length)),
    setName: (goodsName: string) => (item.value = { ...item.value, goodsName }),
    setGoodsSn: (goodsSn: string) => (item.value = withGoodsSn(item.value, goodsSn)),
    showSelectUnitModal,
    showUnits,
    showSpecs,
    showNumbers,
    showBarCodes,
    confirmUpdateModal,
  }
}
