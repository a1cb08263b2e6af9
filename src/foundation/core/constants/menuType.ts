/**
 * Defines the headings of the function menu as a tree of two levels. A lower heading is one
 * object, exported by itself and also placed among the `children` of its group in `MenuType`, so
 * both ways lead to the same reference. Code may therefore match headings by identity, but a copy
 * with an equal text would not match.
 */
export interface Heading {
  text: string
  /**
   * Absent for a heading with nothing beneath it, so whoever walks the tree must allow for
   * undefined.
   */
  children?: readonly Heading[]
}

// Each by itself, so that a room takes those that its functions stand under.
export const goodsInfo: Heading = { text: '商品信息' }
export const shopBaseInfo: Heading = { text: '门店基础信息' }
export const purchaseBusiness: Heading = { text: '采购业务' }
export const supplierInfo: Heading = { text: '供应商信息' }
export const saleBusiness: Heading = { text: '销售业务' }
export const clientInfo: Heading = { text: '客户信息' }
export const vipMarketing: Heading = { text: '会员营销' }
export const baseMarketing: Heading = { text: '基础营销' }
export const baseBusiness: Heading = { text: '库存业务' }
export const storeInfo: Heading = { text: '库存信息' }
export const wholeStatistics: Heading = { text: '整体统计' }
export const saleStatistics: Heading = { text: '销售统计' }
export const purchaseStatistics: Heading = { text: '采购统计' }
export const storeStatistics: Heading = { text: '库存统计' }
export const financeStatistics: Heading = { text: '财务统计' }
export const baseSet: Heading = { text: '基础设置' }
export const otherSet: Heading = { text: '其他' }
/**
 * Stands in `MenuType` itself, beside the groups, and has no children.
 */
export const brdShopType: Heading = { text: '微商城' }

/** The headings of the function menu. */
export const MenuType = {
  baseType: { text: '基础资料', children: [goodsInfo, shopBaseInfo] },
  purchaseType: { text: '采购', children: [purchaseBusiness, supplierInfo] },
  saleType: { text: '销售', children: [saleBusiness, clientInfo] },
  brdShopType,
  marketingType: { text: '营销', children: [vipMarketing, baseMarketing] },
  storeType: { text: '库存', children: [baseBusiness, storeInfo] },
  statisticsType: {
    text: '统计',
    children: [
      wholeStatistics,
      saleStatistics,
      purchaseStatistics,
      storeStatistics,
      financeStatistics,
    ],
  },
  setType: { text: '设置', children: [baseSet, otherSet] },
}
