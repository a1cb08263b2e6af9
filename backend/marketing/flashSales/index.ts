/*
 * Runs flash sales for the shop's admin side: listing, saving, moving them between states,
 * removing them and preparing the data for sharing one. Handlers load a row of `flashSales`
 * through `storedSale`, which refuses an unknown id, and `recordOf` turns a row into the reply
 * with its goods and remaining stock. A sale must be offline to be edited or begun; `move` then
 * puts it online, back offline or to a stop. Nothing here writes the states running and over:
 * `FILTERS` works them out from the times. Saving and moving both raise `optimisticLockVersion`,
 * so a form loaded earlier no longer matches.
 */
import type { FlashPromotion, FlashSale } from '@/features/marketing/flashSales/types'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { freightOf } from '../../album/freight'
import { findGoodsBySn } from '../../books/catalogue/read'
import { DAY } from '../../books/seed/fixed'
import { type Area, type Call, endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { checkLockVersion, ok, paging, refuse, rowsPage } from '../../frame/replies'
import type { Shape } from '../../frame/shapes'
import { heldByFlashSale } from '../../goods/flashSales'
import { FIRST_COMMODITY } from '../../goods/publishing'
import { ACCOUNTS } from '../../session/accounts'
import { flashSoldOf } from '../../shopOrders/flashSold'
import { miniProgramCode, releasedVersion } from '../../session/miniProgram'
import { listGoods, readSpu } from './goods'

const PATH = '/admin/inner/flashsale'
const VIEW = 'marketingManagementView'
const EDIT = 'marketingManagementEdit'

const STATE = { offline: 1, online: 2, running: 3, over: 4, stopped: 5 } as const

type Timed = 'beginTime' | 'endTime'
/**
 * A table row: the goods lines are JSON text in `goodsRows`, and `spuId` stands beside them for
 * finding the goods and any competing sale. `recordOf` keeps both out of the reply.
 */
type StoredSale = Required<Pick<FlashSale, 'id' | 'state' | 'optimisticLockVersion' | Timed>> &
  Omit<FlashSale, 'flashSaleGoodsList'> & { spuId: number; goodsRows: string }

/**
 * Times are stored in milliseconds, as `Date.now()` gives them, while SQLite counts seconds;
 * 'subsec' keeps the fraction, so 1.25 becomes 1250.
 */
const NOW = "unixepoch('subsec') * 1000"

/** What is running or over still has state 2, in which it went online. */
const FILTERS: Record<number, string> = {
  [STATE.offline]: 'state = 1',
  [STATE.online]: `state = 2 AND beginTime > ${NOW}`,
  [STATE.running]: `state = 2 AND beginTime <= ${NOW} AND endTime > ${NOW}`,
  [STATE.over]: `state = 2 AND endTime <= ${NOW}`,
  [STATE.stopped]: 'state = 5',
}

/**
 * Remaining stock is worked out on each read, not stored: two lines of 20 with 3 and 5 sold leave
 * 17 + 15 = 32.
 */
function recordOf(db: Database, { spuId, goodsRows, ...sale }: StoredSale) {
  const flashSaleGoodsList = JSON.parse(goodsRows) as FlashSale['flashSaleGoodsList']
  const sku = db.get<{ id: number; unit: string }>(
    'SELECT id, unit FROM goods WHERE spuId = ?',
    spuId,
  )
  return {
    ...sale,
    flashSaleGoodsList: flashSaleGoodsList.map((row) => ({ ...row, flashSaleId: sale.id })),
    commodityVO: sku && { id: FIRST_COMMODITY + sku.id, unit: sku.unit },
    totalRemainQuantity: flashSaleGoodsList.reduce(
      (sum, row) => sum + Number(row.quantity) - flashSoldOf(db, sale, row),
      0,
    ),
  }
}

const storedSale = (db: Database, id: number) =>
  db.get<StoredSale>('SELECT * FROM flashSales WHERE id = ?', id) ?? refuse('活动不存在')

function listSales({ db, input }: Call) {
  const page = paging(input.number('page'))
  // A missing or unlisted state falls back to '1', which holds for every row. The condition comes
  // from `FILTERS`, not from the request, so it can stand in the SQL text; the count below must
  // use the same one, or the pages would not add up.
  const where = FILTERS[input.number('state') ?? 0] ?? '1'
  const rows = db.all<StoredSale>(
    `SELECT * FROM flashSales WHERE ${where} ORDER BY id DESC LIMIT ? OFFSET ?`,
    page.size,
    page.offset,
  )
  const count = db.value<number>(`SELECT count(*) FROM flashSales WHERE ${where}`) ?? 0
  return rowsPage(
    rows.map((row) => recordOf(db, row)),
    count,
    page,
  )
}

const SALE_SHAPE: Shape<FlashSale> = {
  id: 'number',
  name: 'text',
  beginTime: 'number',
  endTime: 'number',
  goodsSn: 'text',
  restrictionQuantity: 'number',
  searchMode: 'number',
  optimisticLockVersion: 'number',
  autoOffline: 'number',
  deliveryFeeTempletId: 'number',
  flashSaleGoodsList: [
    {
      goodsSn: 'text',
      name: 'text',
      price: 'number',
      flashPrice: 'number',
      quantity: 'number',
      unitId: 'number',
      spuId: 'number',
      skuProperty: 'text',
    },
  ],
}

function saveSale({ db, input, user }: Call) {
  const sent = input.jsonWith<FlashSale & Required<Pick<FlashSale, Timed>>>(
    SALE_SHAPE,
    ...(['name', 'beginTime', 'endTime', 'goodsSn', 'flashSaleGoodsList'] as const),
  )
  if (!sent.name.trim()) refuse('请填写活动名称')
  if (sent.endTime <= sent.beginTime) refuse('开始时间不能大于等于结束时间')
  if (sent.flashSaleGoodsList.length === 0) refuse('请选择参与秒杀的商品')
  const { spuId } = findGoodsBySn(db, sent.goodsSn) ?? refuse('商品不存在')
  const stored = sent.id ? storedSale(db, sent.id) : undefined
  // When an edit leaves them out, `autoOffline` and `deliveryFeeTempletId` keep their stored
  // values, while `searchMode` becomes null and `restrictionQuantity` 0. `spuId` comes from the
  // goods found by `goodsSn`, not from the lines sent.
  const sale = {
    name: sent.name,
    beginTime: sent.beginTime,
    endTime: sent.endTime,
    spuId,
    goodsSn: sent.goodsSn,
    searchMode: sent.searchMode ?? null,
    restrictionQuantity: sent.restrictionQuantity ?? 0,
    goodsRows: JSON.stringify(sent.flashSaleGoodsList),
    autoOffline: sent.autoOffline ?? stored?.autoOffline ?? 0,
    deliveryFeeTempletId: sent.deliveryFeeTempletId ?? stored?.deliveryFeeTempletId ?? 0,
    updateTime: Date.now(),
    lastEditorName: user.name,
  }
  if (stored) {
    if (stored.state !== STATE.offline) refuse('活动已上线，不能修改')
    checkLockVersion(stored.optimisticLockVersion, sent.optimisticLockVersion)
    const optimisticLockVersion = stored.optimisticLockVersion + 1
    db.update('flashSales', stored.id, { ...sale, optimisticLockVersion })
  }
  // A new row is given neither state nor version, so the table has to supply them; reading the row
  // back below brings them into the reply.
  const id =
    stored?.id ??
    db.insert('flashSales', { ...sale, createTime: Date.now(), creatorName: user.name })
  return ok(recordOf(db, storedSale(db, id)))
}

/** A step of its life, allowed from these states. */
function move(
  from: readonly number[],
  state: number,
  check?: (db: Database, sale: StoredSale) => void,
) {
  // The stored state and the extra check come before the write, so a refusal changes nothing. A
  // sale whose time is over still has state 2 and can be taken offline or stopped like a running
  // one.
  return ({ db, input }: Call) => {
    const sale = storedSale(db, input.requiredNumber('id'))
    if (!from.includes(sale.state)) refuse('活动状态已改变，请刷新后重试')
    check?.(db, sale)
    // Raising the version here too outdates a form opened before the sale went online and back:
    // version 3 has become 5.
    db.update('flashSales', sale.id, {
      state,
      optimisticLockVersion: sale.optimisticLockVersion + 1,
    })
    return ok({ state })
  }
}

function checkBegin(db: Database, { spuId, endTime }: StoredSale): void {
  // A begin time in the past is accepted: such a sale runs as soon as it is online.
  if (endTime <= Date.now()) refuse('结束时间不能小于等于当前时间')
  if (heldByFlashSale(db, [spuId]).length > 0) {
    refuse('该商品已参与秒杀活动，同一商品无法同时参与两个活动')
  }
}

function remove({ db, input }: Call) {
  // Looked up first because a DELETE that matches no row would pass silently and be answered with
  // ok.
  const { id } = storedSale(db, input.requiredNumber('id'))
  db.run('DELETE FROM flashSales WHERE id = ?', id)
  return ok()
}

async function spreadData({ db, input, origin }: Call) {
  const sale = recordOf(db, storedSale(db, input.requiredNumber('id')))
  const goods = findGoodsBySn(db, sale.goodsSn) ?? refuse('商品不存在')
  const company = db.get<{ id: number; comName: string; logo: string }>(
    'SELECT id, comName, logo FROM company',
  )
  const page = `goPage=goodsDetail&cid=${company?.id}&goodsId=${sale.commodityVO?.id}&flashSaleId=${sale.id}`
  const shortShareLink = `${origin}/brd/${company?.id}?f=${sale.id}`
  // There is at least one price, since `saveSale` refuses an empty list; `Math.min` of nothing
  // would be Infinity.
  const prices = sale.flashSaleGoodsList.map(({ flashPrice }) => Number(flashPrice))
  const isOwn = releasedVersion(db) !== undefined
  return Response.json(
    ok<FlashPromotion>({
      wxaqrcodeUrl: await miniProgramCode(`pages/start/index?${page}`, isOwn),
      brdShortShareLink: shortShareLink,
      shortShareLink,
      name: goods.originalName,
      defaultPic: goods.imgUrl,
      shopName: company?.comName,
      shopLogo: company?.logo,
      lowestFlashGoodsPrice: Math.min(...prices),
      retailPriceArea: goods.tradePrice,
      flashSaleGoodsCount: sale.totalRemainQuantity,
      deliveryFeeTempletVO: freightOf(db, sale.deliveryFeeTempletId),
    }),
  )
}

/** One in each state, of goods that no test lists, sells or takes off the shop. */
function seed(db: Database): void {
  const listed = db.all<{
    id: number
    spuId: number
    goodsSn: string
    name: string
    price: number
    unitId: number
  }>(
    `SELECT id, spuId, goodsSn, originalName AS name, tradePrice AS price, unitId FROM goods
     WHERE wechatShopOnsaleStatus AND NOT skuEnable AND spuId > ? ORDER BY id LIMIT 5`,
    Math.max(...Object.values(GOODS).map(({ spuId }) => spuId)),
  )
  // Begin and end are days from now: -1 and 2 make a running sale, -9 and -7 one that is over.
  // Written straight to the table, the latter can be online, which `checkBegin` would refuse.
  const samples = [
    { name: '周末特惠', state: STATE.offline, begin: 2, end: 4 },
    { name: '月初开门红', state: STATE.online, begin: 3, end: 5 },
    { name: '今日秒杀', state: STATE.online, begin: -1, end: 2 },
    { name: '上周秒杀', state: STATE.online, begin: -9, end: -7 },
    { name: '清仓特价', state: STATE.stopped, begin: -4, end: 3 },
  ]
  listed.forEach(({ id: _, spuId, ...goods }, position) => {
    const sample = samples[position]
    if (!sample) return
    // Seventy percent of the price, rounded to one decimal: 39.9 * 7 = 279.3, rounded to 279,
    // gives 27.9.
    const row = { ...goods, flashPrice: Math.round(goods.price * 7) / 10, quantity: 20 }
    db.insert('flashSales', {
      name: sample.name,
      state: sample.state,
      spuId,
      goodsSn: goods.goodsSn,
      beginTime: Date.now() + sample.begin * DAY,
      endTime: Date.now() + sample.end * DAY,
      restrictionQuantity: 2,
      goodsRows: JSON.stringify([row]),
      createTime: Date.now(),
      updateTime: Date.now(),
      creatorName: ACCOUNTS.owner.name,
      lastEditorName: ACCOUNTS.owner.name,
    })
  })
}

/** Their tables lie below the goods, which they hold in the shop. */
export const flashSalesArea: Area = {
  seed,
  endpoints: [
    endpoint(`${PATH}/getFlashSaleList.ac`, VIEW, listSales),
    endpoint(`${PATH}/getFlashSaleGoods.ac`, VIEW, listGoods),
    endpoint(`${PATH}/getSpuDetail.ac`, VIEW, readSpu),
    endpoint(`${PATH}/getFlashSaleDetail.ac`, VIEW, ({ db, input }) =>
      ok(recordOf(db, storedSale(db, input.requiredNumber('id')))),
    ),
    endpoint(`${PATH}/refreshFlashSaleStatistics.ac`, VIEW, ({ db, input }) => {
      // Stock is computed whenever a sale is read, so nothing needs refreshing; the lookup is
      // there to refuse an unknown id.
      storedSale(db, input.requiredNumber('id'))
      return ok()
    }),
    endpoint(`${PATH}/getSpreadData.ac`, VIEW, spreadData),
    endpoint(`${PATH}/saveFlashSale.ac`, EDIT, saveSale),
    endpoint(`${PATH}/beginFlashSale.ac`, EDIT, move([STATE.offline], STATE.online, checkBegin)),
    endpoint(`${PATH}/endFlashSale.ac`, EDIT, move([STATE.online], STATE.offline)),
    endpoint(`${PATH}/stopFlashSale.ac`, EDIT, move([STATE.online], STATE.stopped)),
    endpoint(`${PATH}/removeFlashSale.ac`, EDIT, remove),
  ],
}
