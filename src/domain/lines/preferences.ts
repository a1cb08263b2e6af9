import { companyKey } from '@/foundation/core/accountStore'
import { localStore } from '@/foundation/core/keyValueStore'
import type { SortInfo } from './rules/lineSort'
import type { StockFigures } from './rules/types'

export const MUL_SPEC_DATA = { SINGLE_MODEL: 'single', GOOD_MODEL: 'goods' } as const

/** Whether the picker lists SKUs or goods items. */
export type SelectModel = (typeof MUL_SPEC_DATA)[keyof typeof MUL_SPEC_DATA]

export const SALE_SHOW_STORE_TYPE = {
  currentNumber: '当前库存',
  availableNumber: '可用库存',
} as const

export type StoreShowType = (typeof SALE_SHOW_STORE_TYPE)[keyof typeof SALE_SHOW_STORE_TYPE]

function storeShowKey(model: SelectModel): string {
  const isSingle = model === MUL_SPEC_DATA.SINGLE_MODEL
  return keyOf(isSingle ? 'commodityFilterSingleShowStore' : 'commodityFilterGoodsShowStore')
}

/** Which stock figure the goods lists of this company show on this device. */
export function getSaleStoreShowType(model: SelectModel): StoreShowType {
  const { currentNumber, availableNumber } = SALE_SHOW_STORE_TYPE
  return localStore.get(storeShowKey(model)) === availableNumber ? availableNumber : currentNumber
}

export function setSaleStoreShowType(model: SelectModel, type: StoreShowType): void {
  localStore.set(storeShowKey(model), type)
}

export const stockLabel = (type: StoreShowType) =>
  type === SALE_SHOW_STORE_TYPE.availableNumber ? '可用' : '库存'

export function shownStock(stock: StockFigures, type: StoreShowType) {
  return type === SALE_SHOW_STORE_TYPE.availableNumber ? stock.availableNumber : stock.number
}

/** Printing reads it, so that the receipt lists the goods as the screen does. */
export function setLocalSortInfo(sort: SortInfo): void {
  localStore.setJson('localSortInfo', { ...sort, sortIndex: sort.property })
}

const scanViewKey = () => keyOf('isShowMultipleItems')

/** Whether scan results show as a plain list. Nothing while the user has not chosen. */
export function getIsShowSpuView(): boolean | undefined {
  const stored = localStore.get(scanViewKey())
  return stored ? stored === 'true' : undefined
}

export function setIsShowSpuView(isList: boolean): void {
  localStore.set(scanViewKey(), String(isList))
}

function keyOf(name: string): string {
  return companyKey(`${name}_cid_`)
}
