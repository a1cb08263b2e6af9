import type { Figure, Flag, SkuSpecValue } from '@/domain/goods/types'
import type { Unit, UnitRelation } from '@/domain/goods/types/units'

/** A row of the paper, read. Its figures are '' where the paper has no plain number. */
export interface RecognisedRow {
  goodsName: string
  goodsSn: string
  /** The spec values; where a match rule made the row, they are joined by "/". */
  propertyName: string
  barCode: string
  unitName: string
  /** Below 0 on a returned line. */
  quantity: number | ''
  price: number | ''

  // Only match rules fill these.
  spuBarCode: string
  supplierName: string
  orderRemark: string
  blandName: string
  categoryName: string
  specs: string
  remark: string
  originAddress: string
  shelfLife: string
}

/**
 * A row as the recognition page lists it, with all columns of the paper: their labels as `key_N` and
 * this row's texts as `value_N`, and as `orderKey_N` and `orderValue_N` what stands outside the table.
 */
export type ReplyRow = Record<string, string>

/** What a paper said, on its way from screen to screen. All of them hold the same record. */
export interface ThirdPartyImport {
  replyGoodsList: ReplyRow[]
  /** As the page made them. */
  goodsList: RecognisedRow[]
  /** As the user's match rules made them, once they were applied. */
  ruledGoodsList: RecognisedRow[]
  /** The fields that the match rules bind, or none where they were not applied. */
  bindAttrs: string[]
  supplierName: string
  orderRemark: string
  /** Set when the match rules were changed, until the result screen has read them. */
  fromPage: '' | 'updateRulePage'
}

/** How a goods item of the paper came to be one of the company's. Empty for a new one. */
export const GOODS_RELATION_TYPE = { auto: 'auto', manual: 'manual' } as const
export type GoodsRelationType = (typeof GOODS_RELATION_TYPE)[keyof typeof GOODS_RELATION_TYPE] | ''

/** `relation`: the row is a stored SKU in one of its units. `add`: it becomes a new one. */
export const SINGLE_RELATION_TYPE = { relation: 'relation', add: 'add' } as const
export type SingleRelationType =
  (typeof SINGLE_RELATION_TYPE)[keyof typeof SINGLE_RELATION_TYPE] | false

/** By which of its texts a row is grouped and looked for. */
export type RelationType = 'goodsName' | 'goodsSn' | 'barCode'

export interface ImportSpec {
  id: number
  name: string
}

/** A spec value. `pid` and `pname` are its spec. */
export interface ImportSpecValue extends ImportSpec {
  pid: number
  pname: string
}

/** A spec of a SKU, perhaps without its value yet. */
export type SpecEntry = Pick<SkuSpecValue, 'pid' | 'pname'> & Partial<SkuSpecValue>

export interface SpecCombination {
  /** "spec-value" pairs, joined by "-" in the order of the specs. */
  key: string
  /** A list of `SkuSpecValue`, as JSON. */
  skuProperty: string
  /** The names of its values, joined by "/". */
  skuPropertyName: string
}

/** What names one unit of one SKU. A missing member counts as empty. */
export interface SkuIdentity {
  propertyKey?: string
  unitId?: number
}

export interface SkuPrices {
  factoryPrice: Figure
  tradePrice: Figure
  lowestTradePrice: Figure
}

/** One unit of one SKU that the goods item has, or will have. */
export interface ImportSku extends SkuIdentity, SkuPrices {
  /** Tells rows and SKUs apart; that of a stored unit is its `idUnitId`. */
  tempStr: string
  /** The import creates it. */
  isNew: boolean
  related: SingleRelationType
  skuEnable: Flag
  skuProperty: string
  propertyName: string
  unitName: string
  main?: Flag
  rate: Figure
  isOnSale: Flag
  goodsSn: string
  barCode: string
  /** What the company's series gave to a new one. A printed barcode may take its place. */
  givenBarCode?: string
  /** The stored SKU. */
  goodId?: number
}

/** A row of the paper within its goods item. Once it is linked, it carries what its SKU says. */
export interface ImportRow extends ImportSku {
  /** The row as it was read, to go back to. */
  originItem: RecognisedRow
  /** It goes into the order. */
  checked: boolean
  quantity: number | ''
  /**
   * What is printed or was typed, which is after the supplier's discount. Where it is empty, the row
   * costs what its SKU's record says, before it: see `costOf`.
   */
  price: Figure
  /** Positions whose name several specs have. They are settled once the goods item's specs are known. */
  hasPropertyArr: SpecCandidates[]
}

/** `index` is the position in the row's spec text. */
export interface SpecCandidates {
  index: number
  arr: CompanySpecValue[]
}

export interface UnitEntry {
  unitId?: number
  unitName: string
  main?: Flag
  /** Main units in one of this unit; empty until it was set. */
  rate: Figure
  /** The import brought it. */
  isNew: boolean
}

export interface ImportUnitRelation extends Pick<UnitRelation, 'unitFrom' | 'unitTo' | 'rate'> {
  isNew?: boolean
}

export interface ImportPicture {
  imgId: number
  url: string
  /** 1 marks the main picture. */
  type?: 1 | 'video'
  videoId?: number
}

/** The rows of the paper that are one goods item, and all that the import will make of it. */
export interface ImportItem {
  /** What its rows have in common, whole. */
  key: string
  goodsList: ImportRow[]
  checked: boolean

  goodsName: string
  /** Of a new goods item without specs. */
  goodsSn: string
  spuBarCode: string
  imgList: ImportPicture[]
  /** The picture that the company's goods item has. */
  imgUrl: string

  skuEnable: Flag
  skuList: ImportSku[]
  unitInfoList: UnitEntry[]
  goodsUnitRelatedList: ImportUnitRelation[]
  skuPropertyGroup: ImportSpec[]
  skuPropertyValue: ImportSpecValue[]
  propertyKeyArr: SpecCombination[]
  /** Its SKUs have prices of their own; else they share those of their unit. */
  skuPriceEnable: boolean

  purcharseNum: number
  purcharseReturnNum: number
  totalAmount: number

  goodsRelationType: GoodsRelationType
  relationGoodsSpuId?: number
  relationGoodsName: string
  /** What the company's goods item has now, to build the new list from and to go back to. */
  relationGoodsList: ImportSku[]
  relatedGoodsUnitRelatedList: ImportUnitRelation[]
  /** One row without specs stands for a goods item with one SKU. */
  isSingleRelate: '' | 'auto' | 'isAddUnit'

  // What only the road with match rules fills, and the builders read.
  categoryId?: number
  categoryName: string
  blandId?: number
  blandName: string
  specs: string
  remark: string
  originAddress: string
  /** In units of `shelfLifeType`, not in hours. */
  shelfLife: Figure
  shelfLifeType?: number
}

export interface CompanySpecValue {
  id: number
  name: string
  propertyId: number
}

/** The company's own names, by which the rows are read. */
export interface CompanyLists {
  units: Pick<Unit, 'id' | 'name'>[]
  specs: ImportSpec[]
  specValues: CompanySpecValue[]
  categories: { id: number; name: string }[]
  brands: { id: number; name: string }[]
}

/** One unit of one SKU of a company's goods item. */
export interface GoodsOption extends SkuPrices {
  /** Of the SKU; `idUnitId` is that of the SKU with its unit. */
  goodId?: number
  idUnitId: string
  goodsSn: string
  barCode: string
  unitId: number
  unitName: string
  main?: Flag
  rate: Figure
  isOnSale: Flag
  skuEnable: Flag
  skuProperty: string
}

/** A goods item of the company that a paper may mean. */
export interface MatchedGoods {
  spuId: number
  name: string
  imgUrl: string
  optionList: GoodsOption[]
  skuPriceEnable: boolean
  goodsUnitRelatedList: ImportUnitRelation[]
}

/** One that the company has for a paper. Stopped goods are known too, but never linked. */
export interface FoundGoods extends MatchedGoods {
  isOnSale: boolean
}

export type { Figure, Flag, SkuSpecValue }
