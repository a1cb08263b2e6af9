/*
 * Keeps a batch share with its own prices, and shows the latest one to the fan who receives it.
 * `keepShare` can first put the goods on sale, then reads their units, stores a price for each and
 * answers with what the card needs. The outside section reads the same two tables back, so the two
 * sides meet only in the database.
 */
import { randomUUID } from 'node:crypto'
import { html } from 'hono/html'
import type { SentShare } from '@/features/messages/batchShare/types'
import type { ServiceTag } from '@/features/shop/settingsTypes'
import { type Call, type OutsideSection, requireRight } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, refuse } from '../../frame/replies'
import { companyOf } from '../../session/company'
import { setOnSale } from '../../shop/commodities/batches'
import { readShopDocument } from '../../shop/documents'
import { readUnitRows } from './goods'

/**
 * Limits the entries of `goodsList`, not the price rows, of which one entry can bring several.
 */
const MOST_GOODS = 400
/**
 * At most this many different pictures go on the card; blank ones are dropped before the cut.
 */
const PICTURES = 4

export const sharesSchema = `
  CREATE TABLE commodityQuotations (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    uuid TEXT NOT NULL,
    userId INTEGER NOT NULL,
    createTime INTEGER NOT NULL
  );
  -- The price of one SKU in one unit, which no other share and no list of the shop knows.
  CREATE TABLE commodityQuotationPrices (
    quotationId INTEGER NOT NULL REFERENCES commodityQuotations ON DELETE CASCADE,
    skuUnitId INTEGER NOT NULL REFERENCES goodsUnits ON DELETE CASCADE,
    price REAL NOT NULL
  );
  CREATE INDEX commodityQuotationPricesByShare ON commodityQuotationPrices (quotationId);
`

export function keepShare({ db, input, user }: Call) {
  const { type, goodsList } = input.jsonWith<SentShare>(
    {
      type: 'number',
      goodsList: [
        {
          spuId: 'number',
          tradePrice: 'number',
          goodUnitList: [{ id: 'number', price: 'number' }],
          commoditySkuList: [{ skuId: 'number', price: 'number' }],
        },
      ],
    },
    'goodsList',
  )
  if (goodsList.length > MOST_GOODS) refuse(`最多选择${MOST_GOODS}个商品`)
  const spuIds = goodsList.map(({ spuId }) => spuId)
  // Type 1 also puts the goods on sale, which takes a right beyond the one that the endpoint asks
  // for. It has to happen before the rows are read, or the filter below would drop the goods just
  // put on sale.
  if (Number(type) === 1) {
    requireRight(user, 'commodityManEdit')
    const where = 'isOnSale AND spuId IN (SELECT value FROM json_each(?))'
    setOnSale(db, true, where, JSON.stringify(spuIds))
  }

  // Goods that aren't on sale in the shop are left out without a word; the share is refused only
  // when nothing remains.
  const rows = readUnitRows(db, spuIds).filter(({ isOnSale }) => isOnSale)
  if (rows.length === 0) refuse('所选商品未上架商城')
  // The later entry wins in a Map, so the order of the two spreads matters: with 20 for a unit and
  // 18 for a SKU under the same id, 18 is kept. Ids become numbers to match those of the rows.
  const prices = new Map(
    goodsList.flatMap(({ goodUnitList, commoditySkuList }) => [
      ...(goodUnitList ?? []).map(({ id, price }) => [Number(id), price] as const),
      // What a customer buys of goods with specs is a SKU, so its price counts.
      ...(commoditySkuList ?? []).map(({ skuId, price }) => [Number(skuId), price] as const),
    ]),
  )
  const uuid = randomUUID()
  const share = { uuid, userId: user.id, createTime: Date.now() }
  const quotationId = db.insert('commodityQuotations', share)
  for (const { id, price } of rows) {
    // A unit for which no price was sent keeps the shop's price. A sent price of 0 stands, as `??`
    // gives way only to null and undefined.
    const shared = { quotationId, skuUnitId: id, price: Number(prices.get(id) ?? price) }
    db.insert('commodityQuotationPrices', shared)
  }

  const { comName: shopName, logo: shopLogo } = companyOf(db)
  const tags = readShopDocument<ServiceTag[]>(db, 'serviceTags') ?? []
  return ok({
    commodityQuotationId: quotationId,
    uuid,
    shopName,
    shopLogo,
    shareImgs: [...new Set(rows.map(({ imgUrl }) => imgUrl).filter(Boolean))].slice(0, PICTURES),
    serviceTags: tags.map(({ name }) => name),
  })
}

interface SharedRow {
  name: string
  unit: string
  price: number
}

/**
 * Follows the order in which the prices were inserted and stops after 60.
 */
const readPrices = (db: Database, quotationId: number) =>
  db.all<SharedRow>(
    `SELECT goods.name, coalesce(units.name, '件') AS unit, price
     FROM commodityQuotationPrices JOIN goodsUnits ON goodsUnits.id = skuUnitId
     JOIN goods ON goods.id = goodsId LEFT JOIN units ON units.id = goodsUnits.unitId
     WHERE quotationId = ? ORDER BY commodityQuotationPrices.rowid LIMIT 60`,
    quotationId,
  )

/** What a fan sees who opens the latest card. */
export const sharedPricesSection: OutsideSection = {
  id: 'wechatFan',
  title: '微信：公众号的粉丝',
  render({ db }) {
    // On an empty table `max` gives null, which leads to the text for no share yet.
    const id = db.value<number>('SELECT max(id) FROM commodityQuotations')
    if (!id) return html`<p>批量推款：还没有收到</p>`
    return html`<p>批量推款：最近收到的款式</p>
      <ul aria-label="批量推款">
        ${readPrices(db, id).map(
          ({ name, unit, price }) => html`<li>${name} ¥${price}/${unit}</li>`,
        )}
      </ul>`
  },
}
