/*
 * Changes many shop commodities at once, mostly picked by the ids of their goods items. The ids
 * travel as JSON text that fills one SQL parameter, and OF_SPUS widens them to the commodities of
 * all SKUs of those items. Most plain column changes go through change, which also raises the lock
 * version of the commodities, while the sale status lives on the SKUs and goes through setOnSale.
 * A SKU without a commodity is passed over by these updates, and some replies are worked out from
 * that.
 */
import { raiseLockVersions } from '../../books/catalogue/read'
import { type Call, endpoint } from '../../frame/area'
import { type Database, IN_LIST } from '../../frame/database'
import { ok, refuse } from '../../frame/replies'
import { FIRST_COMMODITY } from '../../goods/publishing'

const PATH = '/admin/shop/wechat/commodity'
const EDIT = 'commodityManEdit'
const MAX_MINIMUM = 100_000
const GOODS_AT_ONCE = 100

/**
 * Gives the list as JSON text, such as [3,8], which fills the single parameter of IN_LIST. An
 * empty list gives [], which matches nothing.
 */
const idsOf = ({ input }: Call, name: string) => JSON.stringify(input.list(name).map(Number))

const OF_SPUS = `goodsId IN (SELECT id FROM skus WHERE spuId ${IN_LIST})`

/** Makes commodities of all SKUs of these goods items, without putting them on sale. */
function register(db: Database, spuIds: string): void {
  // A commodity's id is its SKU's id plus FIRST_COMMODITY, so each SKU has at most one. OR IGNORE
  // leaves those that exist as they are, which makes it harmless to register the same goods twice.
  db.run(
    `INSERT OR IGNORE INTO commodities (id, goodsId, deliveryFeeTempletId)
     SELECT ${FIRST_COMMODITY} + id, id, (SELECT id FROM deliveryFeeTemplets WHERE isDefault)
     FROM skus WHERE spuId ${IN_LIST}`,
    spuIds,
  )
}

/**
 * The condition goes into the SQL as it stands, so it must be written in the code and hold exactly
 * one parameter, which ids fills last. Only SKUs whose status differs are updated and returned, so
 * a repeated call gives 0 and raises no lock versions.
 */
export function setOnSale(db: Database, isOnSale: boolean, where: string, ids: string): number {
  const changed = db.all<{ id: number }>(
    `UPDATE skus SET wechatShopOnsaleStatus = ?
     WHERE wechatShopOnsaleStatus != ? AND ${where} RETURNING id`,
    isOnSale,
    isOnSale,
    ids,
  )
  raiseLockVersions(
    db,
    changed.map(({ id }) => id),
  )
  return changed.length
}

function putOnSale(call: Call) {
  const spuIds = idsOf(call, 'spuIds')
  // This counts goods items, not SKUs: an item with three stopped SKUs counts once. The update
  // below skips stopped SKUs by its own isOnSale condition.
  const stopped = call.db.value<number>(
    `SELECT count(DISTINCT spuId) FROM skus WHERE NOT isOnSale AND spuId ${IN_LIST}`,
    spuIds,
  )
  setOnSale(call.db, true, `isOnSale AND spuId ${IN_LIST}`, spuIds)
  return ok(undefined, stopped ? `上架成功，其中${stopped}个商品已停用，未上架` : '')
}

/** What each part of a synchronisation takes back to what the catalogue has. */
const SYNC: Record<string, string[]> = {
  baseInfo: ['UPDATE commodities SET name = NULL WHERE :ids'],
  parameterInfo: [],
  skuInfo: [
    'UPDATE commodityUnits SET price = NULL, barCode = NULL WHERE commodityId IN (SELECT id FROM commodities WHERE :ids)',
  ],
  weight: ['UPDATE commodities SET weight = NULL WHERE :ids'],
  pictures: [
    'DELETE FROM commodityPictures WHERE spuId IN (SELECT spuId FROM skus JOIN commodities ON goodsId = skus.id WHERE :ids)',
    'UPDATE commodities SET hasOwnPictures = 0, defaultPic = NULL WHERE :ids',
  ],
  detailInfo: ['UPDATE commodities SET description = NULL WHERE :ids'],
}

/**
 * Without any part named, all parts of SYNC are run; "baseInfo,weight" runs just these two. A part
 * with an empty list, such as parameterInfo, is accepted and changes nothing, while an unknown one
 * is refused.
 */
function synchronise({ db, input }: Call, spuIds: string) {
  const parts = input.text('synType').split(',').filter(Boolean)
  for (const part of parts.length > 0 ? parts : Object.keys(SYNC)) {
    for (const sql of SYNC[part] ?? refuse('同步内容有误')) {
      // A string pattern replaces only its first match, so a statement in SYNC may hold :ids once
      // and takes one parameter. Columns set to NULL let the goods' own values show through again,
      // and hasOwnPictures at 0 makes takeOverPictures copy the pictures anew on the next visit.
      db.run(sql.replace(':ids', OF_SPUS), spuIds)
    }
  }
  touch(db, spuIds)
  return ok()
}

/** An editor that is open on one of them must start again. */
function touch(db: Database, spuIds: string): void {
  const sql = `UPDATE commodities SET optimisticLockVersion = optimisticLockVersion + 1 WHERE ${OF_SPUS}`
  db.run(sql, spuIds)
}

/**
 * The request names SKUs, but synchronising works on whole goods items, so the other SKUs of an
 * item are taken along. SKUs 3 and 4 of item 9 give [9].
 */
const spusOfGoods = (call: Call) =>
  JSON.stringify(
    call.db
      .all<{ spuId: number }>(
        `SELECT DISTINCT spuId FROM skus WHERE id ${IN_LIST}`,
        idsOf(call, 'goodsId'),
      )
      .map(({ spuId }) => spuId),
  )

/** The columns are named here, never by the request. */
function change(db: Database, spuIds: string, column: string, value: number | null): number {
  // The result counts the commodities updated below, not those touched here. It is 0 when none of
  // the goods has a commodity, which setLabel and setMinimum rely on.
  touch(db, spuIds)
  return db.run(`UPDATE commodities SET ${column} = ? WHERE ${OF_SPUS}`, value, spuIds)
}

function setLabel(call: Call) {
  const { db, input } = call
  // One label is set for each call: the first of these names that came with a value wins, and the
  // others are ignored. The names are also the column names that change puts into its SQL.
  const sent = ['isBest', 'isHot', 'isNew'].find((name) => input.text(name) !== '')
  const label = sent ?? refuse('请选择标签')
  const changed = change(db, idsOf(call, 'spuIds'), label, Number(input.flag(label)))
  return changed > 0 ? ok(undefined, '设置成功！') : refuse('所选商品还未上架过')
}

function checkExists(call: Call) {
  // An item is missing only if none of its SKUs has a commodity; one registered SKU is enough. The
  // reply is true or an object with the missing goods, so the client must tell the two apart.
  const missing = call.db.all<{ id: number; name: string }>(
    `SELECT id, name FROM spus WHERE id ${IN_LIST} AND id NOT IN (
       SELECT spuId FROM skus JOIN commodities ON goodsId = skus.id)`,
    idsOf(call, 'spuIds'),
  )
  if (missing.length === 0) return ok(true)
  return ok({
    lstNotUploadGoodsSpuIds: missing.map(({ id }) => id),
    goodsNameList: missing.map(({ name }) => name),
  })
}

function templetOf({ db, input }: Call): number | null {
  // With the switch off, or an id that is 0 or not sent, the result is null, which takes the
  // templet away. Any other id must exist.
  const id = input.flag('isDeliveryFee') ? input.number('deliveryFeeTempletId') : 0
  if (!id) return null
  return (
    db.value<number>('SELECT id FROM deliveryFeeTemplets WHERE id = ?', id) ?? refuse('模板不存在')
  )
}

function setTempletOfAll(call: Call) {
  const { db, input } = call
  if (!input.flag('isAll')) refuse('请选择商品')
  // One SKU on sale brings in its whole goods item, so commodities of its SKUs that are off sale
  // get the templet as well.
  const spus = db.all<{ spuId: number }>(
    'SELECT DISTINCT spuId FROM skus WHERE wechatShopOnsaleStatus',
  )
  const spuIds = JSON.stringify(spus.map(({ spuId }) => spuId))
  change(db, spuIds, 'deliveryFeeTempletId', templetOf(call))
  return ok()
}

function setVisibility(call: Call) {
  const { db, input } = call
  const visibleLevel = input.requiredNumber('visibleLevel')
  const clientItemIds = idsOf(call, 'clientItemIdList')
  if (![0, 1, 2, 3].includes(visibleLevel)) refuse('可见权限有误')
  // Level 2 shows goods to chosen client classes only, so an empty choice is refused, before
  // anything is written.
  if (visibleLevel === 2 && clientItemIds === '[]') refuse('请设置具体客户分类再保存！')
  const spuIds = idsOf(call, 'spuIds')
  change(db, spuIds, 'visibleLevel', visibleLevel)
  const ids = db.all<{ id: number }>(`SELECT id FROM commodities WHERE ${OF_SPUS}`, spuIds)
  // The classes are replaced at every level, so a level sent without classes also clears those
  // chosen before.
  for (const { id } of ids) setClientItems(db, id, clientItemIds)
  return ok()
}

/**
 * Replaces the whole choice. Ids are taken from clientItems, so unknown ones drop out silently,
 * and [] leaves the commodity with none.
 */
export function setClientItems(db: Database, commodityId: number, clientItemIds: string): void {
  db.run('DELETE FROM commodityClientItems WHERE commodityId = ?', commodityId)
  db.run(
    `INSERT INTO commodityClientItems SELECT ?, id FROM clientItems WHERE id ${IN_LIST}`,
    commodityId,
    clientItemIds,
  )
}

function minimumOf({ input }: Call): number {
  const minimum = input.requiredNumber('initOrderNum')
  // Whole numbers from 0 to 100,000 pass, both ends included; 2.5 or -1 is refused.
  const isSound = Number.isInteger(minimum) && minimum >= 0 && minimum <= MAX_MINIMUM
  return isSound ? minimum : refuse('起订量有误')
}

/** Gives how many goods items and SKUs were taken in hand, and how many of these were never listed. */
function setMinimum(call: Call, spuIds: number[]) {
  const text = JSON.stringify(spuIds)
  const count = `SELECT count(*) FROM skus WHERE spuId ${IN_LIST}`
  const pickGoodsSkuNum = call.db.value<number>(count, text) ?? 0
  // minimumOf is worked out before change is entered, so a bad minimum is refused before any
  // write. If the goods have 5 SKUs and 3 of these have a commodity, changed is 3 and
  // neverOnSaleNum is 2.
  const changed = change(call.db, text, 'minimum', minimumOf(call))
  return {
    pickGoodsNum: spuIds.length,
    pickGoodsSkuNum,
    flashSaleGoodsNum: 0,
    neverOnSaleNum: pickGoodsSkuNum - changed,
  }
}

function setMinimumOfPage(call: Call) {
  const page = call.input.number('page') ?? 1
  const all = call.db.all<{ id: number }>('SELECT id FROM spus ORDER BY id').map(({ id }) => id)
  // Page 2 starts at index 100 and takes up to 100 goods items. The order by id keeps the pages
  // from overlapping, totalCount tells the client how many there are to go through, and a page
  // past the end changes nothing.
  const start = (page - 1) * GOODS_AT_ONCE
  const counts = setMinimum(call, all.slice(start, start + GOODS_AT_ONCE))
  return ok({ totalCount: all.length, ...counts })
}

export const batchEndpoints = [
  endpoint(`${PATH}/commodityPutOnSaleBySpu.ac`, EDIT, putOnSale),
  endpoint(`${PATH}/commodityPutOffSaleBySpu.ac`, EDIT, (call) => {
    // Goods in a flash sale stay on sale; they are passed over without a word in the reply.
    const free = 'spuId NOT IN (SELECT spuId FROM flashSaleSpus)'
    setOnSale(call.db, false, `${free} AND spuId ${IN_LIST}`, idsOf(call, 'spuIds'))
    return ok()
  }),
  endpoint(`${PATH}/synCommodityBySpu.ac`, EDIT, (call) =>
    synchronise(call, idsOf(call, 'spuIds')),
  ),
  endpoint(`${PATH}/synCommodity.ac`, EDIT, (call) => synchronise(call, spusOfGoods(call))),

  endpoint(`${PATH}/openAllCommodityUnit.ac`, EDIT, ({ db }) => {
    // SQLite needs the WHERE true: without it, the ON of ON CONFLICT would be read as a join
    // condition of the SELECT. On a conflict only onSale is set, so a unit's own price and bar
    // code stay.
    db.run(`INSERT INTO commodityUnits (commodityId, unitId, onSale)
      SELECT commodityId, unitId, 1 FROM commodityPrices WHERE true
      ON CONFLICT DO UPDATE SET onSale = 1`)
    return ok(undefined, '已启用全部单位')
  }),
  // Only a user without the right to edit sees no more than this in the menu, so she may do it.
  endpoint(`${PATH}/openPartCommodityUnitBySpu.ac`, 'commodityManView', (call) => {
    call.db.run(
      `INSERT INTO commodityUnits (commodityId, unitId, onSale)
       SELECT commodityId, unitId, 1 FROM commodityPrices WHERE ${OF_SPUS}
       ON CONFLICT DO UPDATE SET onSale = 1`,
      idsOf(call, 'spuIds'),
    )
    return ok(undefined, '所选商品的单位已启用')
  }),
  endpoint(`${PATH}/batchUpdateCommodityLabelBySpu.ac`, EDIT, setLabel),
  endpoint(`${PATH}/batchUpdateCommodityIsVirtual.ac`, EDIT, (call) => {
    const isVirtual = call.input.requiredNumber('isVirtual') === 1 ? 1 : 0
    change(call.db, idsOf(call, 'spuIds'), 'isVirtual', isVirtual)
    return ok()
  }),
  endpoint(`${PATH}/batchUpdateVisibleLevelBySpu.ac`, EDIT, setVisibility),

  endpoint(`${PATH}/checkSelectGoodsExistCommodityVO.ac`, checkExists),
  endpoint(`${PATH}/goodsPutOnSaleBatch`, EDIT, (call) => {
    register(call.db, idsOf(call, 'spuIds'))
    return ok()
  }),
  endpoint(`${PATH}/setDeliverytempletBatchBySpu.ac`, EDIT, (call) => {
    change(call.db, idsOf(call, 'spuIds'), 'deliveryFeeTempletId', templetOf(call))
    return ok()
  }),
  endpoint(`${PATH}/setDeliverytempletBatch.ac`, 'freightConfig', setTempletOfAll),

  endpoint(`${PATH}/batchUpdateMinimumBySpu.ac`, EDIT, (call) =>
    ok({
      totalCount: call.input.list('spuIds').length,
      ...setMinimum(call, call.input.list('spuIds').map(Number)),
    }),
  ),
  endpoint(`${PATH}/batchUpdateAllMinimum.ac`, EDIT, setMinimumOfPage),
]
