/*
 * Puts together the list of goods that the seed inserts, without touching the database. It comes
 * from four sources: goods written out by hand from `GOODS`, clothes with variants, appliances
 * with serial numbers, and the shelves, where each kind of a product becomes a goods item.
 * `assortment` joins them in that order and repeats the shelf goods under new names until there
 * are enough. The order matters, because SKU ids are handed out as the goods are inserted.
 */
import { drawingUrl } from '../drawings'
import { GOODS } from './fixedGoods'
import { cents, type SeedGoods, type SeedUnit } from './insertGoods'
import { APPLIANCES, CLOTHES, SHELVES } from './shelves'

const words = (text: string) => text.split(' ').filter(Boolean)

/**
 * Colours run outside, sizes inside: '红色 蓝色' with 'S M L' gives 红色/S, 红色/M, 红色/L, then 蓝色/S and so
 * on. The ids of the shirt's SKUs in `GOODS` follow this order. Without sizes each colour is a
 * variant by itself.
 */
function combine(colours: string, sizes: string): string[][] {
  return words(colours).flatMap((colour) =>
    sizes ? words(sizes).map((size) => [colour, size]) : [[colour]],
  )
}

function fixedGoods(
  goods: (typeof GOODS)[keyof typeof GOODS],
  category: string,
  drawing?: string,
  more: Partial<SeedGoods> = {},
): SeedGoods {
  const { id, name, cost, unit, price } = goods
  const picture = drawing && drawingUrl(drawing, id)
  // The brand is the first word of the name, so 好味来 原味薯片 gets 好味来. `more` comes last and replaces
  // whole fields: its `units` must name the main unit again.
  return { name, cost, category, picture, brand: words(name)[0], units: [{ unit, price }], ...more }
}

const { chips, tissue, water, candle, milk, speaker, apples, giftBox } = GOODS

/**
 * Must stay in the order of the ids in `GOODS`, since an SKU gets the next free id, not the one
 * written there. The shirt comes last because it takes six ids, 11 to 16. The candle's case has
 * rate 50, the 5 boxes of its `via` times the 10 pieces in a box.
 */
const FIXED: SeedGoods[] = [
  fixedGoods(chips, '饼干糕点', 'french-fries', { spu: { specs: '70g' } }),
  fixedGoods(tissue, '纸品清洁', 'roll-of-paper', {
    units: [{ ...tissue, lowestTradePrice: 15 }],
    spu: { specs: '8包' },
    sku: { warnNumberLow: 20, warnNumberTop: 500 },
  }),
  fixedGoods(water, '水与饮料', 'droplet', {
    units: [
      { ...water, clientPrices: [1.9, 1.8] },
      { ...water.box, clientPrices: [43, 41] },
    ],
    spu: { specs: '550ml' },
  }),
  fixedGoods(candle, '厨具家居', 'candle', {
    units: [candle, candle.box, { ...candle.case, via: { unit: candle.box.unit, rate: 5 } }],
  }),
  fixedGoods(milk, '水与饮料', 'glass-of-milk', {
    spu: { specs: '250ml', batchEnable: 1, shelfLife: 180 * 24, expiredWarning: 30 * 24 },
  }),
  fixedGoods(speaker, '小家电', 'speaker-high-volume', { spu: { specs: 'S2', serialnoEnable: 1 } }),
  fixedGoods(apples, '', undefined, { spu: { originAddress: '山东烟台' } }),
  fixedGoods(giftBox, '糖果坚果', 'wrapped-gift', { spu: { specs: '1.5kg', remark: '年前主推' } }),
  fixedGoods(GOODS.unused, '玩具体育', 'kite'),
  fixedGoods(GOODS.stopped, '办公文具', 'spiral-calendar', { sku: { isOnSale: 0 } }),
  fixedGoods(GOODS.shirt, '服装', 't-shirt', { variants: combine('红色 蓝色', 'S M L') }),
]

/**
 * Client category 1 pays 95% and category 2 pays 90%: a price of 6 gives 5.7 and 5.4.
 */
function priced(unit: string, price: number, rate = 1): SeedUnit {
  const clientPrices = [0.95, 0.9].map((share) => cents(price * share))
  return { unit, price, rate, clientPrices }
}

const FROM_SHELVES = SHELVES.flatMap(({ category, brands, pack, products }) =>
  products.flatMap(([product, kinds, drawing, specs, unit, price], index) =>
    words(kinds).map((kind, tint): SeedGoods => {
      // The brands take turns by product, so all kinds of one product share a brand.
      const brand = brands[index % brands.length]
      // A pack costs 5% less than its single units, rounded down to a whole amount: 12 juices at
      // 9.9 come to 112.86, so 112.
      const packs = pack ? [priced(pack[0], Math.floor(price * pack[1] * 0.95), pack[1])] : []
      // The fifth kind of a product, `tint` 4, goes without a picture, so the list also has shelf
      // goods that lack one.
      return {
        name: `${brand} ${kind}${product}`,
        brand,
        category: category[1],
        picture: tint === 4 ? undefined : drawingUrl(drawing, index + tint),
        cost: cents(price * 0.65),
        units: [priced(unit, price), ...packs],
        spu: { specs },
      }
    }),
  ),
)

const WITH_SPECS = CLOTHES.map(
  ([name, drawing, unit, price, colours, sizes], index): SeedGoods => ({
    name: `棉语 ${name}`,
    brand: '棉语',
    category: '服装',
    picture: drawingUrl(drawing, index),
    cost: cents(price * 0.55),
    units: [priced(unit, price)],
    variants: combine(colours, sizes),
  }),
)

const WITH_SERIAL_NUMBERS = APPLIANCES.map(([name, drawing, specs, price], index): SeedGoods => ({
  name: `明达 ${name}`,
  brand: '明达',
  category: '小家电',
  picture: drawingUrl(drawing, index),
  cost: cents(price * 0.7),
  units: [{ unit: '台', price }],
  spu: { specs, serialnoEnable: 1 },
}))

/** The shop's own goods, then further editions of them until there are `count`. */
export function assortment(count = 0): SeedGoods[] {
  const goods = [...FIXED, ...WITH_SPECS, ...WITH_SERIAL_NUMBERS, ...FROM_SHELVES]
  // Editions count from 2, as the goods already in the list are the first. The slice cuts the last
  // round to what is still wanted. A `count` below the basic assortment shortens nothing.
  for (let edition = 2; goods.length < count; edition++) {
    const next = FROM_SHELVES.slice(0, count - goods.length)
    goods.push(...next.map((item) => ({ ...item, name: `${item.name} ${edition}号` })))
  }
  return goods
}
