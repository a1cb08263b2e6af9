/*
 * Manages limited-time discounts: listing them, choosing goods for them, saving and revoking.
 * Activities are read through activityRows, which supplies the status, and written to activities,
 * with their goods in activityGoods, one row per goods item and unit. Save and revoke both read
 * the stored row first, refuse one that is closed, and raise its lock version with the change. The
 * goods picker and the price list name a SKU in a unit by the same joined key.
 */
import type { DiscountRow, SavedDiscount } from '@/features/marketing/discounts/types'
import { groupBy } from '@/foundation/core/collections/collections'
import { readUnits } from '../../books/catalogue/read'
import { type Area, type Call, endpoint } from '../../frame/area'
import { type Database, IN_LIST } from '../../frame/database'
import { checkLockVersion, ok, paging, refuse, rowsPage } from '../../frame/replies'
import type { Shape } from '../../frame/shapes'
import { DISCOUNT_STATUS } from '../../lines/discounts'
import { findGoodsPage } from '../../lines/search'

const PATH = '/admin/inner/marketing'
const EDIT = 'marketingManagementEdit'

/**
 * `status` is read here but not written by this code: saving sets the dates and revoking sets
 * isRevoked.
 */
const ROW = `SELECT id, activityName, validBegin, validEnd, status, synWechatShop, synOfflineStore,
  optimisticLockVersion, updaterName FROM activityRows`

/**
 * SKU 12 in unit 3 gives "12_3", and without a unit "12_0". listPrices builds the same key in SQL,
 * so the two must change together.
 */
const keyOf = (goodsId: number, unitId = 0) => `${goodsId}_${unitId}`

/** The counter asks this too, and takes the first row. */
function listDiscounts({ db, input }: Call) {
  const page = paging(input.number('page'))
  const filter = {
    status: input.number('status'),
    synOfflineStore: input.number('synOfflineStore'),
  }
  // An absent filter is null, and coalesce then compares the column with itself, which lets the
  // row through.
  const where = `WHERE coalesce(:status, status) = status
    AND coalesce(:synOfflineStore, synOfflineStore) = synOfflineStore`
  // The newest comes first, so of several running discounts the counter gets the one with the
  // highest id.
  const rows = db.all<DiscountRow>(`${ROW} ${where} ORDER BY id DESC LIMIT :size OFFSET :offset`, {
    ...filter,
    size: page.size,
    offset: page.offset,
  })
  // Uses the same conditions as the page but without its limits, so it counts the matches on all
  // pages.
  const count = db.value<number>(`SELECT count(*) FROM activityRows ${where}`, filter) ?? 0
  return rowsPage(rows, count, page)
}

function listPrices({ db, input }: Call) {
  // A discount is stored per goods item, and the join spreads it over the SKUs: an item with three
  // SKUs gives three rows for each unit saved.
  const sql = `
    SELECT spuId, skus.id || '_' || unitId AS idUnitId, activityDiscount
    FROM activityGoods JOIN skus USING (spuId)
    WHERE activityId = ? ORDER BY activityGoods.position, skus.position LIMIT ? OFFSET ?`
  const { size, offset } = paging(input.number('page'), input.number('pageSize'))
  return ok({ rows: db.all(sql, input.requiredNumber('activityId'), size, offset) })
}

/** Goods items with all their SKUs and units. Those asked for by id may be stopped. */
function goodsItems(db: Database, spuIds: number[]) {
  const skus = db.all<{ id: number; spuId: number; name: string; imgUrl: string }>(
    `SELECT id, spuId, originalName AS name, imgUrl FROM goods
     WHERE spuId ${IN_LIST} ORDER BY position, id`,
    JSON.stringify(spuIds),
  )
  // Reads the units of all SKUs at once; the function it returns then looks them up by SKU.
  const unitsOf = readUnits(
    db,
    skus.map(({ id }) => id),
  )
  const skusOf = groupBy(skus, ({ spuId }) => spuId)
  // Walks the ids as given, so the result keeps the caller's order and not that of the query.
  return spuIds.flatMap((spuId) => {
    const own = skusOf.get(spuId) ?? []
    const skuInfo = own.flatMap(({ id }) =>
      unitsOf(id).map(({ goodsSn, unitId = 0, unitName, main, rate, salePrice }) => ({
        goodsSn,
        unitId,
        unitName,
        main,
        rate,
        tradePrice: Number(salePrice),
        idUnitId: keyOf(id, unitId),
      })),
    )
    const [first] = own
    // An id without any SKU is left out, as there is no name or picture to show for it.
    if (!first) return []
    const { name, imgUrl: imagine } = first
    return [{ spuId, goodsSn: skuInfo[0]?.goodsSn ?? '', name, imagine, skuInfo }]
  })
}

function selectGoods({ db, input, user }: Call) {
  const asked = input.list('spuIds').map(Number)
  // Goods asked for by id come back together as a single page, without a search.
  if (asked.length > 0) return { optionList: goodsItems(db, asked), currentPage: 1, totalPage: 1 }
  const page = paging(input.number('page'))
  const { ids, count } = findGoodsPage(db, input, { bySpu: true, context: { user }, paging: page })
  // The search returns SKU ids, one per goods item, so they are translated to spuIds before the
  // items are read.
  const spus = db.all<{ id: number; spuId: number }>(
    `SELECT id, spuId FROM skus WHERE id ${IN_LIST}`,
    JSON.stringify(ids),
  )
  const spuOf = new Map(spus.map(({ id, spuId }) => [id, spuId]))
  // Mapping over `ids` keeps the order of the search. The count covers all pages: 41 items at 20 a
  // page would make 3.
  return {
    optionList: goodsItems(
      db,
      ids.flatMap((id) => spuOf.get(id) ?? []),
    ),
    currentPage: page.page,
    totalPage: Math.ceil(count / page.size),
  }
}

type StoredRow = Required<DiscountRow>

const rowOf = (db: Database, id: number) =>
  db.get<StoredRow>(`${ROW} WHERE id = ?`, id) ?? refuse('活动不存在')

/**
 * Guards both saving and revoking, so a discount that is revoked or ended stays as it is.
 */
function checkOpen({ status }: DiscountRow): void {
  if (status === DISCOUNT_STATUS.revoked) refuse('活动已撤销')
  if (status === DISCOUNT_STATUS.ended) refuse('活动已结束')
}

const SAVED_SHAPE: Shape<SavedDiscount> = {
  id: 'number',
  activityName: 'text',
  validBegin: 'number',
  validEnd: 'number',
  synWechatShop: 'number',
  synOfflineStore: 'number',
  optimisticLockVersion: 'number',
  goodsList: [{ spuId: 'number', unitId: 'number', activityDiscount: 'number' }],
}

function checkGoods(db: Database, goodsList: SavedDiscount['goodsList']): void {
  if (goodsList.length === 0) refuse('请添加商品')
  // A missing discount counts as -1 and is refused with the negative ones, while 0 is allowed.
  if (!goodsList.every(({ activityDiscount = -1 }) => activityDiscount >= 0)) refuse('折扣有误')
  // An item counts as stopped only when none of its SKUs is on sale. Its lowest goods number then
  // stands for it in the refusal.
  const stopped = db.all<{ goodsSn: string }>(
    `SELECT min(goodsSn) AS goodsSn FROM skus WHERE spuId ${IN_LIST}
     GROUP BY spuId HAVING NOT max(isOnSale)`,
    JSON.stringify(goodsList.map(({ spuId }) => spuId)),
  )
  if (stopped.length === 0) return
  refuse('有商品已停用，不能参加活动', { object: stopped.map(({ goodsSn }) => goodsSn) })
}

function save({ db, input, user }: Call) {
  const { id, goodsList, optimisticLockVersion, ...sent } = input.jsonWith<SavedDiscount>(
    SAVED_SHAPE,
    'activityName',
    'validBegin',
    'validEnd',
    'goodsList',
  )
  if (!sent.activityName.trim()) refuse('请填写活动名称')
  if (sent.validEnd <= sent.validBegin) refuse('结束时间应该大于开始时间')
  checkGoods(db, goodsList)
  const stored = id ? rowOf(db, id) : undefined
  const activity = {
    activityName: sent.activityName.trim(),
    validBegin: sent.validBegin,
    validEnd: sent.validEnd,
    synWechatShop: (sent.synWechatShop ?? stored?.synWechatShop) ? 1 : 0,
    synOfflineStore: (sent.synOfflineStore ?? stored?.synOfflineStore) ? 1 : 0,
    updaterName: user.name,
  }
  const activityId = id || db.insert('activities', activity)
  if (id && stored) {
    // Both checks must pass before the first write. The closed state comes first, so a revoked
    // discount is reported as such even when the sender's version is stale too.
    checkOpen(stored)
    checkLockVersion(stored.optimisticLockVersion, optimisticLockVersion)
    // After a save against version 3 the row holds 4, so another page that still sends 3 is
    // refused.
    const changes = { ...activity, optimisticLockVersion: stored.optimisticLockVersion + 1 }
    db.update('activities', id, changes)
    // The goods are replaced as a whole: a line missing from the sent list is gone from the
    // discount.
    db.run('DELETE FROM activityGoods WHERE activityId = ?', id)
  }
  // The index is stored as the position, by which listPrices sorts.
  goodsList.forEach(({ spuId, unitId, activityDiscount }, position) =>
    db.insert('activityGoods', { activityId, spuId, unitId, position, activityDiscount }),
  )
  // Read again so that the reply carries the status and the new lock version, which the next save
  // must send.
  return ok(rowOf(db, activityId))
}

function revoke({ db, input, user }: Call) {
  const row = rowOf(db, input.requiredNumber('activityId'))
  checkOpen(row)
  // The row stays and is only marked. Raising the version also makes a page opened before the
  // revocation stale.
  db.update('activities', row.id, {
    isRevoked: 1,
    updaterName: user.name,
    optimisticLockVersion: row.optimisticLockVersion + 1,
  })
  return ok()
}

/** Limited-time discounts. Their tables lie below the sales that they price. */
export const discountsArea: Area = {
  endpoints: [
    endpoint(`${PATH}/activityRecordListJSON.ac`, listDiscounts),
    endpoint(`${PATH}/getGoodsActivityPriceListJSON.ac`, 'viewPromotionActivity', listPrices),
    endpoint('/admin/inner/goods/goodsSelectForActivitySpu.ac', selectGoods),
    endpoint(`${PATH}/saveActivityRecord.ac`, EDIT, save),
    endpoint(`${PATH}/destroyActivityRecord.ac`, EDIT, revoke),
  ],
}
