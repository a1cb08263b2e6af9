import { uniqueArray } from '@/foundation/core/collections/collections'
import { toNumber } from '@/foundation/core/numbers/exact'
import type { RecordExtras } from './rules/goodsRecords'
import { CLASSIC_RECORDS, FULL_RECORDS } from './rules/goodsRecords'
import { isSought } from './rules/grouping'
import { findGoodsByCodes, findGoodsOf, type Linking } from './rules/linking'
import { namesSameSpecs } from './rules/specs'
import type {
  ImportItem,
  ImportRow,
  ImportSku,
  RecognisedRow,
  RelationType,
  ThirdPartyImport,
} from './types'

/** What the company's goods are asked for by. The classic road sends exactly one of the lists. */
export interface GoodsQuery {
  names?: string[] | null
  goodsSns?: string[] | null
  barCodes?: string[] | null
  orQuery?: true
}

interface Sought {
  items: readonly ImportItem[]
  relationType: RelationType
  bindAttrs: readonly string[]
}

/**
 * There is one import. A road says how the rows of the page as they came (classic) are treated
 * otherwise than those that the user's match rules have made.
 */
export interface Road extends Linking {
  rowsOf(paper: ThirdPartyImport): RecognisedRow[]
  readsSpecs: boolean
  /**
   * New goods get their specs, units, category and brand in the list itself. It asks before goods
   * are linked or become new, and refuses a quantity that would make a second record of one SKU.
   */
  completesInList: boolean
  /** The user may have the rows grouped and sought by number or barcode instead of by name. */
  offersRelationTypes: boolean
  queryOf(sought: Sought): GoodsQuery
  /** The one of the goods that were found which the item is. */
  findGoods: typeof findGoodsOf
  goodsSnPath: string
  records: RecordExtras
}

const QUERY_LISTS = {
  goodsName: 'names',
  goodsSn: 'goodsSns',
  barCode: 'barCodes',
} as const satisfies Record<RelationType, keyof GoodsQuery>

const keysOf = (items: readonly ImportItem[]) =>
  uniqueArray(items.filter(isSought).map(({ key }) => key))

export const CLASSIC: Road = {
  rowsOf: ({ goodsList }) => goodsList,
  readsSpecs: false,
  completesInList: false,
  offersRelationTypes: true,
  // Goods that have no purchase price are stored with 0.
  takesStoredPrice: ({ factoryPrice }) => toNumber(factoryPrice) > 0,
  findOption: ({ originItem: { goodsSn }, unitId }, options) =>
    options.find((option) => goodsSn && option.goodsSn === goodsSn && option.unitId === unitId),
  queryOf({ items, relationType }) {
    const keys = keysOf(items)
    return { [QUERY_LISTS[relationType]]: keys.length > 0 ? keys : null }
  },
  findGoods: (item, candidates, relationType) =>
    findGoodsOf(item, candidates, relationType) ??
    findGoodsByCodes(
      item,
      candidates.filter(({ name }) => !name),
    ),
  goodsSnPath: '/admin/inner/goods/generateGoodsSnByNextNumber.ac',
  records: CLASSIC_RECORDS,
}

/** The specs and the codes say which SKU it is. It is counted in the unit that the row names. */
function findByAnyText(
  { originItem, unitId }: ImportRow,
  options: readonly ImportSku[],
  styleNumbers: ReadonlySet<string>,
) {
  const { goodsSn, barCode, propertyName, unitName } = originItem
  const inUnit = options.filter((option) => (unitName ? option.unitId === unitId : option.main))
  const coded = options.find((option) => barCode && option.barCode === barCode)
  // What is counted in boxes is often printed with the barcode of a piece.
  const byBarCode =
    coded && unitName ? inUnit.find((option) => option.propertyKey === coded.propertyKey) : coded
  const bySpecs = inUnit.find((option) => namesSameSpecs(option.propertyName, propertyName))
  return (
    (propertyName ? bySpecs : undefined) ??
    inUnit.find(
      (option) =>
        goodsSn &&
        option.goodsSn === goodsSn &&
        !(option.propertyName && styleNumbers.has(goodsSn)),
    ) ??
    byBarCode ??
    bySpecs
  )
}

/** The rows come from the user's match rules, which also bind specs, barcodes, brand and more. */
export const RULED: Road = {
  rowsOf: ({ ruledGoodsList }) => ruledGoodsList,
  readsSpecs: true,
  completesInList: true,
  offersRelationTypes: false,
  takesStoredPrice: () => false,
  findOption: findByAnyText,
  queryOf({ items, bindAttrs }) {
    const rows = items.flatMap(({ goodsList }) => goodsList.map(({ originItem }) => originItem))
    const distinct = (codes: string[]) => uniqueArray(codes.filter(Boolean))
    const bindsBarCodes = bindAttrs.includes('spuBarCode') || bindAttrs.includes('barCode')
    return {
      names: keysOf(items),
      orQuery: true,
      ...(bindAttrs.includes('goodsSn') && { goodsSns: distinct(rows.map((row) => row.goodsSn)) }),
      ...(bindsBarCodes && {
        barCodes: distinct([
          ...rows.map(({ spuBarCode }) => spuBarCode),
          ...rows.map(({ barCode }) => barCode),
        ]),
      }),
    }
  },
  findGoods: (item, candidates, relationType) =>
    findGoodsOf(item, candidates, relationType) ?? findGoodsByCodes(item, candidates),
  goodsSnPath: '/admin/inner/goods/generateGoodsSnByNextNumberNew.ac',
  records: FULL_RECORDS,
}
