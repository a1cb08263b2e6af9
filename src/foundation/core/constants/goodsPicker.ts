const orderKeys = new Map([
  ['eventmenu.purchaseEdit', 'purchaseOrders'],
  ['eventmenu.purchaseReturnEdit', 'purchaseRejectOrders'],
  ['eventmenu.saleEditForRetail', 'wholesaleOrders'],
  ['eventmenu.saleEdit', 'wholesaleOrders'],
  ['eventmenu.saleReturnEdit', 'rejectOrders'],
  ['eventmenu.storeTransferEdit', 'storeTransferOrder'],
])

/** The `orderType` that an editor's goods query carries. */
export function getOrderType(stateName: string): string | undefined {
  return orderKeys.get(stateName)
}

export const SelectGoodsListType = { sale: 'sale', purchase: 'purchase' } as const

/** The direction belongs to the picker that shows the choice: it starts descending when taken. */
export interface SortChoice {
  label: string
  /** The field sent as `sidx`; empty for the default order. */
  value: string
}

const byDefault = { label: '默认排序', value: '' }
const byName = { label: '按名称排序', value: 'name' }
const byGoodsSn = { label: '按货号排序', value: 'goodsSn' }
const byUpdateTime = { label: '按更新时间排序', value: 'updateTime' }
const byBusinessTime = { label: '按交易时间排序', value: 'businessTime' }

export const SaleGoodsSortList: readonly SortChoice[] = [
  byDefault,
  byName,
  { label: '按价格排序', value: 'skuMaxTradePrice' },
  byUpdateTime,
]

export const SaleBoughtGoodsSortList: readonly SortChoice[] = [
  byDefault,
  byGoodsSn,
  { label: '按价格排序', value: 'tradePrice' },
  byBusinessTime,
  { label: '按交易数量排序', value: 'saleQuantity' },
]

export const PurchaseGoodsSortList: readonly SortChoice[] = [
  byDefault,
  byName,
  { label: '按价格排序', value: 'skuMaxFactoryPrice' },
  byUpdateTime,
]

export const PurchaseBoughtGoodsSortList: readonly SortChoice[] = [
  byDefault,
  byGoodsSn,
  { label: '按价格排序', value: 'factoryPrice' },
  byBusinessTime,
  { label: '按交易数量排序', value: 'purchaseQuantity' },
]

/** Of the two stock choices a picker adds the one for the stock figure that it shows. */
export const PurchaseSingleGoodsSortList: readonly (SortChoice & { show: boolean })[] = [
  { ...byDefault, show: true },
  { ...byName, show: true },
  { ...byGoodsSn, show: true },
  { label: '按价格排序', value: 'tradePrice', show: true },
  { label: '按库存排序', value: 'number', show: false },
  { label: '按库存排序', value: 'availableNumber', show: false },
  { ...byUpdateTime, show: true },
]

/** Each period ends now and begins `months` calendar months earlier. */
export const BoughtInfo = {
  text: '客户买过',
  timeList: [
    { id: 2, text: '近30天买过', months: 1 },
    { id: 1, text: '近3个月买过', months: 3 },
    { id: 3, text: '近一年买过', months: 12 },
  ],
} as const

export const PurchaseRecordInfo = {
  text: '采购记录',
  timeList: [
    { id: 2, text: '近30天采购', months: 1 },
    { id: 1, text: '近3个月采购', months: 3 },
    { id: 3, text: '近一年采购', months: 12 },
  ],
} as const
