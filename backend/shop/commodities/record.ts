/*
 * Reads and saves the shop's side of one goods item: its listed SKUs with their units, prices,
 * pictures and video. Both info endpoints end in readInfo; one first looks up the goods item from
 * a SKU, the other is given its spuId. Reading goes through the views shopCommodities and
 * commodityPrices, where catalogue values fill in for nulls, while save writes to the tables
 * beneath them. Save therefore compares what is sent with what the views showed, so that a value
 * merely echoed back doesn't become the shop's own.
 */
import type { Commodity, CommodityInfo, CommodityPrice, CommodityUnit } from '@/features/shop/types'
import { maySeePurchasePrices, readSpecValues } from '../../books/catalogue/read'
import { stockWithin } from '../../books/scope'
import { type Call, endpoint, type User } from '../../frame/area'
import { type Database, IN_LIST } from '../../frame/database'
import { checkLockVersion, ok, refuse } from '../../frame/replies'
import type { Shape } from '../../frame/shapes'
import { shopStock } from '../baseConfig'
import { setClientItems, setOnSale } from './batches'
import { readPictures, takeOverPictures } from './pictures'
import { readVideo } from './videos'

const PATH = '/admin/shop/wechat'
const VIEW = 'commodityManView'

type CommodityRow = Omit<Commodity, 'isDeliveryFee'> & { available: number }

/** In orders that were neither left unpaid nor cancelled. */
const SOLD = `(
  SELECT round(total(unitQuantity * rate), 6) FROM memberOrderLines
  JOIN memberOrderRows ON memberOrderRows.id = orderId
  WHERE memberOrderLines.goodsId = goods.id AND memberOrderRows.state > 0)`

/** All commodities of one goods item, in the order of its SKUs. */
function readCommodities(db: Database, user: User, spuId: number): CommodityRow[] {
  // The figure goes into the SQL text itself, so it must be a column name written in the code.
  // SQLite's total gives 0 where there are no moves, so a SKU without stock in the user's scope
  // reads 0, not null.
  const stock = (figure: string) => `(
    SELECT round(total(${figure}), 6) FROM stockMoves
    WHERE stockMoves.goodsId = goods.id AND ${stockWithin(user.scope.stock)})`
  const rows = db.all<CommodityRow>(
    `SELECT shopCommodities.*, coalesce(commodities.description, spus.description) AS description,
       goods.barCode, goods.factoryPrice, goods.tradePrice, ${SOLD} AS soldVolume,
       ${stock('number')} AS number, ${stock('availableNumber')} AS available
     FROM shopCommodities JOIN commodities USING (id) JOIN goods ON goods.id = shopCommodities.goodsId
     JOIN spus ON spus.id = goods.spuId
     WHERE goods.spuId = ? ORDER BY goods.position`,
    spuId,
  )
  const specValuesOf = readSpecValues(
    db,
    rows.map(({ goodsId }) => goodsId),
  )
  // An undefined factoryPrice drops out of the JSON reply, so a user without the right gets no
  // such field instead of a misleading zero.
  return rows.map((row) => ({
    ...row,
    factoryPrice: maySeePurchasePrices(user) ? row.factoryPrice : undefined,
    skuProperty: JSON.stringify(specValuesOf(row.goodsId)),
  }))
}

/**
 * Takes out available, which only readPrices needs, and derives isDeliveryFee from the presence of
 * a templet. storeShared turns the flag back into a templet or null.
 */
const toCommodity = ({ available, ...row }: CommodityRow): Commodity => ({
  ...row,
  isDeliveryFee: row.deliveryFeeTempletId ? 1 : 0,
})

function readPrices(db: Database, commodities: CommodityRow[]): CommodityPrice[] {
  const offered = shopStock(db)
  return commodities.flatMap(({ id, available }) => {
    const rows = db.all<Omit<CommodityPrice, 'goodsId' | 'salesVolume'>>(
      `SELECT unitId, price, marketPrice, barCode FROM commodityPrices
       WHERE commodityId = ? ORDER BY position`,
      id,
    )
    // Here goodsId carries the commodity's id, and save reads it back in that sense. A commodity
    // with a single unit is sent without unitId, for which save then looks up the main unit.
    return rows.map((row) => ({
      ...row,
      unitId: rows.length > 1 ? row.unitId : undefined,
      goodsId: id,
      salesVolume: offered(available),
    }))
  })
}

/** Only one of several can be taken off sale. */
function readUnits(db: Database, commodityId: number): CommodityUnit[] {
  // The left join keeps unit 0, which goods without a main unit have and which may match no row in
  // units; its name then reads as empty.
  const units = db.all<CommodityUnit>(
    `SELECT unitId, coalesce(name, '') AS unitName, main, onSale
     FROM commodityPrices LEFT JOIN units ON units.id = unitId
     WHERE commodityId = ? ORDER BY position`,
    commodityId,
  )
  // Unit 0 is sent as a missing unitId, and save turns a missing one into 0 again.
  return units.map(({ unitId, onSale, ...unit }) => ({
    ...unit,
    unitId: unitId || undefined,
    onSale: units.length > 1 ? onSale : undefined,
  }))
}

function readInfo({ db, user }: Call, spuId: number, commodityId?: number): CommodityInfo {
  // Runs ahead of both reads below, so the commodities and the pictures in the reply reflect the
  // same state after it.
  takeOverPictures(db, spuId)
  const rows = readCommodities(db, user, spuId)
  // Without a commodityId, or with one that isn't among the rows, the first SKU by position is
  // shown. Only a goods item with no listed SKU is refused.
  const shown = rows.find(({ id }) => id === commodityId) ?? rows[0] ?? refuse('该商品还未上架过')
  const goodsVo =
    db.get<CommodityInfo['goodsVo']>(
      `SELECT skus.id, spuId, skuEnable, skuSysAttrEnable
       FROM skus JOIN spus ON spus.id = spuId WHERE skus.id = ?`,
      shown.goodsId,
    ) ?? refuse('商品不存在')
  const pictures = readPictures(db, spuId)
  // A picture's goodsId holds a commodity id, as the comparison with shown.id below shows.
  // Pictures without one belong to the whole goods item.
  const main = pictures.filter((picture) => !picture.goodsId)
  // One JSON array fills the single placeholder after IN_LIST, however many SKUs there are.
  const goodsIds = JSON.stringify(rows.map(({ goodsId }) => goodsId))
  // Kept in a variable because its defaultPic is still needed below, when the goods has no specs
  // or no main picture to put in its place.
  const whole = toCommodity(shown)
  return {
    commodityVO: {
      ...whole,
      name: nameOf(db, shown.id),
      defaultPic: (goodsVo.skuEnable && main[0]?.url) || whole.defaultPic,
    },
    goodsVo,
    unitList: readUnits(db, shown.id),
    clientItemPriceList: goodsVo.skuEnable
      ? db.all(
          `SELECT goodsId, nullif(unitId, 0) AS unitId, clientItemId, price FROM goodsClientPrices
           WHERE goodsId ${IN_LIST}`,
          goodsIds,
        )
      : [],
    commodityImgs: goodsVo.skuEnable
      ? main
      : pictures.filter((picture) => picture.goodsId === shown.id),
    goodVideoInfo: readVideo(db, shown.goodsId) ?? {},
    commoditySkuList: goodsVo.skuEnable ? rows.map(toCommodity) : [],
    commodityOnSalePriceList: readPrices(db, rows),
    commoditySkuImgList: pictures.filter((picture) => picture.goodsId),
  }
}

/** Without the values of its specs. */
const nameOf = (db: Database, commodityId: number) =>
  db.value<string>(
    `SELECT coalesce(commodities.name, originalName)
     FROM commodities JOIN goods ON goods.id = goodsId WHERE commodities.id = ?`,
    commodityId,
  ) ?? ''

/**
 * A goodsSn wins over goodsId, which is required only when goodsSn is missing or empty. Despite
 * its name, goodsId is matched against the commodity's id.
 */
function findCommodity({ db, input }: Call) {
  const goodsSn = input.text('goodsSn')
  const sql = 'SELECT id, spuId FROM shopCommodities WHERE'
  const found = goodsSn
    ? db.get<{ id: number; spuId: number }>(`${sql} goodsSn = ?`, goodsSn)
    : db.get<{ id: number; spuId: number }>(`${sql} id = ?`, input.requiredNumber('goodsId'))
  return found ?? refuse('该商品还未上架过微商城')
}

type OwnPrices = Partial<Pick<CommodityPrice, 'price' | 'marketPrice'>>

/** Whatever it leaves out stays as it is stored. */
interface Save {
  /**
   * The id leads to the goods item; the other fields are applied to each SKU in commoditySkuList,
   * not just to this one.
   */
  commodityVO: Partial<Commodity> & Pick<Commodity, 'id'>
  clientItemIdList?: number[]
  /**
   * Applied to each SKU in commoditySkuList as well.
   */
  unitList: Pick<CommodityUnit, 'unitId' | 'onSale'>[]
  /**
   * SKUs of the goods item that are missing here keep their settings, apart from prices sent in
   * commodityOnSalePriceList.
   */
  commoditySkuList: (Partial<Commodity> & Pick<Commodity, 'id' | 'optimisticLockVersion'>)[]
  commodityOnSalePriceList: (OwnPrices & Pick<CommodityPrice, 'goodsId' | 'unitId'>)[]
}

const SAVE_SHAPE: Shape<Save> = {
  commodityVO: {
    id: 'number',
    name: 'text',
    description: 'text',
    minimum: 'number',
    restrictionQuantity: 'number',
    restrictionPeriod: 'number',
    visibleLevel: 'number',
    deliveryFeeTempletId: 'number',
    isDeliveryFee: 'number',
    isBest: 'number',
    isHot: 'number',
    isNew: 'number',
  },
  clientItemIdList: ['number'],
  unitList: [{ unitId: 'number', onSale: 'number' }],
  commoditySkuList: [
    { id: 'number', isOnSale: 'number', weight: 'number', optimisticLockVersion: 'number' },
  ],
  commodityOnSalePriceList: [
    { goodsId: 'number', unitId: 'number', price: 'number', marketPrice: 'number' },
  ],
}

function storeShared(db: Database, before: CommodityRow, { commodityVO, clientItemIdList }: Save) {
  // Sent fields lie over the stored ones, so the checks below judge the combined result. If 5 is
  // stored as minimum and only a limit of 3 is sent, the save is refused.
  const after = { ...toCommodity(before), ...commodityVO }
  const { minimum, restrictionQuantity: limit, restrictionPeriod, visibleLevel } = after
  // Written as a negation so that undefined and NaN fail too, which minimum < 0 would let through.
  if (!(minimum >= 0)) refuse('起订量须大于等于0')
  // A null limit means that there is none. Otherwise it must be at least 1, even when minimum is
  // 0.
  if (limit != null && !(limit >= 1 && limit >= minimum)) refuse('限购量须大于等于起订量')
  // Only a list sent empty is refused; a missing list leaves the stored one alone.
  if (visibleLevel === 2 && clientItemIdList?.length === 0) refuse('请设置具体客户分类再保存！')
  const { isBest, isHot, isNew, description } = after
  db.update('commodities', before.id, {
    minimum,
    restrictionQuantity: limit,
    restrictionPeriod: restrictionPeriod ?? 0,
    isBest,
    isHot,
    isNew,
    visibleLevel,
    deliveryFeeTempletId: after.isDeliveryFee ? after.deliveryFeeTempletId : null,
  })
  // The earlier description may have come from the spu. Writing it back unchanged would fix that
  // text here and cut it off from later catalogue edits.
  if (description !== before.description) db.update('commodities', before.id, { description })
  if (clientItemIdList) setClientItems(db, before.id, JSON.stringify(clientItemIdList))
}

/**
 * The conflict branch sets onSale alone, so prices of the shop's own in the same row survive.
 * OWN_PRICE spares onSale in the same way.
 */
const OWN_UNIT = `
  INSERT INTO commodityUnits (commodityId, unitId, onSale) VALUES (:commodityId, :unitId, :onSale)
  ON CONFLICT DO UPDATE SET onSale = :onSale`
/**
 * Yields the shop's own price, null if it has none, beside asked, the price in force after falling
 * back to the goods' sale price.
 */
const PRICES = `
  SELECT own.price, own.marketPrice, commodityPrices.price AS asked
  FROM commodityPrices LEFT JOIN commodityUnits AS own USING (commodityId, unitId)
  WHERE commodityId = :commodityId AND unitId = :unitId`
const OWN_PRICE = `
  INSERT INTO commodityUnits (commodityId, unitId, price, marketPrice)
  VALUES (:commodityId, :unitId, :price, :marketPrice)
  ON CONFLICT DO UPDATE SET price = :price, marketPrice = :marketPrice`

function save({ db, input, user }: Call) {
  const sent = input.jsonWith<Save>(
    SAVE_SHAPE,
    'commodityVO',
    'unitList',
    'commoditySkuList',
    'commodityOnSalePriceList',
  )
  const sql = 'SELECT spuId FROM shopCommodities WHERE id = ?'
  const spuId = db.value<number>(sql, sent.commodityVO.id) ?? refuse('店铺商品不存在')
  // Holds the state before any write, keyed by commodity id. As it covers one goods item only, ids
  // of other goods sent along are refused below.
  const stored = new Map(readCommodities(db, user, spuId).map((row) => [row.id, row]))
  const name = sent.commodityVO.name?.trim() || refuse('请填写商品名称')

  for (const { id, isOnSale, weight, optimisticLockVersion } of sent.commoditySkuList) {
    const before = stored.get(id) ?? refuse('店铺商品不存在')
    // Each SKU carries its own version. Once checked it is stored raised by one: a save sent with
    // 3 leaves 4, and a second one still carrying 3 then meets 4.
    checkLockVersion(before.optimisticLockVersion, optimisticLockVersion)
    storeShared(db, before, sent)
    // Compared with nameOf, not with before.name, because the view appends the spec values to that
    // name and the two would differ for a SKU with specs.
    if (name !== nameOf(db, id)) db.update('commodities', id, { name })
    // The on-sale state lives on the SKU, not in commodities, hence the goodsId here. A missing
    // isOnSale leaves it alone.
    if (isOnSale !== undefined) {
      setOnSale(db, isOnSale === 1, `id ${IN_LIST}`, JSON.stringify([before.goodsId]))
    }
    // An unchanged weight isn't written, so a null goes on following the goods. A weight sent as
    // null is stored as 0, which no longer follows them.
    if (weight !== undefined && weight !== before.weight)
      db.update('commodities', id, { weight: weight ?? 0 })
    db.update('commodities', id, { optimisticLockVersion: optimisticLockVersion + 1 })
    for (const { unitId = 0, onSale } of sent.unitList) {
      db.run(OWN_UNIT, { commodityId: id, unitId, onSale })
    }
  }
  for (const { goodsId: commodityId, ...row } of sent.commodityOnSalePriceList) {
    // The SKU's id is needed to find its main unit, as goodsUnits knows nothing of commodities.
    const goodsId = stored.get(commodityId)?.goodsId ?? refuse('店铺商品不存在')
    const mainUnit = 'SELECT unitId FROM goodsUnits WHERE goodsId = ? AND main'
    const unitId = row.unitId ?? db.value<number>(mainUnit, goodsId)
    const key = { commodityId, unitId }
    // With a goods price of 20 and no own price, asked is 20: sending 20 keeps own.price null,
    // sending 18 stores 18. If the own price is 18 already, sending 20 stores 20 as the shop's
    // own, since asked is then 18.
    const { asked, ...own }: OwnPrices & { asked?: number } = db.get(PRICES, key) ?? {}
    // A price or marketPrice that isn't sent keeps its stored own value, which may be null.
    const { price, marketPrice } = { ...own, ...row }
    if (price != null && !(price >= 0)) refuse('销售价有误')
    // All prices are sent. One that the shop asks anyway goes on following the goods.
    const ownPrice = price === asked ? own.price : price
    db.run(OWN_PRICE, { ...key, price: ownPrice, marketPrice })
  }
  return ok(undefined, '保存成功！')
}

export const recordEndpoints = [
  endpoint(`${PATH}/commodity/getCommodityInfo.ac`, VIEW, (call) => {
    const { id, spuId } = findCommodity(call)
    return ok(readInfo(call, spuId, id))
  }),
  endpoint(`${PATH}/v2/commodity/getCommodityInfo.ac`, VIEW, (call) =>
    ok({ commodityInfo: readInfo(call, call.input.requiredNumber('spuId')) }),
  ),
  endpoint(`${PATH}/commodity/getCommodityClientItemList.ac`, VIEW, ({ db, input }) =>
    ok(
      db.all(
        'SELECT clientItemId FROM commodityClientItems WHERE commodityId = ?',
        input.requiredNumber('id'),
      ),
    ),
  ),
  endpoint(`${PATH}/commodity/saveCommodity.ac`, 'commodityManEdit', save),
]
