/*
 * Builds made-up documents in the shape of the back end's replies, so that samples run through the
 * same layout code as real papers.
 */
import type { PrintableStoreOrder } from './storeOrder'
import type { PrintableTransfer } from './transferOrder'

const WATER = { goodsSn: 'A001', goodName: '天然矿泉水', specs: '550ml' }
const CRISPS = { goodsSn: 'B012', goodName: '薯片', specs: '番茄味' }

/**
 * The amounts are written out, not computed, and must be kept in step with price and quantity: 20
 * at 4.5 is 90.
 */
export const sampleTransfer = (businessTime: number): PrintableTransfer => ({
  order: {
    orderNo: 'DB202401010001',
    businessTime,
    submitUserName: '张三',
    remark: '门店补货',
    outStorehouseName: '总仓',
    inStorehouseName: '门店仓',
  },
  orderGoods: [
    { ...WATER, transferNumber: 48, outBeforeNumber: 240, inBeforeNumber: 6, price: 1, amount: 48 },
    { ...CRISPS, transferNumber: 20, outBeforeNumber: 85, price: 4.5, amount: 90 },
  ],
})

/**
 * Each paper reads just one of these three, so the same figure under all of them suits any paper.
 */
const moved = (quantity: number) => ({
  inNumber: quantity,
  outNumber: quantity,
  woutNumber: quantity,
})

/**
 * The caller's facts are spread last and win over the defaults. The amounts add up to 270 + 112.5
 * = 382.5.
 */
export const sampleStoreOrder = (order: PrintableStoreOrder['order']): PrintableStoreOrder => ({
  order: { storehouseName: '总仓', handlerName: '张三', remark: '轻拿轻放', ...order },
  orderGoods: [
    {
      ...WATER,
      ...moved(10),
      unit: '箱',
      truePrice: 27,
      trueAmount: 270,
      storageLocations: 'A-01',
    },
    {
      ...CRISPS,
      ...moved(25),
      unit: '袋',
      truePrice: 4.5,
      trueAmount: 112.5,
      barCode: '6901234567892',
    },
  ],
})
