/*
 * Fills the database with two marketplace shops, the links from their goods to the company's
 * catalogue, and their orders. seedMarketplace runs the steps in order: shops, links, a batch of
 * made-up earlier orders, then the named ones in ESHOP_ORDERS. Both batches go through place,
 * which numbers an order by how many are stored already, so the order of the calls decides the
 * numbers. The named orders are exported with eshopOrderId, which finds one again by its buyer.
 */
import { EshopDelivery, TRADE_STATUS } from '@/features/shopOrders/marketplace/types'
import { goodsSnOf, GOODS } from '../../books/catalogue/seed/fixedGoods'
import { DAY } from '../../books/seed/fixed'
import { DELIVERY_COMPANIES } from '../../delivery/shipping/seed'
import type { SeedOptions } from '../../frame/area'
import type { Database } from '../../frame/database'
import { wallClock } from '../../frame/days'
import { seededRandom } from '../../frame/random'

const { freight } = DELIVERY_COMPANIES

export const ESHOPS = {
  taobao: {
    id: 1,
    name: '好味来旗舰店',
    shopType: 'taobao',
    account: 'haoweilai',
    deliveryCompanyId: freight.id,
    synCustomerRemark: 1,
    synSallerRemark: 1,
    sender: '好味来发货部',
    telphone: '057188001234',
    address: '杭州市上城区秋涛路128号',
  },
  alibaba: {
    id: 2,
    name: '好味来批发',
    shopType: 'alibaba',
    account: 'hwlpifa',
    deliveryCompanyId: freight.id,
  },
} as const

/** Goods as their buyers see them. The last has no counterpart in the company's catalogue yet. */
const SOLD = {
  chips: { ...GOODS.chips, goodsName: '好味来原味薯片大包装追剧零食', sku: '口味:原味;规格:70克' },
  tissue: { ...GOODS.tissue, goodsName: '柔云抽纸整提家用实惠装', sku: '规格:10包/提' },
  candle: { ...GOODS.candle, goodsName: '香薰蜡烛卧室助眠礼物', sku: '香型:白茶' },
}

/**
 * The links and the order lines both derive a goods id here, which is what makes them match: goods
 * 7 is '680000000007' in either table.
 */
const thirdIdOf = (id: number) => String(680_000_000_000 + id)

type Sold = keyof typeof SOLD

/**
 * What differs from one seeded order to the next. An order that leaves out the optional fields is
 * waiting to be sent, with no refund and no parcel number.
 */
interface Placed {
  shop: { id: number }
  buyer: readonly [consignee: string, cellphone: string, district: string, address: string]
  lines: readonly (readonly [Sold, quantity: number])[]
  status?: string
  thirdOrderRefundCount?: number
  deliverySn?: string
}

const { toPay, toSend, sent, finished } = TRADE_STATUS

/** Orders that journeys may rely on, by their buyers. All of them are of today. */
export const ESHOP_ORDERS = {
  linked: {
    shop: ESHOPS.taobao,
    buyer: ['林小满', '13588001201', '上城区', '望江街道近江家园5幢1202室'],
    lines: [
      ['chips', 3],
      ['tissue', 1],
    ],
  },
  /** One of its lines is linked to no goods item. */
  unlinked: {
    shop: ESHOPS.taobao,
    buyer: ['程一诺', '13588001202', '滨江区', '长河街道江南大道588号'],
    lines: [
      ['chips', 2],
      ['candle', 4],
    ],
  },
  wholesale: {
    shop: ESHOPS.alibaba,
    buyer: [
      '义乌市福田街道嘉品百货商行采购部王经理',
      '13588001203',
      '余杭区',
      '五常大道166号2号仓',
    ],
    lines: [['tissue', 40]],
  },
  unpaid: {
    shop: ESHOPS.taobao,
    buyer: ['许文静', '13588001204', '西湖区', '文一西路75号'],
    lines: [['chips', 1]],
    status: toPay,
  },
  sent: {
    shop: ESHOPS.taobao,
    buyer: ['邵明', '13588001205', '拱墅区', '湖墅南路198号'],
    lines: [['chips', 6]],
    status: sent,
    deliverySn: 'DPK3600012345',
  },
} satisfies Record<string, Placed>

/**
 * Looks the order up by its consignee, so no two seeded orders may share a name with one of
 * ESHOP_ORDERS. The answer is 0 where the order was not seeded.
 */
export const eshopOrderId = (db: Database, name: keyof typeof ESHOP_ORDERS) =>
  db.value<number>('SELECT id FROM eshopOrders WHERE consignee = ?', ESHOP_ORDERS[name].buyer[0]) ??
  0

function place(db: Database, placed: Placed, payTime: number): void {
  const { shop, buyer, lines, status = toSend, thirdOrderRefundCount = 0, deliverySn = '' } = placed
  const [consignee, cellphone, district, address] = buyer
  // Counted before the insert, so the first order is 1 and its serial '0001'. Both order numbers
  // end in this serial, which keeps them apart within a day.
  const count = db.value<number>('SELECT count(*) + 1 FROM eshopOrders') ?? 1
  const serial = String(count).padStart(4, '0')
  const orderId = db.insert('eshopOrders', {
    orderSn: `WS${wallClock(payTime).format('YYYYMMDD')}${serial}`,
    thirdOrderSn: `39${wallClock(payTime).format('YYMMDD')}000110${serial}`,
    eshopId: shop.id,
    status,
    payTime,
    thirdOrderRefundCount,
    deliverySn,
    consignee,
    cellphone,
    province: '浙江省',
    city: '杭州市',
    district,
    address,
    deliveryType: EshopDelivery.byCompany,
    deliveryId: freight.id,
    isSend: status === sent || status === finished ? 1 : 0,
  })
  // A parcel number comes with a first step, at the time of payment. Orders without one get no
  // step.
  if (deliverySn) db.insert('parcelSteps', { deliverySn, time: payTime })
  for (const [name, quantity] of lines) {
    const { id, goodsName, sku: skuProperties, price } = SOLD[name]
    // The line keeps its own copy of the picture, or an empty text where the goods have none
    // stored.
    const picPath = db.value<string>('SELECT imgUrl FROM goods WHERE id = ?', id) ?? ''
    const goods = { thirdGoodsId: thirdIdOf(id), thirdGoodsSkuid: '', goodsName, skuProperties }
    db.insert('eshopOrderLines', { orderId, ...goods, picPath, quantity, price })
  }
}

/**
 * None of these names occurs in ESHOP_ORDERS, or eshopOrderId could find an earlier order instead.
 */
const BUYERS = '沈佳 陆子涵 章丽 盛凯 俞敏 韩雪 蒋一鸣 钟琳 姚远 方晓 戴维维 严冬'.split(' ')

function seedEarlier(db: Database): void {
  // A fixed seed gives the same picks on each run. They are drawn in sequence, so a pick added or
  // moved in the loop changes those after it.
  const random = seededRandom(24)
  for (let index = 0; index < 22; index++) {
    const street = random.pick(['解放路', '文三路', '市心中路'])
    // The first ten orders still wait to be sent; the other twelve are finished and have parcel
    // numbers.
    const isOver = index >= 10
    const placed: Placed = {
      shop: random.pick([ESHOPS.taobao, ESHOPS.alibaba]),
      buyer: [
        random.pick(BUYERS),
        `1375710${1000 + index}`,
        random.pick(['上城区', '西湖区', '萧山区']),
        `${street}${random.integer(1, 400)}号`,
      ],
      lines: [[random.pick(['chips', 'tissue']), random.integer(1, 5)]],
      status: isOver ? finished : toSend,
      thirdOrderRefundCount: index === 12 ? 1 : 0,
      deliverySn: isOver ? `DPK36000${10_000 + index}` : '',
    }
    // Ten more minutes for each index keep the times apart. Index 3 was paid a day and 30 minutes
    // ago, index 10 five days and 100 minutes, index 21 sixteen days and 210 minutes.
    place(db, placed, Date.now() - (isOver ? index - 5 : 1) * DAY - index * 600_000)
  }
}

/** Only the two wholesalers sell on marketplaces. */
export function seedMarketplace(db: Database, { shop }: SeedOptions): void {
  if (shop === 'retail' || shop === 'warehouse') return
  for (const eshop of Object.values(ESHOPS)) {
    db.insert('eshops', eshop)
    // The candle is left out on purpose: its line in the unlinked order must find no goods item.
    for (const { id } of [SOLD.chips, SOLD.tissue]) {
      const goods = { thirdGoodsId: thirdIdOf(id), thirdGoodsSkuid: '' }
      db.insert('eshopGoodsMaps', { eshopId: eshop.id, ...goods, innerGoodsKey: goodsSnOf(id) })
    }
  }
  // These come first, so in an empty table they take serials 0001 to 0022 and the named orders
  // 0023 to 0027.
  seedEarlier(db)
  Object.values<Placed>(ESHOP_ORDERS).forEach((order, index) =>
    place(db, order, Date.now() - (index + 1) * 60_000),
  )
}
