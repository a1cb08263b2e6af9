import { parseSkuProperty, specText } from '@/domain/goods/rules/skuName'
import { groupBy, uniqueArray } from '@/foundation/core/collections/collections'
import {
  GOODS_RELATION_TYPE,
  type GoodsOption,
  type GoodsRelationType,
  type ImportItem,
  type ImportRow,
  type ImportSku,
  type MatchedGoods,
  type RecognisedRow,
  type RelationType,
  SINGLE_RELATION_TYPE,
  type SpecCombination,
} from '../types'
import { isOneSku, isSought } from './grouping'
import { isSameSku } from './skus'
import { addValues, sortedSpecs, specKeyOf, toSpecValue } from './specs'

/** How a road ties the rows of the paper to the SKUs of a goods item. */
export interface Linking {
  findOption(
    row: ImportRow,
    options: readonly ImportSku[],
    styleNumbers: ReadonlySet<string>,
  ): ImportSku | undefined
  /** Whether a linked row costs what the SKU's record says, also where the paper has a price. */
  takesStoredPrice(sku: ImportSku): boolean
}

function toSku(option: GoodsOption): ImportSku {
  const specs = option.skuEnable ? parseSkuProperty(option.skuProperty) : []
  return {
    goodId: option.goodId,
    goodsSn: option.goodsSn,
    barCode: option.barCode,
    unitId: option.unitId || undefined,
    unitName: option.unitName,
    main: option.main,
    rate: option.rate,
    isOnSale: option.isOnSale,
    factoryPrice: option.factoryPrice,
    tradePrice: option.tradePrice,
    lowestTradePrice: option.lowestTradePrice,
    tempStr: option.idUnitId,
    isNew: false,
    related: SINGLE_RELATION_TYPE.relation,
    skuEnable: option.skuEnable,
    skuProperty: specs.length > 0 ? option.skuProperty : '',
    propertyKey: specKeyOf(specs),
    propertyName: specText(specs),
  }
}

/** What the goods item has now, as the members of an import item. */
export function storedPartsOf(goods: MatchedGoods) {
  const { imgUrl, optionList, goodsUnitRelatedList, skuPriceEnable } = goods
  const skus = optionList.map(toSku)
  const specs = skus.flatMap(({ skuProperty }) => parseSkuProperty(skuProperty))
  const units = uniqueArray(skus, ({ unitId }) => unitId ?? 0)
  return {
    imgUrl,
    skuList: skus,
    relationGoodsList: skus,
    skuEnable: specs.length > 0 ? 1 : 0,
    skuPriceEnable,
    skuPropertyGroup: uniqueArray(
      specs.map(({ pid, pname }) => ({ id: pid, name: pname })),
      'id',
    ),
    skuPropertyValue: addValues([], specs.map(toSpecValue)),
    propertyKeyArr: uniqueArray(
      skus
        .filter(({ propertyKey }) => propertyKey)
        .map(({ propertyKey = '', skuProperty, propertyName }): SpecCombination => ({
          key: propertyKey,
          skuProperty,
          skuPropertyName: propertyName,
        })),
      'key',
    ),
    unitInfoList: units.map(({ unitId, unitName, main, rate }) => ({
      unitId,
      unitName,
      main,
      rate,
      isNew: false,
    })),
    goodsUnitRelatedList,
    relatedGoodsUnitRelatedList: goodsUnitRelatedList,
  } satisfies Partial<ImportItem>
}

/**
 * Whether one row without specs stands for a goods item with one SKU: then it needs no number.
 * With `isAddUnit` the paper counts in a unit that the company does not have.
 */
function singleRelationOf(
  { goodsList }: Pick<ImportItem, 'goodsList'>,
  { optionList }: MatchedGoods,
): ImportItem['isSingleRelate'] {
  const [row, ...others] = goodsList
  const [option, ...more] = optionList
  if (!row || !option || others.length > 0 || more.length > 0) return ''
  const { unitName, propertyName } = row.originItem
  if (propertyName || option.skuEnable) return ''
  if (!unitName) return 'auto'
  if (row.unitId === undefined) return 'isAddUnit'
  return row.unitId === option.unitId ? 'auto' : ''
}

/** The row becomes one unit of a SKU. It keeps its quantity. */
const rowAsSku = (row: ImportRow, sku: ImportSku): ImportRow => ({ ...row, ...sku, checked: true })

const ROW_CODES = ['goodsSn', 'barCode'] as const

/** Lines that print several of one of these texts are several articles. */
const areSeveralArticles = (rows: readonly ImportRow[], texts: readonly (keyof RecognisedRow)[]) =>
  texts.some(
    (text) => uniqueArray(rows.flatMap(({ originItem }) => originItem[text] || [])).length > 1,
  )

const bearsCodeOf = ({ originItem }: ImportRow, sku: Pick<ImportSku, 'goodsSn' | 'barCode'>) =>
  ROW_CODES.some((code) => originItem[code] && originItem[code] === sku[code])

/** A number that lines print with several specs is that of the style, and tells none of its SKUs. */
function styleNumbersOf(rows: readonly ImportRow[]): ReadonlySet<string> {
  const byNumber = groupBy(rows, ({ originItem }) => originItem.goodsSn)
  const specsOf = (alike: readonly ImportRow[]) =>
    uniqueArray(alike.map(({ originItem }) => sortedSpecs(originItem.propertyName)))
  return new Set(
    [...byNumber].flatMap(([goodsSn, alike]) => (specsOf(alike).length > 1 ? goodsSn : [])),
  )
}

const asUnlinked = (row: ImportRow): ImportRow => ({
  ...row,
  goodsSn: '',
  checked: false,
  isNew: true,
  related: false,
})

/** `item` is as the paper has it. A row for which the goods item has no SKU waits for the user. */
export function linkGoods(
  item: ImportItem,
  goods: MatchedGoods,
  goodsRelationType: GoodsRelationType,
  { findOption, takesStoredPrice }: Linking,
): ImportItem {
  const stored = storedPartsOf(goods)
  const isSingleRelate = singleRelationOf(item, goods)
  const styleNumbers = styleNumbersOf(item.goodsList)
  const optionOf = (row: ImportRow) =>
    findOption(row, stored.skuList, styleNumbers) ??
    (isSingleRelate === 'auto' ? stored.skuList[0] : undefined)
  const options = new Map(item.goodsList.map((row) => [row, optionOf(row)]))
  const rowsBySku = groupBy(item.goodsList, (row) => options.get(row))
  /** Of the lines that all seem to be one of these, only that with its code is. */
  const doubtful = new Set(
    [...rowsBySku].flatMap(([sku, rows]) => (areSeveralArticles(rows, ROW_CODES) ? [sku] : [])),
  )
  const goodsList = item.goodsList.map((row) => {
    const option = options.get(row)
    return option && (!doubtful.has(option) || bearsCodeOf(row, option))
      ? { ...rowAsSku(row, option), price: takesStoredPrice(option) ? '' : row.price }
      : asUnlinked(row)
  })
  return {
    ...item,
    ...stored,
    goodsList,
    isSingleRelate,
    goodsRelationType,
    goodsName: goods.name || item.goodsName,
    checked: goodsList.some(({ checked }) => checked),
    relationGoodsSpuId: goods.spuId,
    relationGoodsName: goods.name || item.goodsName,
  }
}

/** The item after the company has stored its goods. Its rows keep what the user entered. */
export function asStored(item: ImportItem, goods: MatchedGoods): ImportItem {
  const stored = storedPartsOf(goods)
  const skuOf = ({ goodsSn, unitId }: ImportRow) =>
    stored.skuList.find((sku) => sku.goodsSn === goodsSn && sku.unitId === unitId)
  return {
    ...item,
    ...stored,
    goodsList: item.goodsList.map((row) => {
      const sku = row.related ? skuOf(row) : undefined
      return sku ? { ...row, ...sku } : row
    }),
    goodsRelationType: item.goodsRelationType || GOODS_RELATION_TYPE.auto,
    relationGoodsSpuId: goods.spuId,
    relationGoodsName: goods.name || item.goodsName,
  }
}

const bears = (goods: MatchedGoods, key: string, relationType: RelationType) =>
  relationType === 'goodsName'
    ? goods.name === key
    : goods.optionList.some((option) => option[relationType] === key)

/**
 * The company's goods item that a goods item of the paper is, if only one can be meant. The back end
 * does not say what it has found by which text.
 */
export function findGoodsOf(
  item: ImportItem,
  candidates: readonly MatchedGoods[],
  relationType: RelationType,
): MatchedGoods | undefined {
  if (!isSought(item)) return undefined
  const found = candidates.filter((goods) => bears(goods, item.key, relationType))
  if (found.length < 2) return found[0]
  const numbers = item.goodsList.flatMap(({ originItem }) => originItem.goodsSn || [])
  const byNumber = found.filter(({ optionList }) =>
    optionList.some(({ goodsSn }) => numbers.includes(goodsSn)),
  )
  return byNumber.length === 1 ? byNumber[0] : undefined
}

/** Whether a row prints a number or a barcode of the goods. */
const bearsPrintedCode = ({ optionList }: MatchedGoods, { goodsList }: ImportItem) =>
  goodsList.some((row) =>
    optionList.some(
      (option) =>
        bearsCodeOf(row, option) ||
        (option.barCode && option.barCode === row.originItem.spuBarCode),
    ),
  )

/** By the rows' own numbers and barcodes, whatever the goods item is called. */
export function findGoodsByCodes(item: ImportItem, candidates: readonly MatchedGoods[]) {
  const found = candidates.filter((goods) => bearsPrintedCode(goods, item))
  return found.length === 1 ? found[0] : undefined
}

/** Lines of the same specs become one SKU, which has one of each. */
const namesOneGoodsItem = ({ goodsList }: ImportItem) =>
  [...groupBy(goodsList, ({ originItem }) => sortedSpecs(originItem.propertyName)).values()].every(
    (rows) => !areSeveralArticles(rows, ['goodsName', ...ROW_CODES, 'spuBarCode']),
  )

/**
 * Whether an item that was not linked is new goods beyond doubt. Any other waits for the user: it may
 * be several articles, or one that the company has. `found` are all goods that the back end named,
 * also the stopped ones; those without a name may be any that nothing is linked to.
 */
export function isSurelyNew(
  item: ImportItem,
  found: readonly MatchedGoods[],
  items: readonly ImportItem[],
): boolean {
  const isLinked = ({ spuId }: MatchedGoods) =>
    items.some(({ relationGoodsSpuId }) => relationGoodsSpuId === spuId)
  const isOnPaper = (goods: MatchedGoods) =>
    items.some((one) => goods.name === one.key || bearsPrintedCode(goods, one))

  function mayBe(goods: MatchedGoods): boolean {
    if (bearsPrintedCode(goods, item)) return true
    if (!goods.name) return !isLinked(goods)
    if (goods.name === item.goodsName) return true
    // Nothing but a barcode of the whole goods can have found what no line names or bears.
    return item.spuBarCode !== '' && !isLinked(goods) && !isOnPaper(goods)
  }
  return isSought(item) && namesOneGoodsItem(item) && !found.some(mayBe)
}

/** A new goods item that needs nothing but a number: it has a name, and one SKU in a known unit. */
export const lacksOnlyNumber = (item: ImportItem) =>
  !item.goodsRelationType && item.goodsName !== '' && item.goodsList.length > 0 && isOneSku(item)

/** Without a number the rows wait until the user has given one. */
export function withNewNumber(item: ImportItem, goodsSn: string): ImportItem {
  const skuList = item.skuList.map((sku) => ({ ...sku, goodsSn }))
  const [sku] = skuList
  if (!sku || !goodsSn) return { ...item, goodsSn, skuList }
  const goodsList = item.goodsList.map((row): ImportRow =>
    isSameSku(row, sku) ? { ...rowAsSku(row, sku), related: SINGLE_RELATION_TYPE.add } : row,
  )
  return { ...item, goodsSn, skuList, goodsList, checked: true }
}

/** The numbers and the barcodes of the chosen rows, each once. */
export const codesOf = ({ goodsList }: Pick<ImportItem, 'goodsList'>) => {
  const chosen = goodsList.filter(({ checked }) => checked)
  const distinct = (codes: string[]) => uniqueArray(codes.filter(Boolean))
  return {
    goodsSns: distinct(chosen.map(({ goodsSn }) => goodsSn)),
    barCodes: distinct(chosen.map(({ barCode }) => barCode)),
  }
}
