import { GOODS } from '../catalogue/seed/fixedGoods'

export const STORES = {
  public: { id: 0, name: '公共门店' },
  main: { id: 1, name: '总店' },
  south: { id: 2, name: '城南分店' },
}

export const STOREHOUSES = {
  main: { id: 1, name: '总仓', storeId: 1 },
  backRoom: { id: 2, name: '门市仓', storeId: 1 },
  south: { id: 3, name: '城南仓', storeId: 2 },
}

export const SETTLEMENT_ACCOUNTS = {
  cash: { id: 1, name: '现金', accountType: 1, storeId: 0 },
  wechat: { id: 2, name: '微信收款', accountType: 4, storeId: 0 },
  alipay: { id: 3, name: '支付宝', accountType: 3, storeId: 0 },
  bank: { id: 4, name: '总店对公账户', accountType: 2, storeId: 1 },
  southCash: { id: 5, name: '城南店钱箱', accountType: 1, storeId: 2 },
}

/** The item that journeys book other costs to. */
export const FREIGHT_ITEM = { id: 42, name: '运费' }

export const CLIENT_ITEMS = {
  /** Has its own prices, and pays with points: 100 points for 1. */
  member: { id: 1, name: '会员客户', priceStatus: 1, sysType: 0, pointRuleId: 1 },
  /** Has its own prices and no points. */
  wholesale: { id: 2, name: '批发客户', priceStatus: 1, sysType: 1 },
  retail: { id: 3, name: '零售客户', priceStatus: 0, sysType: 2 },
  /** Points give a discount: 98 from 1,000 points, 95 from 5,000. */
  vip: { id: 4, name: '贵宾客户', priceStatus: 0, sysType: 0, pointRuleId: 2 },
}

/** Clients that journeys may rely on. The random orders leave them alone. */
export const CLIENTS = {
  /** No documents, prices, discount or points: she can be deleted. */
  plain: { id: 1, clientName: '张丽', cellphone: '13900000001', clientItem: 3 },
  /** Category prices, a discount of 95, 3,150 points and three coupons. Owes nothing. */
  member: {
    id: 2,
    clientName: '王秀英',
    cellphone: '13900000002',
    clientItem: 1,
    discount: 95,
    baseScore: 3150,
    serialCardNumber: '880000000002',
  },
  /** Owes 800: an opening debt of 200 and two open sales of 240 and 360. Her limit is 1,000. */
  debtor: {
    id: 3,
    clientName: '好邻居便利店',
    cellphone: '13900000003',
    clientItem: 2,
    clientDebtLimit: 1000,
  },
  /** Has 50 in hand from a deposit. */
  prepaid: { id: 4, clientName: '刘建军', cellphone: '13900000004', clientItem: 3 },
  /** Her 6,000 points give her a discount of 95. */
  vip: { id: 5, clientName: '周雅琴', cellphone: '13900000005', clientItem: 4, baseScore: 6000 },
  /** Has the sale of yesterday, the draft, and the sales that wait for their store-out. */
  regular: { id: 6, clientName: '福满多超市', cellphone: '13900000006', clientItem: 3 },
  stopped: { id: 7, clientName: '老街杂货铺', cellphone: '13900000007', clientItem: 3, status: 0 },
}

/** In the main warehouse, of each fixed SKU but milk, speaker and the unused one. */
export const FIXED_OPENING_STOCK = 500

/** The milk's batches in the main warehouse: one near its expiry, one fresh. */
export const MILK_BATCHES = {
  old: { id: 1, goodsId: GOODS.milk.id, batchSn: 'MY2401', ageInDays: 170, number: 40 },
  fresh: { id: 2, goodsId: GOODS.milk.id, batchSn: 'MY2402', ageInDays: 125, number: 200 },
}

/** The speakers in the main warehouse. */
export const SPEAKER_SERIAL_NOS = ['MD880001', 'MD880002', 'MD880003', 'MD880004', 'MD880005']

/** SKUs above this id are not among the fixed goods. */
export const LAST_FIXED_GOODS_ID = Math.max(...GOODS.shirt.skuIds)

export const DAY = 24 * 60 * 60 * 1000

/** The books begin this many days ago. */
export const BOOKS_AGE_IN_DAYS = 118
