/*
 * Gives the tests small company lists and builders for rows, options and stored goods, where a
 * test names just the fields that matter to it. What is passed in is spread last and replaces the
 * default.
 */
import type { CompanyLists, GoodsOption, MatchedGoods, RecognisedRow } from '../types'
import type { Grouping } from './grouping'
import { readRow } from './paper'

// What the tests of this folder have in common.

export const LISTS: CompanyLists = {
  units: [
    { id: 1, name: '件' },
    { id: 2, name: '箱' },
  ],
  specs: [
    { id: 10, name: '颜色' },
    { id: 20, name: '尺码' },
  ],
  specValues: [
    { id: 11, name: '红', propertyId: 10 },
    { id: 12, name: '蓝', propertyId: 10 },
    { id: 13, name: '混装', propertyId: 10 },
    { id: 21, name: 'M', propertyId: 20 },
    { id: 22, name: 'L', propertyId: 20 },
    { id: 23, name: '混装', propertyId: 20 },
  ],
  categories: [],
  brands: [{ id: 5, name: '晨雾' }],
}

export const BY_NAME: Grouping = {
  relationType: 'goodsName',
  lists: LISTS,
  skuPriceEnable: false,
  readsSpecs: false,
}

/**
 * An empty unitName that is passed in also replaces 件, which gives a row without a unit.
 */
export const read = (row: Partial<RecognisedRow>) => readRow({ unitName: '件', ...row })

/**
 * Nothing is derived from the fields passed in: with another unitId, idUnitId still says 7_1
 * unless it is given too.
 */
export const option = (more: Partial<GoodsOption> = {}): GoodsOption => ({
  goodId: 7,
  idUnitId: '7_1',
  goodsSn: 'A1',
  barCode: '',
  unitId: 1,
  unitName: '件',
  main: 1,
  rate: 1,
  isOnSale: 1,
  skuEnable: 0,
  skuProperty: '[]',
  factoryPrice: 2.5,
  tradePrice: 4,
  lowestTradePrice: '',
  ...more,
})

export const goods = (
  optionList: GoodsOption[],
  more: Partial<MatchedGoods> = {},
): MatchedGoods => ({
  spuId: 70,
  name: '茶',
  imgUrl: '',
  optionList,
  skuPriceEnable: false,
  goodsUnitRelatedList: [],
  ...more,
})
