import { getCategoryChildIds } from '@/foundation/core/collections/categories'
import type { SaleState } from '../types/list'
import type { Category, Flag } from '../types'

export interface Named {
  id: number
  name: string
}

interface PriceBounds {
  min?: number
  max?: number
}

/** What the user narrows a list of goods by. */
export interface GoodsInfo {
  /** The words searched for, in the fields that `inputKey` names. */
  name: string
  inputKey: InputKey
  category: Named | null
  blands: Named[] | null
  /** They choose whose stock is shown, and leave no goods out. */
  storehouses: Named[] | null
  isOnSale: SaleState | ''
  hasPic: Flag | ''
  /** Published in the album. */
  postStatus: Flag | ''
  /** With a SKU on sale in the micro-shop. */
  wechatShopOnsaleStatus: Flag | ''
  specs: string
  remark: string
  tradePrice: PriceBounds
  factoryPrice: PriceBounds
}

export const noGoodsFilters = (): GoodsInfo => ({
  name: '',
  inputKey: '',
  category: null,
  blands: null,
  storehouses: null,
  isOnSale: '',
  hasPic: '',
  postStatus: '',
  wechatShopOnsaleStatus: '',
  specs: '',
  remark: '',
  tradePrice: {},
  factoryPrice: {},
})

export const INPUT_KEYS = [
  { value: '', text: '全部', fields: ['barCode', 'goodsSn', 'name', 'skuBarCode', 'skuSn'] },
  { value: 'name', text: '名称', fields: ['name'] },
  { value: 'goodsSn', text: '货号', fields: ['goodsSn', 'skuSn'] },
  { value: 'barCode', text: '条码', fields: ['barCode', 'skuBarCode'] },
] as const

export type InputKey = (typeof INPUT_KEYS)[number]['value']

export const inputKeyOf = (value: InputKey) =>
  INPUT_KEYS.find((key) => key.value === value) ?? INPUT_KEYS[0]

export function joinPlaceholderName(value: InputKey): string {
  const searched = INPUT_KEYS.filter((key) => key.value && (!value || key.value === value))
  return searched.map((key) => key.text).join('/')
}

const idsStr = (chosen: Named[] | null) => (chosen ?? []).map(({ id }) => id).join(',')

/** The fields of the list request. A category includes those below it. */
export function toQueryCondition(goodsInfo: GoodsInfo, allCategoryList: readonly Category[] = []) {
  const { name, blands, isOnSale, hasPic, specs, remark, tradePrice, factoryPrice } = goodsInfo
  const searchedFields = name ? inputKeyOf(goodsInfo.inputKey).fields : []
  return {
    ...Object.fromEntries(searchedFields.map((field) => [field, name])),
    categoryIdsStr: getCategoryChildIds(allCategoryList, goodsInfo.category?.id),
    blandId: blands?.length === 1 ? idsStr(blands) : '',
    blandIdsStr: idsStr(blands),
    storehouseIdsStr: idsStr(goodsInfo.storehouses),
    isOnSale,
    hasPic,
    postStatus: goodsInfo.postStatus,
    wechatShopOnsaleStatus: goodsInfo.wechatShopOnsaleStatus,
    specs,
    remark,
    tradePriceBegin: tradePrice.min ?? '',
    tradePriceEnd: tradePrice.max ?? '',
    factoryPriceBegin: factoryPrice.min ?? '',
    factoryPriceEnd: factoryPrice.max ?? '',
  }
}

export interface GoodsSort {
  /** Empty for the back end's own order. */
  sidx: string
  sord: string
}

/** A field starts descending, and turns round when it is chosen again. */
export function nextSort(current: GoodsSort, sidx: string): GoodsSort {
  if (!sidx) return { sidx, sord: '' }
  return { sidx, sord: sidx === current.sidx && current.sord === 'desc' ? 'asc' : 'desc' }
}
