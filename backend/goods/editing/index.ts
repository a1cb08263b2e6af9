/*
 * Gathers the endpoints for goods items into one area: those for reading and saving are defined
 * here, the others come from neighbouring modules. Handlers take their input from the call, check
 * what concerns the request alone and leave the work to readSpu, storeGoods and deleteGoods.
 * Lookups by goods number go through findGoodsBySn first, and where a question concerns the whole
 * item, skuIdsOf widens it to the sibling SKUs.
 */
import { GOODS_SPU_INFO_SHAPE } from './goodsShape'
import type { CustomAttribute, GoodsSpuInfo, ListedAttribute } from '@/domain/goods/types'
import { hasBusinessData, hasStock } from '../../books/stock'
import { lastPurchasePrice } from '../../books/cost'
import { type Area, endpoint } from '../../frame/area'
import { ok, refuse } from '../../frame/replies'
import { batchEndpoints } from './bulkChanges'
import { codeEndpoints } from '../codes'
import { heldByFlashSale } from '../flashSales'
import { goodsStockEndpoints } from '../stock/goodsStock'
import { goodsUnitEndpoints } from './goodsUnits'
import { mediaEndpoints } from './media'
import {
  findGoods,
  findGoodsBySn,
  raiseLockVersions,
  readSku,
  readSkus,
  skuAsSeenBy,
  skuIdsOf,
} from '../../books/catalogue/read'
import { type Database, IN_LIST } from '../../frame/database'
import { readSpu } from './readSpu'
import { clearingLastPrices } from '../lastPrices'
import { deleteGoods, storeGoods } from './storeGoods'

/**
 * Takes SKU ids, not the id of a goods item, so sibling SKUs stay on sale.
 */
function disable(db: Database, ids: number[]) {
  // The ids travel as one JSON text in a single parameter, so the statement is the same for a list
  // of any length.
  const changed = db.run(`UPDATE skus SET isOnSale = 0 WHERE id ${IN_LIST}`, JSON.stringify(ids))
  // Only a complete miss is refused. If one of several ids exists, the call succeeds and the
  // unknown ones are passed over.
  if (changed === 0) refuse('商品不存在')
  // Raising the versions makes an editor that was opened earlier fail its version check instead of
  // putting the SKU back on sale with old data.
  raiseLockVersions(db, ids)
  return ok()
}

const readEndpoints = [
  endpoint('/admin/inner/v2/goods/getSpuDetail.ac', 'goodsManView', ({ db, input, user }) => {
    // A spuId that is sent wins; goodsId is required only without it. An unknown goodsId leaves
    // spuId undefined, and the 0 below then goes to readSpu, which refuses an id that has no row.
    const spuId = input.number('spuId') ?? findGoods(db, input.requiredNumber('goodsId'))?.spuId
    return ok(readSpu(db, user, spuId ?? 0))
  }),

  endpoint('/admin/inner/goods/getGoodsSkuJsonById.ac', ({ db, input, user }) => {
    const [sku] = readSkus(db, [input.requiredNumber('id')])
    // A missing SKU is reported inside a normal reply with goodsVO null, not as a refusal, so
    // callers have to test goodsVO.
    if (!sku) return { goodsVO: null, content: '商品不存在' }
    const main = sku.goodsUnitList.find((unit) => unit.main)
    if (main && input.flag('isShowLastFactoryPrice')) {
      // The price is put on the main unit before skuAsSeenBy runs, so that the view for this user
      // is made from the complete SKU.
      main.lastFactoryPrice = lastPurchasePrice(db, sku.goodsVO.id)
    }
    return skuAsSeenBy(user, sku)
  }),

  endpoint('/admin/inner/goods/goodsGetJsonBySn.ac', ({ db, input, user }) => {
    const holder = findGoodsBySn(db, input.text('goodsSn'))
    // An unknown goods number gives an empty object, not an error.
    return holder ? skuAsSeenBy(user, readSku(db, holder.id)).goodsVO : {}
  }),

  endpoint('/admin/inner/goods/isExistGoodsStored.ac', ({ db, input }) => {
    const goods = findGoodsBySn(db, input.text('goodsSn'))
    const ids = goods ? skuIdsOf(db, [goods.spuId]) : []
    // The reply carries 1 or 0 instead of a boolean. Stock of one sibling SKU is enough for 1, and
    // an unknown goods number gives 0, because its id list is empty.
    return ok({ isExistGoodsStored: Number(ids.some((id) => hasStock(db, id))) })
  }),

  endpoint('/admin/inner/goods/checkIsAllowChangeForGoodsHomeTextileType.ac', ({ db, input }) =>
    ok(!skuIdsOf(db, [input.requiredNumber('spuId')]).some((id) => hasBusinessData(db, id))),
  ),

  endpoint('/admin/inner/goodsattribute/queryListEnable.ac', ({ db }) => {
    // The options column holds JSON text, hence the row type of its own; each row is parsed before
    // it leaves.
    type Row = Omit<CustomAttribute, 'options'> & { options: string }
    const rows = db.all<Row>(
      'SELECT id, name, columnName, type, options FROM goodsAttributes WHERE state = 1 ORDER BY id',
    )
    return ok(rows.map((row): CustomAttribute => ({ ...row, options: JSON.parse(row.options) })))
  }),

  endpoint('/admin/inner/goodsattribute/queryList.ac', 'goodsAttributeView', ({ db }) => {
    const sql = 'SELECT name, columnName, state FROM goodsAttributes ORDER BY id'
    return ok({ rows: db.all<ListedAttribute>(sql) })
  }),
]

/**
 * Insert and update share storeGoods, which tells them apart by id alone. The insert therefore
 * sets id to undefined after the spread, so an id in the body cannot turn it into an update, and
 * the update overrides it with the required one. Only the update runs inside clearingLastPrices.
 */
const writeEndpoints = [
  endpoint('/admin/inner/v2/goods/spuInsert.ac', 'goodsManEdit', ({ db, input, user }) =>
    ok(
      storeGoods(db, user, {
        ...input.jsonWith<GoodsSpuInfo>(GOODS_SPU_INFO_SHAPE, 'goodsSkuInsertDTOList'),
        id: undefined,
      }),
    ),
  ),
  endpoint('/admin/inner/v2/goods/spuUpdate.ac', 'goodsManEdit', ({ db, input, user }) =>
    ok(
      clearingLastPrices({ db, user }, () =>
        storeGoods(db, user, {
          ...input.jsonWith<GoodsSpuInfo>(GOODS_SPU_INFO_SHAPE, 'goodsSkuInsertDTOList'),
          id: input.requiredNumber('id'),
        }),
      ),
    ),
  ),
  endpoint('/admin/inner/v2/goods/spuDelete.ac', 'goodsManEdit', ({ db, input }) => {
    const spuId = input.requiredNumber('id')
    // This has to come before deleteGoods, which does not look at flash sales itself.
    if (heldByFlashSale(db, [spuId]).length > 0) refuse('商品正在参与秒杀活动', { object: 100 })
    deleteGoods(db, spuId)
    return ok()
  }),
  endpoint('/admin/inner/goods/goodsDisenable.ac', 'goodsManEdit', ({ db, input }) =>
    disable(db, [input.requiredNumber('id')]),
  ),
]

export const goodsEditingArea: Area = {
  endpoints: [
    ...readEndpoints,
    ...writeEndpoints,
    ...batchEndpoints,
    ...goodsUnitEndpoints,
    ...codeEndpoints,
    ...goodsStockEndpoints,
    ...mediaEndpoints,
  ],
}
