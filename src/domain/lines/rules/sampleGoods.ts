import { lineOfRow } from './lines'
import type { GoodsUnitRow, OrderLine } from './types'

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
  clientPointState: 1,
  remark: '',
  ...changes,
})

export const SAMPLE_BOX = { unitId: 2, unitName: '箱', main: 0, rate: 12, tradePrice: 100 } as const

export const sampleLine = (changes: Partial<OrderLine> = {}): OrderLine => ({
  ...lineOfRow(sampleRow(), 1),
  quantity: 1,
  ...changes,
})
