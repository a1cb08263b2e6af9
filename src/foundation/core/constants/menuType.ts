const child = {
  goodsInfo: { val: 1, text: '商品信息' },
  shopBaseInfo: { val: 2, text: '门店基础信息' },
  purchaseBusiness: { val: 1, text: '采购业务' },
  supplierInfo: { val: 2, text: '供应商信息' },
  saleBusiness: { val: 1, text: '销售业务' },
  clientInfo: { val: 2, text: '客户信息' },
  vipMarketing: { val: 1, text: '会员营销' },
  baseMarketing: { val: 2, text: '基础营销' },
  baseBusiness: { val: 1, text: '库存业务' },
  storeInfo: { val: 2, text: '库存信息' },
  wholeStatistics: { val: 1, text: '整体统计' },
  saleStatistics: { val: 2, text: '销售统计' },
  purchaseStatistics: { val: 3, text: '采购统计' },
  storeStatistics: { val: 4, text: '库存统计' },
  financeStatistics: { val: 5, text: '财务统计' },
  baseSet: { val: 1, text: '基础设置' },
  otherSet: { val: 2, text: '其他' },
} as const

/** The values of a category's children count from 1 within it. */
const categories = {
  baseType: { val: 1, text: '基础资料', children: [child.goodsInfo, child.shopBaseInfo] },
  purchaseType: { val: 2, text: '采购', children: [child.purchaseBusiness, child.supplierInfo] },
  saleType: { val: 3, text: '销售', children: [child.saleBusiness, child.clientInfo] },
  brdShopType: { val: 4, text: '微商城', children: [] },
  marketingType: { val: 5, text: '营销', children: [child.vipMarketing, child.baseMarketing] },
  storeType: { val: 6, text: '库存', children: [child.baseBusiness, child.storeInfo] },
  statisticsType: {
    val: 7,
    text: '统计',
    children: [
      child.wholeStatistics,
      child.saleStatistics,
      child.purchaseStatistics,
      child.storeStatistics,
      child.financeStatistics,
    ],
  },
  setType: { val: 8, text: '设置', children: [child.baseSet, child.otherSet] },
} as const

/** The headings of the function menu. */
export const MenuType = { ...categories, child } as const
