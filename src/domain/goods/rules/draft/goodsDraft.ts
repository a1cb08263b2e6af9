import type {
  Brand,
  Category,
  ChosenSpec,
  Figure,
  Flag,
  GoodModel,
  GoodsExtra,
  MediaItem,
  SkuSpecValue,
} from '../../types'
import type { OpeningStock, SerialNoChange, StorageLocations } from '../../types/stock'
import { MAIN_UNIT, newUnitRow, type UnitRow } from '../unitChain'
import { isSet, type ValuesByUnit } from '../unitPrices'

type WarnLimits = Pick<GoodModel, 'warnNumberLow' | 'warnNumberTop'>

export interface SkuDraft {
  id?: number
  optimisticLockVersion?: number
  /** The id of its stored `goodsExtra` record, which need not be its own. */
  goodsExtraId?: number | null
  specValues: SkuSpecValue[]
  goodsSn: string
  isOnSale?: Flag
  wechatShopOnsaleStatus?: Flag
  /** The user has set its listing herself, so no default changes it. */
  isEdited?: boolean
  weight?: Figure
  units: ValuesByUnit
  imgList: MediaItem[]
  storageLocationList: StorageLocations[]
  goodsStoredList: OpeningStock[]
  serialNoList?: SerialNoChange[]
  /** Its own limits as they were loaded. They stay until the goods' limits are changed. */
  storedLimits?: WarnLimits
  /** It is another stored goods item, which the save moves into this one. */
  isSpuSkuRelation?: boolean
}

/** A goods item while it is edited. What is not known of a stored one is absent, and is not saved. */
export interface GoodsDraft {
  spuId?: number
  good: WarnLimits &
    Pick<
      GoodModel,
      'name' | 'specs' | 'remark' | 'description' | 'showOrder' | 'serialnoEnable' | 'batchEnable'
    >
  goodsExtra: Omit<GoodsExtra, 'id' | 'goodsSn' | 'batchEnable' | 'wechatShopOnsaleStatus'>
  /** The limits that `good` showed when it was loaded. */
  storedLimits?: WarnLimits
  /** Null for none. */
  bland?: Pick<Brand, 'id' | 'name'> | null
  categoryList?: Pick<Category, 'id' | 'name'>[]
  attributes: Record<string, string>
  unitList: UnitRow[]
  /** Without specs, the one SKU. With specs, the prices and the weight that all SKUs share. */
  single: SkuDraft
  multSpecIsOpen: boolean
  defaultSpecList: ChosenSpec[]
  selectedSpecList: SkuDraft[]
  spuBarCode: string
  /** Barcodes that the app has given, and the user perhaps replaced. */
  givenBarCodes?: string[]
  imgSpList: MediaItem[]
  /** Each SKU has its own prices. */
  isOpenSingle: boolean
  /** Each SKU has its own weight. */
  skuSysAttrEnable: boolean
}

const DAYS = 2

export function newSku(specValues: SkuSpecValue[] = []): SkuDraft {
  return {
    specValues,
    goodsSn: '',
    isOnSale: 1,
    wechatShopOnsaleStatus: 0,
    weight: '',
    units: {},
    imgList: [],
    storageLocationList: [],
    goodsStoredList: [],
  }
}

export function newGoodsDraft(): GoodsDraft {
  return {
    good: {
      name: '',
      specs: '',
      remark: '',
      description: '',
      showOrder: 100,
      serialnoEnable: 0,
      batchEnable: 0,
      warnNumberLow: null,
      warnNumberTop: null,
    },
    goodsExtra: {
      shelfLife: null,
      shelfLifeType: DAYS,
      expiredWarning: null,
      expiredWarningType: DAYS,
      originAddress: '',
      startingAge: null,
      endAge: null,
      homeTextileType: null,
      postStatus: 0,
      postContent: '',
    },
    bland: null,
    categoryList: [],
    attributes: {},
    unitList: [newUnitRow(MAIN_UNIT)],
    single: newSku(),
    multSpecIsOpen: false,
    defaultSpecList: [],
    selectedSpecList: [],
    spuBarCode: '',
    imgSpList: [],
    isOpenSingle: false,
    skuSysAttrEnable: false,
  }
}

/** Those that have no weight of their own yet start from the goods'. */
export function weighSkus({ selectedSpecList, single }: GoodsDraft): void {
  for (const sku of selectedSpecList) if (!isSet(sku.weight)) sku.weight = single.weight
}

/** The SKUs that a save would store. */
export function skusOf(draft: GoodsDraft): SkuDraft[] {
  return draft.multSpecIsOpen ? draft.selectedSpecList : [draft.single]
}
