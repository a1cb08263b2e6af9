import { toEan13 } from '../ean'

/** In the order of their ids. */
export const UNIT_NAMES = '个 瓶 箱 盒 袋 件 包 台 斤 罐 桶 提 把 块 支 本 套 条 双'.split(' ')

export const unitIdOf = (name: string) => UNIT_NAMES.indexOf(name) + 1

/** The maker's code on a unit of the SKU `id`: 0 is its main unit. */
export const barCodeOf = (id: number, unit = 0) =>
  toEan13(`690${unit}${String(id).padStart(8, '0')}`)

export const goodsSnOf = (id: number) => `SP${String(id).padStart(5, '0')}`

const fixed = (id: number, name: string, unit: string, price: number, cost: number) => ({
  id,
  spuId: id,
  name,
  goodsSn: goodsSnOf(id),
  barCode: barCodeOf(id),
  unit,
  unitId: unitIdOf(unit),
  price,
  cost,
})

const larger = (id: number, position: number, unit: string, rate: number, price: number) => ({
  unit,
  unitId: unitIdOf(unit),
  rate,
  price,
  barCode: barCodeOf(id, position),
})

/** Goods that journeys and the seeds of other areas may rely on. */
export const GOODS = {
  /** One unit, nothing special. */
  chips: fixed(1, '好味来 原味薯片', '袋', 6.5, 4.2),
  /** One unit, and a lowest sale price of 15. */
  tissue: fixed(2, '柔云 抽纸', '提', 18.9, 12),
  /** Two units. Client category 1 pays 1.9 and 43, category 2 pays 1.8 and 41. */
  water: { ...fixed(3, '清泉山 天然矿泉水', '瓶', 2, 1.1), box: larger(3, 1, '箱', 24, 45) },
  /** Three units: a case holds 5 boxes. */
  candle: {
    ...fixed(4, '巧匠 香薰蜡烛', '个', 3, 1.6),
    box: larger(4, 1, '盒', 10, 28),
    case: larger(4, 2, '箱', 50, 130),
  },
  /** In batches, with a shelf life of 180 days. */
  milk: fixed(5, '牧云 纯牛奶', '盒', 3.5, 2.4),
  /** With serial numbers. */
  speaker: fixed(6, '明达 蓝牙音箱', '台', 199, 128),
  /** Sold by weight. It has no picture. */
  apples: fixed(7, '红富士苹果', '斤', 5.8, 3.6),
  giftBox: fixed(
    8,
    '好味来 新春团圆坚果大礼包 每日坚果混合装 十二袋家庭分享送礼盒装',
    '盒',
    128,
    86,
  ),
  /** No document and no stock may name it, so it can be deleted. */
  unused: fixed(9, '乐童 纸风筝', '个', 15, 8),
  stopped: fixed(10, '文博 旧版台历', '本', 12, 7),
  /** Its SKUs have the ids 11 to 16: 红色/S, 红色/M, 红色/L, 蓝色/S, 蓝色/M, 蓝色/L. */
  shirt: { ...fixed(11, '棉语 纯棉圆领T恤', '件', 59, 32), skuIds: [11, 12, 13, 14, 15, 16] },
}
