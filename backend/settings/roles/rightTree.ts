/*
 * Lays the rights out as a tree of groups, rights and sub-rights, and translates between the keys
 * that roles store and the numeric ids that the editor ticks. The layout is a flat record in which
 * each entry names its parent; a list of nodes with ids is derived from it once, at load. Building
 * the tree and both translations read that list, so they agree on ids and order. An entry's place
 * in the record decides its id unless a fixed one is set.
 */
import { SYSTEM_PARAMETER, TRANSFER_ORDER_ID } from '@/features/settings/roles/rightTicks'
import type { RightNodeVO } from '@/features/settings/roles/types'
import { ALL_RIGHTS, type Right } from '@/foundation/core/constants/rights'

/**
 * One entry of the layout. Its key is also its identity, so a key can stand in only one place of
 * the tree.
 */
interface Place {
  name: string
  /**
   * The key of another entry, or TOP. An entry whose parent does not exist would have an id but
   * never appear in the tree.
   */
  parent: string
}

/**
 * The parent of the outermost groups. It has no entry of its own, so it is never shown or granted.
 */
const TOP = ''

/**
 * Gives each name its parent: under('bulletin', { bulletinEdit: '发布与修改' }) yields bulletinEdit
 * with that name and the parent 'bulletin'. The cast brings back the exact keys, which
 * Object.fromEntries widens to string; the check at the end of PLACES needs them to make a Right
 * without a place a compile error. The results are spread into one record, so a key given twice
 * would keep only its later name and parent.
 */
const under = <Key extends string>(parent: string, names: Record<Key, string>) =>
  Object.fromEntries(
    Object.entries<string>(names).map(([key, name]) => [key, { name, parent }]),
  ) as Record<Key, Place>

/**
 * Groups, their rights, and the sub-rights of each. A key that is no `Right` is only a heading.
 * The editor lets a second sub-right force the first, so viewing comes first.
 */
const PLACES = {
  ...under(TOP, {
    sale: '销售',
    goods: '商品',
    client: '客户',
    purchase: '采购',
    storehouse: '库存',
    finance: '财务',
    reports: '报表',
    shop: '微商城',
    marketing: '营销',
    delivery: '配送',
    general: '通用',
    system: '设置',
  }),

  ...under('sale', {
    saleOrder: '销售单',
    saleReturn: '销售退货单',
    generalAuthorityLowestTradePriceSaleOrder: '低于最低售价开单',
  }),
  ...under('saleOrder', {
    wholesaleOrderView: '查看',
    wholesaleOrderEdit: '开单与修改',
    wholesaleOrderPrint: '打印',
    wholesaleOrderDelete: '撤销与删除',
    wholesaleOrderChangePriceByUnitPrice: '修改单价',
    wholesaleOrderChangePriceByDiscountAndTruePrice: '修改折扣与折后价',
    wholesaleOrdersDeleteDraftGoods: '删除草稿中的商品',
  }),
  ...under('saleReturn', {
    wholesaleRejectOrderView: '查看',
    wholesaleRejectOrderEdit: '开单与修改',
    wholesaleRejectOrderPrint: '打印',
    wholesaleRejectOrderChangePriceByUnitPrice: '修改单价',
    wholesaleRejectOrderChangePriceByDiscountAndTruePrice: '修改折扣与折后价',
  }),

  ...under('goods', {
    goodsMan: '商品管理',
    commodityMan: '在其他页面使用商品',
    goodsManWholesalePrice: '查看批发价',
    goodsManPurchasePrice: '查看进货价',
    goodsAttributeView: '商品属性',
    unitEdit: '编辑单位',
    barcodeConfigView: '条码规则',
    goodsShopPostView: '云相册动态',
  }),
  ...under('goodsMan', {
    goodsManView: '查看',
    goodsManEdit: '新增与修改',
    goodsManPrint: '打印标签',
    goodsStoredInit: '期初库存',
  }),
  ...under('commodityMan', { commodityManView: '查看', commodityManEdit: '新增与修改' }),

  ...under('client', {
    clientMan: '客户管理',
    clientItems: '客户分类',
    clientTags: '客户标签',
    clientFinance: '客户对账',
    associator: '会员',
    customerPoint: '客户积分',
    memberOrderRefund: '会员订单退款',
  }),
  ...under('clientMan', {
    clientView: '查看',
    clientAdd: '新增',
    clientEdit: '修改',
    clientPhoneView: '查看完整电话',
    clientProfileView: '客户画像',
    editClientDebtLimit: '修改欠款额度',
  }),
  ...under('clientItems', { clientItemView: '查看', editClientItemType: '修改客户的分类' }),
  ...under('clientTags', { clientTagView: '查看', clientTagEdit: '修改' }),
  ...under('clientFinance', {
    clientFinanceManView: '查看',
    clientFinanceManReceipt: '收款',
    clientFinanceManEdit: '修改与撤销',
    clientFinanceManPrint: '打印',
    clientFinanceManExport: '导出',
  }),

  ...under('purchase', {
    purchaseOrder: '采购单',
    purchaseReturn: '采购退货单',
    supplierFinance: '供应商对账',
  }),
  ...under('purchaseOrder', {
    purchaseOrderSaveDraft: '保存草稿',
    purchaseOrderEdit: '开单与修改',
    purchaseOrderPurchasePrice: '查看采购价',
    purchaseOrderPrint: '打印',
    approvalConfirmPurchase: '确认采购',
    purchaseOrderChangePriceByUnitPrice: '修改单价',
    purchaseOrderChangePriceByDiscountAndTruePrice: '修改折扣与折后价',
  }),
  ...under('purchaseReturn', {
    purchaseRejectOrderView: '查看',
    purchaseRejectOrderEdit: '开单与修改',
    purchaseRejectOrderPrint: '打印',
    purchaseRejectOrderChangePriceByUnitPrice: '修改单价',
    purchaseRejectOrderChangePriceByDiscountAndTruePrice: '修改折扣与折后价',
  }),
  ...under('supplierFinance', {
    supplierFinanceManView: '查看',
    supplierFinanceManPay: '付款',
    supplierFinanceManEdit: '修改与撤销',
  }),

  ...under('storehouse', {
    stock: '库存查询',
    stockCount: '盘点单',
    storeTransferOrder: '调拨单',
    storeOut: '出库单',
    storeIn: '入库单',
    storehouseMan: '仓库管理',
    deleteAssemblyOrders: '删除组装拆卸单',
  }),
  ...under('stock', { goodsStoredView: '查看', goodsStoredPurchasePrice: '查看成本' }),
  ...under('stockCount', { storeOrderEdit: '盘点', storeOrderConfirm: '确认与调整库存' }),
  ...under('storeTransferOrder', {
    storeTransferOrderView: '查看',
    storeTransferOrderSaveDraft: '保存草稿',
    storeTransferOrderEdit: '开单与修改',
    storeTransferOrderConfirm: '确认调拨',
    storeTransferOrderPrint: '打印',
    storeTransferOrderDelete: '删除',
  }),
  ...under('storeOut', {
    storeOutOrderView: '查看',
    storeOutOrderApproval: '确认出库',
    storeOutOrderDestroy: '作废',
  }),
  ...under('storeIn', {
    storeInOrderView: '查看',
    storeInOrderApproval: '确认入库',
    storeInOrderDestroy: '作废',
  }),

  ...under('finance', {
    financeMan: '账户与流水',
    proxyAccountCashView: '代收款提现',
    payConfig: '支付设置',
  }),
  ...under('financeMan', { financeManView: '查看与管理账户', financeManChargeEdit: '记收支' }),

  ...under('reports', {
    totalSaleReport: '报表中心',
    totalSaleReportView: '经营汇总',
    saleReportView: '销售报表',
    businessDetailReportView: '营业明细',
    goodsManGoodsSaleVolume: '商品销量',
    goodsManClientSaleVolume: '客户销量',
    hotOrUnsaleGoodsSaleVolumeView: '热销与滞销',
    relatedSalesAnalysisView: '关联销售分析',
    clientReplenishAnalysisView: '客户补货分析',
    purchaseReportView: '采购报表',
    storeReportView: '库存报表',
    inStoreReportView: '入库报表',
    outStoreReportView: '出库报表',
    tranfersReportView: '调拨报表',
    shopPostReportView: '动态报表',
  }),

  ...under('shop', {
    shopOrder: '微商城订单',
    shopInfo: '微商城信息',
    shopConfig: '微商城设置',
    shopMessageReply: '回复留言',
  }),
  ...under('shopOrder', { shopOrderView: '查看', shopOrderEdit: '处理' }),
  ...under('shopInfo', { shopInfoView: '查看', shopInfoEdit: '修改' }),
  ...under('shopConfig', { shopConfigView: '查看', shopConfigEdit: '修改' }),

  ...under('marketing', {
    marketingManagement: '营销管理',
    viewPromotionActivity: '查看促销活动',
    marketingcenterEdit: '编辑人群',
    marketingcenterExport: '导出人群',
    smConfigView: '短信设置',
  }),
  ...under('marketingManagement', {
    marketingManagementView: '查看',
    marketingManagementEdit: '修改',
  }),

  ...under('delivery', {
    expressOrder: '快递单',
    logisticsRoute: '物流线路',
    freightConfig: '运费设置',
  }),
  ...under('expressOrder', {
    expressOrderView: '查看',
    expressOrderNew: '新增',
    expressOrderEdit: '修改',
    expressOrderPrint: '打印',
    expressOrderSetting: '设置',
  }),
  ...under('logisticsRoute', { logisticsRouteView: '查看', logisticsRouteDelete: '删除' }),

  ...under('general', {
    changeBusinessTime: '补录过去日期的单据',
    changeFutureBusinessTime: '开未来日期的单据',
    deletePostil: '删除他人的留言',
    userConfigEdit: '修改个人设置',
  }),

  ...under('system', {
    companyConfig: '修改公司信息',
    systemParameter: '系统参数',
    userMan: '员工管理',
    roleMan: '角色权限',
    bulletin: '公告',
    printTemplate: '打印模板',
    cloudPrinterUnbinding: '解绑云打印机',
    noticeEdit: '通知设置',
    storageSpaceView: '存储空间',
    systemResetEdit: '系统重置',
  }),
  ...under('systemParameter', {
    companyConfigView: '查看参数与管理门店',
    systemConfigEdit: '修改参数',
  }),
  ...under('roleMan', { roleManView: '查看', roleManEdit: '修改' }),
  ...under('bulletin', { bulletinEdit: '发布与修改' }),
  ...under('printTemplate', { printTemplateEdit: '修改' }),
} satisfies Record<Right, Place>

/** The ids that the role editor knows. Roles are stored by key, so the others may shift. */
const KNOWN_IDS: Record<string, number> = {
  storeTransferOrder: TRANSFER_ORDER_ID,
  systemParameter: SYSTEM_PARAMETER.pid,
  companyConfigView: SYSTEM_PARAMETER.viewId,
  systemConfigEdit: SYSTEM_PARAMETER.editId,
}

/**
 * Positions run through the whole record from 0, across all groups. The twelve outermost groups
 * come first, so sale gets 1000, system 1011 and saleOrder, the first entry after them, 1012. An
 * entry with a known id still uses up its position. An entry put in the middle moves the ids of
 * those behind it, so ids must not be stored. No known id may equal a numbered one, or a single
 * tick would stand for two keys.
 */
const NODES = Object.entries<Place>(PLACES).map(([key, place], position) => ({
  ...place,
  key,
  id: KNOWN_IDS[key] ?? 1000 + position,
}))

/**
 * Siblings keep the order of the record, so that order is also the one in which they are shown.
 */
const childrenOf = (key: string) => NODES.filter(({ parent }) => parent === key)

/**
 * Each call passes the node's own key and id down as the parent of the next level. Called without
 * arguments it gives the whole tree: system comes out with pid 0, and bulletin below it with pid
 * 1011. A node without children gets an empty list, which ends the recursion.
 */
export const rightTree = (parent = TOP, pid = 0): RightNodeVO[] =>
  childrenOf(parent).map(({ key, id, name }) => ({
    pTableVO: { id, pid, name },
    lstSubHierarchyVO: rightTree(key, id),
  }))

/**
 * The result follows the order of the record, not that of the ids, and a repeated id gives its key
 * once. Unknown ids, NaN among them, match no node and vanish. Ticked headings are kept along with
 * the rights.
 */
export const keysOf = (ids: number[]) =>
  NODES.filter(({ id }) => ids.includes(id)).map(({ key }) => key)

/** A heading counts as granted with anything below it. */
export function idsOf(keys: string[]): number[] {
  // ALL_RIGHTS decides this, not the position in the tree: bulletin has a child but is a right as
  // well, so it does not count as a heading.
  const isHeading = (key: string) => !ALL_RIGHTS.some((right) => right === key)
  // Looks down the tree until a stored key turns up. Given only roleManView, roleMan is granted
  // through its child, and system through roleMan, as long as neither is a Right. Given only
  // bulletinEdit, bulletin stays unticked, because it is a right that the role lacks, and system
  // is not granted through it either. Without this distinction, showing and saving a role would
  // add rights that nobody had given it.
  const isGranted = ({ key }: { key: string }): boolean =>
    keys.includes(key) || (isHeading(key) && childrenOf(key).some(isGranted))
  // Goes through the nodes and not the keys, so a stored key that has left the layout gives no id.
  // It is then missing from the role's next save as well, unless it is sent again.
  return NODES.filter(isGranted).map(({ id }) => id)
}
