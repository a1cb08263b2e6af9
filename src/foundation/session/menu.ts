import { reactive } from 'vue'
import { onSessionEnd } from '@/foundation/core/appContext'
import { MenuType } from '@/foundation/core/constants/menuType'
import type { Right } from '@/foundation/core/constants/rights'
import type { ScreenName } from '@/foundation/platform/screens'

/** One function of the app. */
export interface MenuEntry {
  /** Empty for one that leads out of the app. */
  state: ScreenName | ''
  stateParam?: object
  /** The right that it needs. */
  authority?: Right
  /** Stands for the entry in the users' stored shortcuts, and so never changes. */
  hashValue: string
  menuType: number
  childType?: number
  /** The company's settings leave no use for it. */
  entranceHide?: boolean
}

type Heading = { val: number }
type PageOf<State> = State extends `eventmenu.${infer Page}` ? Page : never

function under(menuType: Heading, childType?: Heading) {
  return (
    name: string,
    hash: number,
    page?: PageOf<ScreenName>,
    authority?: Right,
    stateParam?: object,
  ): { name: string; entry: MenuEntry } => ({
    name,
    entry: {
      state: page ? `eventmenu.${page}` : '',
      stateParam,
      authority,
      hashValue: String(hash),
      menuType: menuType.val,
      childType: childType?.val,
    },
  })
}

const { child } = MenuType
const goods = under(MenuType.baseType, child.goodsInfo)
const shops = under(MenuType.baseType, child.shopBaseInfo)
const purchase = under(MenuType.purchaseType, child.purchaseBusiness)
const suppliers = under(MenuType.purchaseType, child.supplierInfo)
const sale = under(MenuType.saleType, child.saleBusiness)
const clients = under(MenuType.saleType, child.clientInfo)
const microShop = under(MenuType.brdShopType)
const members = under(MenuType.marketingType, child.vipMarketing)
const marketing = under(MenuType.marketingType, child.baseMarketing)
const store = under(MenuType.storeType, child.baseBusiness)
const stock = under(MenuType.storeType, child.storeInfo)
const figures = (childType: Heading) => under(MenuType.statisticsType, childType)
const settings = under(MenuType.setType, child.baseSet)
const other = under(MenuType.setType, child.otherSet)

// prettier-ignore
const FUNCTIONS = {
  GOODMGMT: goods('商品管理', 1, 'storeTab', 'goodsManView'),
  GOODADD: goods('新增商品', 3, 'goodEdit', 'goodsManEdit'),
  BARCODERULE: goods('条码规则', 4, 'generateBarCode', 'barcodeConfigView'),
  GOODCLASSIFICATION: goods('商品分类', 2, 'goodsCategory', 'goodsManView'),
  SPECLIST: goods('规格管理', 5, 'specList', 'goodsManView'),
  COMSTORE: shops('门店管理', 6, 'comStoreList', 'companyConfigView'),
  USERMGMT: shops('员工管理', 7, 'userManList', 'userMan'),
  PURCHASEORDER: purchase('采购开单', 10, 'purchaseEdit', 'purchaseOrderEdit'),
  PURCHASELIST: purchase('采购历史', 11, 'purchaseList', 'purchase'),
  PURCHASERETURN: purchase('采购退货', 12, 'purchaseReturnEdit', 'purchaseRejectOrderEdit'),
  AISCANSTOREINORDER: purchase('AI入库', 84, 'aiScanStoreInOrder'),
  SUPPLIERMGMT: suppliers('供应商管理', 15, 'supplierList', 'purchase'),
  SUPPLIERACC: suppliers('供应商对账', 16, 'supplierAcc', 'supplierFinanceManView'),
  WHOLESALEORDER: sale('销售开单', 20, 'saleEdit', 'wholesaleOrderEdit'),
  SALELIST: sale('销售历史', 21, 'saleList', 'wholesaleOrderView'),
  SALERETURN: sale('销售退货', 22, 'saleReturnEdit', 'wholesaleRejectOrderEdit'),
  FASTRECEIPT: sale('快速收款', 23, 'cash', 'clientFinanceManReceipt'),
  CHANGESHIFTS: sale('交接班', 82, 'changeShifts', 'sale'),
  TRAINRECONCILIATION: sale('车次对账', 83, 'trainReconciliation', 'sale'),
  DELIVERYSERVICE: sale('快递单', 24, 'deliveryService', 'expressOrderView'),
  LOGISTICSORDERLIST: sale('快递单打印', 25, 'logisticsOrderList', 'wholesaleOrderView'),
  CLIENTMGMT: clients('客户管理', 30, 'clientList', 'clientView'),
  CLIENTMACC: clients('客户对账', 31, 'clientDebt', 'clientFinanceManView'),
  CLIENTSUPPORT: clients('客户关怀', 32, 'aiAssistant', 'clientView', { tabId: 4 }),
  BRDHOME: microShop('我的Brindle', 34, 'brdMain', 'shop'),
  BRDORDER: microShop('商城订单', 35, 'brdOrderList', 'shopOrderView'),
  WECHATSELFORDER: microShop('微信自助下单', 36, 'wechatSelfOrderPageView', 'shop'),
  PAYMENTSETTINGS: microShop('支付设置', 37, 'brdPaymentSet', 'payConfig'),
  ECOMMERCE: microShop('电商订单', 38, 'ecommerce'),
  MEMBERCARD: members('会员卡', 40, 'memberCard', 'marketingManagementView'),
  WECHATMEMBERCARD: members('微信会员卡', 41, 'weChatMemberCard', 'marketingManagementView'),
  RECHARGE: members('充值设置', 49, 'brdRecharge', 'marketingManagementView'),
  MARKETINGCENTER: members('营销中心', 79, 'marketingCenter', 'marketingManagement'),
  COUPON: marketing('优惠券', 42, 'brdCouponList', 'marketingManagementView'),
  FLASHSALE: marketing('限时秒杀', 43, 'flashSale', 'marketingManagementView'),
  PROMOTIONDISCOUNT: marketing('限时折扣', 44, 'promotionActivity', 'viewPromotionActivity'),
  SMSERVICE: marketing('智能短信', 45, 'smsSetting', 'smConfigView'),
  INTELLIGENTCARD: marketing('智能名片', 46, 'intelligentCard'),
  WECHATPLATFORM: marketing('微信公众号', 47, 'weChatPlatform', 'marketingManagementView'),
  MARKETINGTOOLS: marketing('营销工具', 39, 'marketingTools'),
  LIVESELLING: marketing('直播卖货', 48),
  AIASSISTANT: marketing('AI营销助手', 92, 'aiAssistant'),
  STORECHECK: store('库存盘点', 50, 'storeList', 'storeOrderEdit'),
  STORETRANSFER: store('库存调拨', 51, 'storeTransferList', 'storeTransferOrderView'),
  ASSEMBLYLIST: store('组装拆卸', 88, 'assemblyList', 'storeOrderEdit'),
  STOREIN: store('入库管理', 52, 'storeInList', 'storeInOrderView'),
  STOREOUT: store('出库管理', 53, 'storeOutList', 'storeOutOrderView'),
  PICKLIST: store('拣货出库', 99, 'storeOutListNew', 'storeOutOrderView'),
  STOREOUTSALELIST: store('销售出库', 93, 'storeOutSaleList'),
  STORESTOCKSEARCH: stock('库存查询', 55, 'stockSearch', 'goodsStoredView'),
  STOCKWARN: stock('库存预警', 56, 'stockWarnList', 'goodsStoredView'),
  STOREHOUSEMGMT: stock('仓库管理', 57, 'storeHouseList', 'storehouseMan'),
  STORAGELOCATION: stock('库位管理', 94, 'storageLocationList', 'storehouseMan'),
  STOCKJOURNAL: stock('库存流水', 95, 'goodStoreQuery', 'goodsStoredView'),
  BATCHQUERY: stock('批次查询', 96, 'batchQuery', 'goodsStoredView'),
  BATCHFLOW: stock('批次流水', 97, 'batchFlow', 'goodsStoredView'),
  OPERATEDETAIL: figures(child.wholeStatistics)('经营概况', 60, 'operateDetail', 'businessDetailReportView'),
  BUSINESSSTATISTICAL: figures(child.wholeStatistics)('经营统计', 121, 'businessStatistical'),
  REVENUEREPORT: figures(child.wholeStatistics)('营收报表', 122, 'revenueReport', 'saleReportView'),
  CUSTOMERANALYSIS: figures(child.saleStatistics)('客户分析', 123, 'customerAnalysis', 'clientProfileView'),
  ALBUMREPORT: figures(child.saleStatistics)('相册浏览', 124, 'ablumReportListByPost', 'shopPostReportView'),
  SALEREPORT: figures(child.saleStatistics)('销售报表', 61, 'saleReportByGoods', 'saleReportView'),
  SALESSTATISTICS: figures(child.saleStatistics)('销售统计', 126, 'salesStatistics', 'saleReportView'),
  PROFITANALYSIS: figures(child.saleStatistics)('利润分析', 120, 'profitAnalysis', 'saleReportView'),
  SALEVOLUMECHART: figures(child.saleStatistics)('销量走势', 131, 'saleVolumeChart', 'totalSaleReportView'),
  PROFITCHART: figures(child.saleStatistics)('毛利分析', 132, 'statisticalChartProfit', 'goodsManPurchasePrice'),
  TURNOVERCHART: figures(child.storeStatistics)('周转率', 133, 'turnOverRateChart', 'goodsStoredView'),
  PASSENGERVOLUME: figures(child.wholeStatistics)('客流统计', 134, 'passengerVolume', 'businessDetailReportView'),
  MONITOR: figures(child.wholeStatistics)('门店监控', 135, 'monitorMain', 'businessDetailReportView'),
  GOODSANALYSIS: figures(child.saleStatistics)('商品分析', 140, 'unmarketableOrHotGoods', 'hotOrUnsaleGoodsSaleVolumeView'),
  PROFITCONTRIBUTION: figures(child.saleStatistics)('利润贡献', 141, 'profitContribution', 'saleReportView'),
  RECENTSALES: figures(child.saleStatistics)('商品销量', 142, 'goodsAnalyse', 'hotOrUnsaleGoodsSaleVolumeView'),
  RETURNVISITS: figures(child.saleStatistics)('回访记录', 143, 'returnVisitRecord', 'clientView'),
  PURCHASEREPORT: figures(child.purchaseStatistics)('采购报表', 62, 'purchaseReportByGoods', 'purchaseReportView'),
  PURCHASEVSSALE: figures(child.purchaseStatistics)('进销对比', 127, 'purchaseVsSaleList', 'purchaseReportView'),
  STOREREPORT: figures(child.storeStatistics)('盘点报表', 150, 'storeReportDetail', 'storeReportView'),
  TRANSFERREPORT: figures(child.storeStatistics)('调拨报表', 151, 'transferReportDetail', 'tranfersReportView'),
  OUTSTOREREPORT: figures(child.storeStatistics)('出库报表', 152, 'outStoreReportDetail', 'outStoreReportView'),
  INSTOREREPORT: figures(child.storeStatistics)('入库报表', 153, 'inStoreReportDetail', 'inStoreReportView'),
  GOODSSUMMARYREPORT: figures(child.storeStatistics)('商品汇总', 154, 'goodsSummaryReport', 'goodsStoredView'),
  ACCOUNTFINANCE: figures(child.financeStatistics)('资金流水', 63, 'accountFinanceList', 'financeManView'),
  PAYMENTRECORD: figures(child.financeStatistics)('收款流水', 125, 'paymentRecord', 'clientFinanceManView'),
  ACCOUNTLIST: figures(child.financeStatistics)('结算账户', 64, 'accountList', 'financeManView'),
  PRINTSETTING: settings('打印设置', 70, 'printSetting', 'printTemplate'),
  DELIVERYMGMT: settings('物流管理', 74, 'deliveryCompany'),
  NOTICESETTING: settings('通知设置', 71, 'noticeSettingList', 'noticeEdit'),
  QUICKSTART: other('快速入门', 100),
}

export type MenuKey = keyof typeof FUNCTIONS

function byKey<Value>(valueOf: (row: (typeof FUNCTIONS)[MenuKey]) => Value) {
  const pairs = Object.entries(FUNCTIONS).map(([key, row]) => [key, valueOf(row)])
  return Object.fromEntries(pairs) as Record<MenuKey, Value>
}

export const NameConstant = byKey(({ name }) => name)

/** How the users' stored shortcuts name the functions. */
export const hashValues = byKey(({ entry }) => entry.hashValue)

const freshEntries = () => byKey<MenuEntry>(({ entry }) => ({ ...entry }))

/** The company's settings hide entrances and choose states anew for each session. */
export const Menu = reactive(freshEntries())
onSessionEnd(() => Object.assign(Menu, freshEntries()))

const names = new Set(Object.keys(FUNCTIONS))

export const isMenuKey = (key: string): key is MenuKey => names.has(key)

/** In the order in which the function menu lists them. */
export const menuKeys = [...names].filter(isMenuKey)
