import { computed, type Ref, shallowRef } from 'vue'
import { useQuotationMaker } from '@/features/sales/useQuotationMaker'
import { parseBig } from '@/foundation/core/numbers/exact'
import { ServerConfig } from '@/foundation/core/serverConfig'
import {
  defineWindow,
  go,
  showAlert,
  showPrompt,
  toastShow,
  useLoad,
  useScreen,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { showMenu } from '@/foundation/widgets'
import { getClientPrices, getGoodsList, getPricedClientItems } from '../api'
import type { ShareableGoods, SharedGoods, SkuEntry, UnitEntry } from '../types'
import {
  goodsSnsOf,
  isTooHigh,
  quotedGoods,
  withCategoryPrices,
  withSkuPrice,
  withTradePrice,
  withUnitPrice,
} from '../../rules/batchPrices'
import { useBatchShare } from '../sharing/useBatchShare'
import { priceRows } from './priceRows'

const openQuotationMade = defineWindow(() => import('./QuotationMadeWindow.vue'))

/** Makes a quotation of the goods at their temporary prices, which can then be exported. */
function useSharedQuotation(
  selectedGoods: Readonly<Ref<readonly SharedGoods[]>>,
  { clientId, clientName }: { clientId?: number; clientName?: string },
) {
  const makeQuotation = useQuotationMaker(
    (priceOrderId) => priceOrderId && openQuotationMade({ priceOrderId }),
  )
  return () => {
    if (selectedGoods.value.length === 0) return toastShow('你没有选择商品')
    const client = clientId ? { val: clientId, text: clientName ?? '' } : undefined
    return makeQuotation(quotedGoods(selectedGoods.value), client)
  }
}

const idsOf = (list: readonly { spuId?: number }[] = []) => [
  ...new Set(list.flatMap(({ spuId }) => spuId ?? [])),
]

/** Asks for a price for this share. Nothing when it was dismissed or refused. */
async function askPrice(current?: number): Promise<string | undefined> {
  const entry = await showPrompt('临时改价', {
    buttons: ['确认'],
    placeholder: '请输入销售价',
    defaultText: current ? String(current) : '',
    inputmode: 'decimal',
    drops: /[^\d.,]/g,
    // Half a number, as "1.2.3", would count as 0. An empty entry is meant as 0.
    check: (text) => (text && !parseBig(text) ? '请输入正确的价格' : undefined),
  })
  if (entry === undefined || !isTooHigh(entry)) return entry
  await showAlert('价格需小于1亿！')
}

export function usePriceSharing() {
  const screen = useScreen<'eventmenu.modifyPriceSharing'>()
  const { isSelectedGoodsList, goodsItemList, ...client } = screen.params

  /** They live with this screen alone, so no other share ever sees their prices. */
  const selectedGoods = shallowRef<readonly SharedGoods[]>([])
  const load = useLoad(async () => {
    const spuIds = idsOf(isSelectedGoodsList?.length ? isSelectedGoodsList : goodsItemList)
    selectedGoods.value = spuIds.length > 0 ? await getGoodsList(spuIds) : []
    return selectedGoods.value
  })

  const places = () => ServerConfig.pricePrecision
  function change({ spuId }: SharedGoods, changed: (goods: SharedGoods) => SharedGoods) {
    selectedGoods.value = selectedGoods.value.map((goods) =>
      goods.spuId === spuId ? changed(goods) : goods,
    )
  }

  async function updateGoodsPrice(goods: SharedGoods, unit?: UnitEntry) {
    const entry = await askPrice(unit ? unit.price : goods.tradePrice)
    if (entry === undefined) return
    change(goods, (latest) =>
      unit ? withUnitPrice(latest, unit, entry, places()) : withTradePrice(latest, entry, places()),
    )
  }

  async function updateSkusPrice(goods: SharedGoods, sku: SkuEntry) {
    const entry = await askPrice(sku.price)
    if (entry !== undefined) change(goods, (latest) => withSkuPrice(latest, sku, entry, places()))
  }

  async function selectClientClassify(clientItemId: number) {
    if (selectedGoods.value.length === 0) return showAlert('请添加分享商品')
    const asked = getClientPrices(clientItemId, goodsSnsOf(selectedGoods.value))
    const prices = await withSpinner(asked)
    selectedGoods.value = withCategoryPrices(selectedGoods.value, prices, places())
    if (prices.every(({ price }) => price === undefined))
      return toastShow('该客户分类没有这些商品的价格')
    toastShow('批量设置成功', { duration: 'short' })
  }

  async function openSelectClientClassify(tap: Event) {
    const items = await whileHere(getPricedClientItems())
    if (items.length === 0) return toastShow('还没有启用价格的客户分类')
    await showMenu(
      tap,
      items.map(({ id, name }) => ({ text: name, run: () => selectClientClassify(id) })),
    )
  }

  /** The goods that are here keep their temporary prices; only new ones are read. */
  async function takeSelection(chosen: readonly ShareableGoods[]) {
    const present = new Map(selectedGoods.value.map((goods) => [goods.spuId, goods]))
    const added = idsOf(chosen).filter((spuId) => !present.has(spuId))
    const loaded = added.length > 0 ? await withSpinner(getGoodsList(added)) : []
    for (const goods of loaded) present.set(goods.spuId, goods)
    selectedGoods.value = idsOf(chosen).flatMap((spuId) => present.get(spuId) ?? [])
  }

  const addShareGoods = () =>
    go('eventmenu.wechatSelectGoodsList', {
      sourcePage: 'modifyPriceSharingPage',
      chosen: selectedGoods.value,
      onChosen: takeSelection,
    })

  function deleteGoods({ spuId }: SharedGoods) {
    selectedGoods.value = selectedGoods.value.filter((goods) => goods.spuId !== spuId)
  }

  return {
    load,
    selectedGoods,
    updateGoodsPrice,
    updateSkusPrice,
    openSelectClientClassify,
    addShareGoods,
    deleteGoods,
    rows: computed(() => priceRows(selectedGoods.value)),
    sharing: useBatchShare(selectedGoods, client.isFromClientMasketingCenter),
    generateQuotation: useSharedQuotation(selectedGoods, client),
  }
}
