import { groupBy } from '@/foundation/core/collections/collections'
import type {
  CompanyLists,
  ImportItem,
  ImportRow,
  RecognisedRow,
  RelationType,
  UnitEntry,
} from '../types'
import { setSkuList, unitIdOf } from './skus'
import { getPropertyKeyArr, recogniseSpecs, settleSpecs, specsOfRows } from './specs'

/** The rows without a text to group by. Their names, if they have any, still tell them apart. */
export const NO_DATA_KEY = 'no_data_key'

const keyOf = (row: RecognisedRow, relationType: RelationType) =>
  row[relationType] || [NO_DATA_KEY, row.goodsName].filter(Boolean).join('_')

/** Whether the item has a text that the company's goods can be asked for by. */
export const isSought = ({ key }: Pick<ImportItem, 'key'>) => !key.startsWith(NO_DATA_KEY)

export interface Grouping {
  relationType: RelationType
  lists: CompanyLists
  /** Whether new goods start with prices for each SKU. */
  skuPriceEnable: boolean
  /** Spec names are looked up among the company's; else the user names the specs of new goods. */
  readsSpecs: boolean
}

const NO_SPECS = { skuProperty: '', propertyKey: '', skuEnable: 0, hasPropertyArr: [] } as const

function toImportRow(read: RecognisedRow, place: number, by: Grouping): ImportRow {
  const { propertyName, unitName, price, quantity } = read
  const { hasPropertyArr, ...specs } = by.readsSpecs
    ? recogniseSpecs(propertyName, by.lists)
    : NO_SPECS
  return {
    ...specs,
    hasPropertyArr: [...hasPropertyArr],
    propertyName,
    unitName,
    price,
    quantity,
    originItem: read,
    tempStr: `row_${place}`,
    checked: false,
    isNew: true,
    related: false,
    goodsSn: '',
    barCode: read.barCode,
    unitId: unitIdOf(by.lists.units, unitName),
    main: 1,
    rate: 1,
    isOnSale: 1,
    factoryPrice: '',
    tradePrice: '',
    lowestTradePrice: '',
  }
}

/** Its rows name no specs, and all the same unit, which the company has if they name any. */
export const isOneSku = ({ goodsList }: Pick<ImportItem, 'goodsList'>) =>
  goodsList.every(
    ({ originItem, unitId }) =>
      !originItem.propertyName &&
      originItem.unitName === goodsList[0]?.originItem.unitName &&
      (unitId !== undefined || !originItem.unitName),
  )

const SPAN_UNITS: [pattern: RegExp, shelfLifeType: number][] = [
  [/^\d+\s*小时$/, 1],
  [/^\d+\s*[天日]$/, 2],
  [/^\d+\s*个?月$/, 3],
  [/^\d+\s*年$/, 4],
]

/** "18个月" in its own unit. Any other text leaves it open. */
function shelfLifeOf(text: string): Pick<ImportItem, 'shelfLife' | 'shelfLifeType'> {
  const [, shelfLifeType] = SPAN_UNITS.find(([pattern]) => pattern.test(text)) ?? []
  return shelfLifeType ? { shelfLife: parseInt(text, 10), shelfLifeType } : { shelfLife: '' }
}

const mainUnitOf = ({ unitId, unitName }: ImportRow): UnitEntry => ({
  unitId,
  unitName,
  main: 1,
  rate: 1,
  isNew: true,
})

function toItem(key: string, goodsList: ImportRow[], by: Grouping): ImportItem {
  const specs = by.readsSpecs
    ? specsOfRows(goodsList)
    : { skuPropertyGroup: [], skuPropertyValue: [] }
  const [first] = goodsList
  const read = (field: Exclude<keyof RecognisedRow, 'quantity' | 'price'>) =>
    goodsList.find(({ originItem }) => originItem[field])?.originItem[field] ?? ''
  const blandName = read('blandName')
  const category = by.lists.categories.find(({ name }) => name === read('categoryName'))
  const item: ImportItem = {
    key,
    goodsList,
    checked: false,
    imgList: [],
    imgUrl: '',
    goodsName: first?.originItem.goodsName ?? '',
    goodsSn: '',
    spuBarCode: read('spuBarCode'),
    ...specs,
    skuEnable: specs.skuPropertyGroup.length > 0 ? 1 : 0,
    propertyKeyArr: getPropertyKeyArr(specs.skuPropertyGroup, specs.skuPropertyValue),
    skuList: [],
    goodsUnitRelatedList: [],
    skuPriceEnable: by.skuPriceEnable,
    unitInfoList: first && isOneSku({ goodsList }) ? [mainUnitOf(first)] : [],
    purcharseNum: 0,
    purcharseReturnNum: 0,
    totalAmount: 0,
    goodsRelationType: '',
    relationGoodsName: '',
    relationGoodsList: [],
    relatedGoodsUnitRelatedList: [],
    isSingleRelate: '',
    blandName,
    blandId: by.lists.brands.find(({ name }) => name === blandName)?.id,
    // One that the company lacks would look chosen, and be stored as none.
    categoryId: category?.id,
    categoryName: category?.name ?? '',
    specs: read('specs'),
    remark: read('remark'),
    originAddress: read('originAddress'),
    ...shelfLifeOf(read('shelfLife')),
  }
  const settled = by.readsSpecs ? settleSpecs(item) : item
  return { ...settled, skuList: setSkuList(settled, first) }
}

/** One goods item for each text in the field that the rows are grouped by, in the paper's order. */
export function getGoodsListByRule(rows: readonly RecognisedRow[], by: Grouping): ImportItem[] {
  const importRows = rows.map((row, place) => toImportRow(row, place, by))
  const groups = groupBy(importRows, ({ originItem }) => keyOf(originItem, by.relationType))
  return [...groups].map(([key, goodsList]) => toItem(key, goodsList, by))
}

/** One goods item as the paper has it, whatever was made of it since. */
export const refreshGetResultGoodsByKey = (
  rows: readonly RecognisedRow[],
  key: string,
  by: Grouping,
) => getGoodsListByRule(rows, by).find((item) => item.key === key)
