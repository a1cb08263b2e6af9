/*
 * Keeps the choice of stock figure for the goods lists, and gives the figure and short label that
 * go with it. Reading and writing both go through one remembered value per list, so what the
 * setter stores is what the getter returns next. The label and figure helpers hold no state and
 * take the chosen type from their caller.
 */
import { remembered } from '@/foundation/core/remembered'
import type { StockFigures } from './rules/types'

export const MUL_SPEC_DATA = { SINGLE_MODEL: 'single', GOOD_MODEL: 'goods' } as const

/** Whether the picker lists SKUs or goods items. */
export type SelectModel = (typeof MUL_SPEC_DATA)[keyof typeof MUL_SPEC_DATA]

export const SALE_SHOW_STORE_TYPE = {
  currentNumber: '当前库存',
  availableNumber: '可用库存',
} as const

export type StoreShowType = (typeof SALE_SHOW_STORE_TYPE)[keyof typeof SALE_SHOW_STORE_TYPE]

/**
 * The list is part of the stored name, so SKUs and goods items keep separate choices: 'single'
 * gives `commodityFilterSingleShowStore_cid_`.
 */
function showsAvailable(model: SelectModel) {
  const { currentNumber, availableNumber } = SALE_SHOW_STORE_TYPE
  const list = model === MUL_SPEC_DATA.SINGLE_MODEL ? 'Single' : 'Goods'
  const name = `commodityFilter${list}ShowStore_cid_`
  return remembered(name, { for: 'company', as: [availableNumber, currentNumber] })
}

/** Which stock figure the goods lists show. */
export const getSaleStoreShowType = (model: SelectModel): StoreShowType =>
  SALE_SHOW_STORE_TYPE[showsAvailable(model).value ? 'availableNumber' : 'currentNumber']

export function setSaleStoreShowType(model: SelectModel, type: StoreShowType): void {
  showsAvailable(model).value = type === SALE_SHOW_STORE_TYPE.availableNumber
}

export const stockLabel = (type: StoreShowType) =>
  type === SALE_SHOW_STORE_TYPE.availableNumber ? '可用' : '库存'

/**
 * A figure that the stock lacks comes back as undefined; the other one does not stand in.
 */
export function shownStock(stock: StockFigures, type: StoreShowType) {
  return type === SALE_SHOW_STORE_TYPE.availableNumber ? stock.availableNumber : stock.number
}

/** Whether scan results show as a plain list. Nothing while nobody has chosen. */
export const isPlainScanView = remembered('isShowMultipleItems_cid_', {
  for: 'company',
  // False passes as well as true, so a refusal of the plain list differs from no choice.
  as: (kept: unknown) => typeof kept === 'boolean',
})
