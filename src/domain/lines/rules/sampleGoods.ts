/*
 * Fixtures that build on each other: a goods row becomes a line, and the policy quotes that line's
 * sale price without discount. Changes are spread last, so they override the defaults.
 */
import { lineOfRow } from './lines'
import { CLIENT_PARTY, type LinePolicy, PLAIN_POLICY } from './policy'
import { GOODS_TRADE_TYPE, type GoodsUnitRow, type OrderLine } from './types'

/** For tests: a client's document at the catalogue's sale prices. */
export const SAMPLE_POLICY: LinePolicy = {
  ...PLAIN_POLICY,
  pricing: { quote: (line) => ({ price: line.tradePrice, discount: 100 }) },
  source: { party: CLIENT_PARTY },
  texts: { ...PLAIN_POLICY.texts, price: '销售价' },
}

/** For tests: a bottle of goods A at 10, unless said otherwise. */
export const sampleRow = (changes: Partial<GoodsUnitRow> = {}): GoodsUnitRow => ({
  goodId: 1,
  spuId: 1,
  goodsSn: 'A',
  name: '矿泉水',
  specs: '',
  imagine: '',
  categoryIds: [],
  mainUnitName: '瓶',
  batchEnable: 0,
  serialnoEnable: 0,
  storageLocationName: '',
  number: 100,
  availableNumber: 100,
  unitId: 1,
  unitName: '瓶',
  main: 1,
  rate: 1,
  barCode: '',
  tradePrice: 10,
  remark: '',
  ...changes,
})

/**
 * To be spread into a row's or line's changes: 12 main units for 100, where 12 single bottles come
 * to 120.
 */
export const SAMPLE_BOX = { unitId: 2, unitName: '箱', main: 0, rate: 12, tradePrice: 100 } as const

/**
 * Changes recompute nothing: given only SAMPLE_BOX, tradePrice is 100 while price and truePrice
 * stay 10.
 */
export const sampleLine = (changes: Partial<OrderLine> = {}): OrderLine => ({
  ...lineOfRow(sampleRow(), 1, GOODS_TRADE_TYPE.WHOLESALE),
  quantity: 1,
  price: 10,
  truePrice: 10,
  ...changes,
})
