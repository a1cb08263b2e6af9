/*
 * Creates goods from an import, and adds SKUs and units to goods already stored. The shapes at the
 * top say how a request is read; the records are then converted to the form the goods editor
 * stores, so that both ways of editing share the same writing code. New goods are converted as a
 * whole. For stored goods the sent units are first merged with those in the database, so that what
 * the import left out survives. Both paths answer with the goods as read back afterwards.
 */
import type { GoodsSpuInfo, SkuItem } from '@/domain/goods/types'
import type { UnitEntry } from '@/domain/goods/types/units'
import type {
  GoodsUpdateRequest,
  NewGoodsRequest,
  SkuInsertItem,
  SkuUpdateItem,
  SpuRecord,
  UnitRecord,
} from '@/features/aiImport/recordTypes'
import { raiseLockVersions, readUnits, maySeePurchasePrices } from '../books/catalogue/read'
import type { Call } from '../frame/area'
import { refuse } from '../frame/replies'
import { needed, type Shape } from '../frame/shapes'
import { checkGoodsSn, storeGoods } from '../goods/editing/storeGoods'
import { storeUnits } from '../goods/editing/storeSku'
import { readMatchedGoods } from './matchedGoods'

const RELATIONS: Shape<SkuInsertItem['goodsUnitRelatedList']> = [
  { unitFrom: 'number', unitTo: 'number', rate: 'number', goodsSn: 'text' },
]

/**
 * Prices are read as plain values, since they may be a number or an empty text, and for stored
 * goods the empty text means that the old price stays.
 */
const UNITS: Shape<UnitRecord[]> = [
  {
    main: 'number',
    rate: 'number',
    unitId: 'number',
    unitName: 'text',
    barCode: 'text',
    factoryPrice: 'value',
    salePrice: 'value',
    lowestTradePrice: 'value',
    goodSn: 'text',
  },
]

const SPU: Shape<SpuRecord> = {
  id: 'number',
  skuEnable: 'number',
  spuBarCode: 'text',
  spuPropertyVOList: [{ propertyId: 'number' }],
  spuPropertyValueVOList: [{ propertyId: 'number', propertyValueId: 'number' }],
  spuSkuPropertyVOList: [{ propertyId: 'number', propertyValueId: 'number', goodsSn: 'text' }],
}

const IMAGES: Shape<SkuInsertItem['imgs']> = [{ imgId: 'number', imgUrl: 'text', type: 'value' }]
const PREVIEW: Shape<SkuInsertItem['previewImg']> = { imgId: 'number', imgUrl: 'text' }

/**
 * The needed parts are those that toSkuItem takes apart without a check. The remaining ones may be
 * missing and get their defaults during conversion.
 */
const NEW_GOODS: Shape<NewGoodsRequest> = {
  goodsSkuInsertDTOList: [
    {
      imgs: IMAGES,
      previewImg: PREVIEW,
      goodsUnitRelatedList: RELATIONS,
      unitList: needed(UNITS),
      goodModel: needed({
        name: needed('text'),
        goodsSn: 'text',
        barCode: 'text',
        spuBarCode: 'text',
        blandId: 'number',
        categoryId: 'number',
        specs: 'text',
        remark: 'text',
        description: 'text',
        showOrder: 'number',
        skuPriceEnable: 'number',
        skuSysAttrEnable: 'number',
        isOnSale: 'number',
        serialnoEnable: 'number',
      }),
      goodsExtra: needed({
        shelfLife: 'value',
        shelfLifeType: 'number',
        originAddress: 'text',
        expiredWarningType: 'number',
      }),
    },
  ],
  goodsSpu: { ...SPU, imgs: IMAGES, previewImg: PREVIEW },
}

const UPDATE: Shape<GoodsUpdateRequest> = {
  goodsSpu: SPU,
  goodsSkuList: [
    { goodId: 'number', goodsSn: 'text', unitList: needed(UNITS), goodsUnitRelatedList: RELATIONS },
  ],
}

/**
 * A unit id of 0 counts as none and becomes undefined. Any main other than 0 becomes 1, and a rate
 * sent as text becomes a number.
 */
const toUnitEntry = ({ goodSn, ...unit }: UnitRecord): UnitEntry => ({
  unitId: unit.unitId || undefined,
  unitName: unit.unitName,
  main: unit.main ? 1 : 0,
  rate: Number(unit.rate),
  barCode: unit.barCode,
  goodsSn: goodSn,
  salePrice: unit.salePrice,
  factoryPrice: unit.factoryPrice,
  lowestTradePrice: unit.lowestTradePrice,
  hasEdit: '',
  operate: null,
})

/**
 * Missing pictures become an empty list, and a missing preview an object whose two fields are
 * undefined, so the result has the same form either way.
 */
const mediaOf = ({ imgs, previewImg }: Partial<Pick<SkuInsertItem, 'imgs' | 'previewImg'>>) => ({
  imgs: (imgs ?? []).map(({ imgId, imgUrl }) => ({ id: -1, imgId, imgUrl })),
  videos: [],
  previewImg: { imgId: previewImg?.imgId, imgUrl: previewImg?.imgUrl },
})

/** The import's record has no place for what the goods editor adds. */
const toSkuItem = (
  { goodModel, goodsExtra, ...item }: SkuInsertItem,
  skuEnable: 0 | 1,
): SkuItem => ({
  ...mediaOf(item),
  goodModel: {
    ...goodModel,
    skuEnable,
    batchEnable: 0,
    specs: goodModel.specs ?? '',
    remark: goodModel.remark ?? '',
    description: goodModel.description ?? '',
    categoryId: goodModel.categoryId ?? '',
  },
  goodsExtra: {
    ...goodsExtra,
    originAddress: goodsExtra.originAddress ?? '',
    homeTextileType: null,
    postStatus: 0,
    postContent: '',
    wechatShopOnsaleStatus: 0,
  },
  unitList: item.unitList.map(toUnitEntry),
  goodsUnitRelatedList: item.goodsUnitRelatedList ?? [],
  clientItemPriceList: [],
  goodsStoredList: [],
  storageLocationList: [],
  clientPointGoods: {},
})

/**
 * The import sends the category and the shared barcode with its SKUs, so the goods item takes both
 * from the first one.
 */
function toGoodsSpuInfo({ goodsSkuInsertDTOList, goodsSpu }: NewGoodsRequest): GoodsSpuInfo {
  const [first] = goodsSkuInsertDTOList
  // An empty list leaves first undefined and is refused here, before anything is stored.
  const { categoryId, spuBarCode } = first?.goodModel ?? refuse('请选择规格')
  // The same flag goes to the goods item and to each of its SKUs, so they cannot disagree.
  const skuEnable = goodsSpu.skuEnable ? 1 : 0
  return {
    skuEnable,
    barCode: spuBarCode,
    attributes: {},
    categoryIds: categoryId ? [categoryId] : [],
    spuPropertyVOList: goodsSpu.spuPropertyVOList ?? [],
    spuPropertyValueVOList: goodsSpu.spuPropertyValueVOList ?? [],
    spuSkuPropertyVOList: goodsSpu.spuSkuPropertyVOList ?? [],
    goodsSkuInsertDTOList: goodsSkuInsertDTOList.map((item) => toSkuItem(item, skuEnable)),
    ...mediaOf(goodsSpu),
  }
}

export function insertGoods(call: Call) {
  const request = call.input.jsonWith<NewGoodsRequest>(
    NEW_GOODS,
    'goodsSkuInsertDTOList',
    'goodsSpu',
  )
  // The SKUs saved together belong to one goods item, so the first is enough to find it.
  const [saved] = storeGoods(call.db, call.user, toGoodsSpuInfo(request))
  return readMatchedGoods(call, [saved?.goodModel.spuId ?? 0])[0]
}

/** A unit's figure that was not sent stays, and so does a unit that was not named. */
function withStored(call: Call, goodsId: number, sent: SkuUpdateItem): SkuItem['unitList'] {
  const stored = readUnits(call.db, [goodsId])(goodsId)
  // Goods that had no main unit may get one.
  const isSameUnit = (named: UnitRecord, { unitId, main }: (typeof stored)[number]) =>
    (named.unitId || undefined) === unitId || Boolean(named.main && main && !unitId)
  // Stored units that no sent one matches are appended after the sent ones. With bottle and box
  // stored, and bottle and bag sent, the list is bottle, bag, box.
  const kept = stored.filter((unit) => !sent.unitList.some((named) => isSameUnit(named, unit)))
  return [
    ...sent.unitList.map((named): UnitEntry => {
      const before = stored.find((unit) => isSameUnit(named, unit))
      // The sent record is spread last, so its main and rate win; the stored ones fill in where it
      // lacks those keys.
      const unit = toUnitEntry({ main: before?.main, rate: before?.rate, ...named })
      // Empty text, null and undefined fall back to the stored figure, and for a new unit to empty
      // text. A 0 is a real figure: with 11 stored, sending 0 gives 0, while sending '' keeps 11.
      const figure = (key: 'salePrice' | 'factoryPrice' | 'lowestTradePrice') =>
        unit[key] === '' || unit[key] == null ? (before?.[key] ?? '') : unit[key]
      // A barcode can be added or replaced this way but not emptied, as a sent '' keeps the stored
      // one. A unit with neither gets null.
      return {
        ...unit,
        barCode: unit.barCode || (before?.barCode ?? null),
        salePrice: figure('salePrice'),
        factoryPrice: figure('factoryPrice'),
        lowestTradePrice: figure('lowestTradePrice'),
      }
    }),
    ...kept.map((unit): UnitEntry => ({
      unitId: unit.unitId,
      unitName: unit.unitName,
      main: unit.main,
      rate: unit.rate,
      goodsSn: unit.goodsSn,
      barCode: unit.barCode,
      hasEdit: '',
      operate: null,
      salePrice: unit.salePrice ?? '',
      factoryPrice: unit.factoryPrice ?? '',
      lowestTradePrice: unit.lowestTradePrice ?? '',
    })),
  ]
}

/**
 * Sent relations come first and the stored ones after them. Nothing is merged here, so a pair
 * found on both sides is listed twice.
 */
function relationsOf({ db }: Call, goodsId: number, sent: SkuUpdateItem) {
  const stored = db.all<SkuItem['goodsUnitRelatedList'][number]>(
    `SELECT unitId AS unitFrom, unitTo, switchRate AS rate, '' AS goodsSn
     FROM goodsUnits WHERE goodsId = ? AND unitTo IS NOT NULL`,
    goodsId,
  )
  return [...(sent.goodsUnitRelatedList ?? []), ...stored]
}

function addSku({ db }: Call, spuId: number, { goodsSn }: SkuUpdateItem, spu: SpuRecord): number {
  checkGoodsSn(db, goodsSn)
  // Positions count from 0, so the number of existing SKUs is the next one: the third SKU gets 2.
  const position = db.value<number>('SELECT count(*) FROM skus WHERE spuId = ?', spuId)
  const goodsId = db.insert('skus', { spuId, position, goodsSn })
  for (const value of spu.spuSkuPropertyVOList ?? []) {
    // The list covers the spec values of all SKUs in the request. The goods number tells which
    // belong to this one, so both places must carry the same text.
    if (value.goodsSn !== goodsSn) continue
    // The property is taken from the stored value and not from the request, so the two fit
    // together. An unknown value id selects no row and leads to the refusal.
    const sql = 'INSERT INTO skuSpecValues SELECT ?, propertyId, id FROM specValues WHERE id = ?'
    if (!db.run(sql, goodsId, value.propertyValueId)) refuse('规格值不存在，请重新选择规格')
  }
  return goodsId
}

/** Adds SKUs and units to a stored goods item, and leaves everything else of it alone. */
export function extendGoods(call: Call) {
  const { db, input, user } = call
  const { goodsSpu, goodsSkuList } = input.jsonWith<GoodsUpdateRequest>(
    UPDATE,
    'goodsSpu',
    'goodsSkuList',
  )
  // Reading the id back refuses an unknown goods item before any SKU is added to it.
  const spuId =
    db.value<number>('SELECT id FROM spus WHERE id = ?', goodsSpu.id) ?? refuse('商品不存在')
  const ids = goodsSkuList.map((sent) => {
    // Both ids must match, so a SKU of another goods item is refused even though it exists.
    const sql = 'SELECT id FROM skus WHERE id = ? AND spuId = ?'
    const goodsId = sent.goodId
      ? (db.value<number>(sql, sent.goodId, spuId) ?? refuse('商品不存在'))
      : addSku(call, spuId, sent, goodsSpu)
    // Follows addSku, as it needs the SKU's id. A SKU just added has no stored units yet, so its
    // list is the sent one alone.
    const unitList = withStored(call, goodsId, sent)
    const goodsUnitRelatedList = relationsOf(call, goodsId, sent)
    // The merged list carries stored purchase prices whoever is asking, so storeUnits is also told
    // whether this user may see them.
    storeUnits(db, goodsId, { unitList, goodsUnitRelatedList }, maySeePurchasePrices(user))
    return goodsId
  })
  // Runs once after the loop, for added and changed SKUs alike.
  raiseLockVersions(db, ids)
  return readMatchedGoods(call, [spuId])[0]
}
