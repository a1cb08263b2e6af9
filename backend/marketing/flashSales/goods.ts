/*
 * Supplies the goods from which a flash sale is put together. listGoods finds a page of goods
 * items by search text, goods numbers or category, and goodsRows fills them with stock, listing
 * state and units; readSpu opens one item with its specs and every SKU in every unit. Both take
 * their SKUs from skusOf, which leaves out those not on sale, so an item with none left is dropped
 * from the list and refused by readSpu.
 */
import type { FlashGoodsRow, FlashSku, FlashSpuDetail } from '@/features/marketing/flashSales/types'
import { groupBy } from '@/foundation/core/collections/collections'
import { readSpecValues, readUnits } from '../../books/catalogue/read'
import { stockWithin } from '../../books/scope'
import type { Call } from '../../frame/area'
import { type Database, IN_LIST } from '../../frame/database'
import type { Input } from '../../frame/input'
import { ok, paging, refuse, rowsPage } from '../../frame/replies'
import { heldByFlashSale } from '../../goods/flashSales'
import { shopStock } from '../../shop/baseConfig'

interface SkuRow {
  id: number
  spuId: number
  goodsSn: string
  name: string
  originalName: string
  imgUrl: string
  skuEnable: number
  /**
   * Whether the SKU is listed in the WeChat shop. This is not the goods' own isOnSale, by which
   * skusOf filters.
   */
  isListed: number
  tradePrice: number
  unit: string
}

/**
 * The order matters: goodsRows takes the first SKU of an item to stand for it.
 */
const skusOf = (db: Database, spuIds: number[]) =>
  db.all<SkuRow>(
    `SELECT id, spuId, goodsSn, name, originalName, imgUrl, skuEnable, tradePrice, unit,
       wechatShopOnsaleStatus AS isListed
     FROM goods WHERE isOnSale AND spuId ${IN_LIST} ORDER BY position, id`,
    JSON.stringify(spuIds),
  )

function goodsRows({ db, user }: Call, spuIds: number[]): FlashGoodsRow[] {
  const skus = skusOf(db, spuIds)
  const ids = skus.map(({ id }) => id)
  const unitsOf = readUnits(db, ids)
  // Counts only the stock within the user's scope. SKUs without such moves give no row and are
  // taken as 0 below.
  const stock = db.all<{ goodsId: number; available: number }>(
    `SELECT goodsId, total(availableNumber) AS available FROM stockMoves
     WHERE goodsId ${IN_LIST} AND ${stockWithin(user.scope.stock)} GROUP BY goodsId`,
    JSON.stringify(ids),
  )
  const availableOf = new Map(stock.map(({ goodsId, available }) => [goodsId, available]))
  const offered = shopStock(db)
  const held = heldByFlashSale(db, spuIds)
  const bySpu = groupBy(skus, ({ spuId }) => spuId)
  return spuIds.flatMap((spuId) => {
    const own = bySpu.get(spuId) ?? []
    const [first] = own
    if (!first) return []
    // The shop's stock rule is applied to each SKU before adding up, not to the sum.
    const salesVolume = own.reduce((sum, { id }) => sum + offered(availableOf.get(id) ?? 0), 0)
    // An item with skuEnable is offered by its SKUs, so its unit list stays empty. Otherwise the
    // units of its first SKU are shown.
    const units = first.skuEnable ? [] : unitsOf(first.id)
    // Most fields speak for the first SKU. If it is unlisted but the second is listed, isOnSale is
    // 0 while spuOnSale is 1.
    return [
      {
        goodsId: first.id,
        spuId,
        goodsSn: first.goodsSn,
        commodityName: first.originalName,
        defaultPic: first.imgUrl,
        skuEnable: first.skuEnable,
        unit: first.unit,
        salesVolume,
        spuOnSale: Number(own.some(({ isListed }) => isListed)),
        isOnSale: first.isListed,
        isFlashSaleGoods: Number(held.includes(spuId)),
        skuInfoList: own.map(({ goodsSn, tradePrice }) => ({ goodsSn, tradePrice })),
        unitInfoList: units.map(({ goodsSn, unitId, unitName, rate, salePrice }) => ({
          goodsSn,
          unitId: unitId || null,
          unitName,
          rate,
          salesVolume,
          price: Number(salePrice),
          tradePrice: Number(salePrice),
        })),
      },
    ]
  })
}

/**
 * These expressions go into the query as text, because a sort column can't be bound; `sidx` only
 * picks one. An item has several prices after the join, and max sorts it by the dearest.
 */
const ORDERS: Record<string, string> = {
  commodityName: 'spus.name',
  updateTime: 'spus.updateTime',
  tradePrice: 'max(salePrice)',
}

function conditionsOf(input: Input) {
  const texts = ['commodityName', 'goodsSn', 'barCode'].map((name) => input.text(name))
  // The first filled input of the three serves as the one search text, so a barcode typed as a
  // name is still found.
  return {
    text: (texts.find(Boolean) ?? '').trim().toLowerCase(),
    goodsSns: JSON.stringify(input.list('goodsSns')),
    categoryIds: JSON.stringify(input.text('categoryIdsStr').match(/\d+/g)?.map(Number) ?? []),
    blandId: input.number('blandId'),
  }
}

/** By what the user looks for, or by goods numbers. */
export function listGoods(call: Call) {
  const { db, input } = call
  const page = paging(input.number('page'))
  const order = ORDERS[input.text('sidx')] ?? 'spus.updateTime'
  // The joins give a row per SKU and unit, and grouping folds them into one per item. The window
  // count runs after that and before LIMIT, so it is the number of items on all pages.
  const found = db.all<{ id: number; count: number }>(
    `SELECT spus.id, count(*) OVER () AS count
     FROM spus JOIN skus ON spuId = spus.id JOIN goodsUnits ON goodsId = skus.id
     WHERE skus.isOnSale AND (:blandId IS NULL OR blandId = :blandId)
       AND (:text = '' OR instr(lower(spus.name), :text) OR instr(lower(goodsSn), :text)
         OR instr(barCode, :text))
       AND (:goodsSns = '[]' OR goodsSn IN (SELECT value FROM json_each(:goodsSns)))
       AND (:categoryIds = '[]' OR spus.id IN (SELECT spuId FROM spuCategories
         WHERE categoryId IN (SELECT value FROM json_each(:categoryIds))))
     GROUP BY spus.id ORDER BY ${order} ${input.text('sord') === 'asc' ? 'ASC' : 'DESC'}, spus.id
     LIMIT :size OFFSET :offset`,
    { ...conditionsOf(input), size: page.size, offset: page.offset },
  )
  const rows = goodsRows(
    call,
    found.map(({ id }) => id),
  )
  // The count travels on the rows, so a page without rows reports 0.
  return rowsPage(rows, found[0]?.count ?? 0, page)
}

/** The specs of a goods item with the values that its SKUs have, and each SKU in each unit. */
export function readSpu({ db, input }: Call) {
  const spuId = input.requiredNumber('spuId')
  const skus = skusOf(db, [spuId])
  if (skus.length === 0) refuse('商品不存在')
  const ids = skus.map(({ id }) => id)
  const valuesOf = readSpecValues(db, ids)
  const unitsOf = readUnits(db, ids)
  const specs = new Map<number, FlashSpuDetail['spuPropertyList'][number]>()
  for (const { pid, pname, vid, vname } of ids.flatMap(valuesOf)) {
    const spec = specs.get(pid) ?? { id: pid, name: pname, propertyValueList: [] }
    // SKUs share values: red S, red M and blue S give red and blue for the colour, S and M for the
    // size, each once.
    if (!spec.propertyValueList.some(({ id }) => id === vid)) {
      spec.propertyValueList.push({ id: vid, name: vname })
    }
    specs.set(pid, spec)
  }
  // Three SKUs with two units each give six rows. Flash price and quantity start at 0, to be
  // filled in for the sale.
  const flashSaleGoods = skus.flatMap(({ id, goodsSn, originalName, isListed }) =>
    unitsOf(id).map(({ unitId, unitName, main, salePrice }): FlashSku => ({
      goodsSn,
      name: originalName,
      spuId,
      unitId: unitId || null,
      unitName,
      main,
      price: Number(salePrice),
      flashPrice: 0,
      quantity: 0,
      isOnSale: isListed,
      skuProperty: JSON.stringify(valuesOf(id)),
    })),
  )
  // Keyed by unit, so one that several SKUs share is listed once.
  const units = new Map(flashSaleGoods.map(({ unitId, unitName }) => [unitId, unitName]))
  return ok<FlashSpuDetail>({
    spuPropertyList: [...specs.values()],
    goodsUnits: [...units].map(([unitId, unitName]) => ({ unitId, unitName })),
    flashSaleGoods,
  })
}
