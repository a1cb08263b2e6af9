/*
 * Tells which back-end requests carry the main content of a screen, so that losing one of these
 * can be judged differently from losing a request on the side. Each value is a list of request
 * names in one string, separated by spaces, and whoever reads it has to split it. The constants
 * gather the lists that several editors need before anything can be entered. The map is Partial,
 * so a lookup may give undefined and the reader must allow for that. A misspelt screen is caught
 * by the type, a misspelt request name is not.
 */
import type { ScreenName } from '@/foundation/platform/screens'

/** Without these an order cannot be begun, nor a paper read. */
const START_LISTS = 'allStorehouseJSON allAccount categoryListJSON'
/**
 * Comes to five names: the three of START_LISTS and two more. The space after the inserted
 * constant matters, as without it categoryListJSON and the next name would run together into one.
 * The two sale editors and the sale return share this value, so a change here applies to all
 * three.
 */
const SALE_START = `${START_LISTS} userSelectJSONFilterComStore getAppInitDataMerger`
/**
 * Comes to six names, three shared and three of its own, which both screens for scanned papers
 * use. Adding a name to START_LISTS lengthens this list and SALE_START too, along with the screens
 * that name START_LISTS directly.
 */
const PAPER_START = `${START_LISTS} getAllUnitJSON getPropertyListAndValue getAllBlandJSON`

/**
 * The requests that bring what a screen is about, where that is not the first one it makes. All
 * others come on the side: when they fail, the screen shows less. Editors that start empty need none.
 */
export const SUBJECTS: Partial<Record<ScreenName, string>> = {
  'eventmenu.accountFinanceList': 'accountFinaceList',
  'eventmenu.accountList': 'accountListJSON',
  'eventmenu.accountTransfer': 'allAccount',
  'eventmenu.aiScanStoreInOrderDetails': PAPER_START,
  'eventmenu.aiScanStoreInOrderDetailsNew': PAPER_START,
  'eventmenu.assemblyEdit': START_LISTS,
  'eventmenu.batchQuery': 'getBatchGoodsStoredList',
  'eventmenu.brdCouponEdit': '',
  'eventmenu.brdOrderList': 'memberOrdersListJSON',
  'eventmenu.brdRecharge': 'getMemberCardChargeConfigList',
  'eventmenu.businessStatistical': 'getBusinessTopList',
  'eventmenu.cash': '',
  'eventmenu.changeShifts': 'getCurrentTakeOverShiftInfo getLastHandOverShiftInfo',
  'eventmenu.clientDebt': 'clientBanlanceListJSON',
  'eventmenu.clientDetail': 'clientGet queryList',
  'eventmenu.clientEdit': '',
  'eventmenu.couponPoster': 'couponGet createWxaQrcodeBase64 getCouponPostGoodsInfo',
  'eventmenu.deliveryCompanyEdit': '',
  'eventmenu.deliveryService': 'getExpressOrderOnline getExpressOrderListJSON',
  'eventmenu.eshopInfo': '',
  'eventmenu.eshopOrderEdit': 'eshopOrderGet',
  'eventmenu.financeRecordDetail': 'getReceiptOrdersDetail getClientRecord',
  'eventmenu.flashSaleEdit': '',
  'eventmenu.goodsSummaryReport': 'goodsSummaryListJSON',
  'eventmenu.goodStoreQuery': 'goodsStoredRecordListJSONNew',
  'eventmenu.industryFunConfig': 'getCompanyConfigList getCompanyConfigJson',
  'eventmenu.intelligentCard': 'getUserInfo getUserCardDetail',
  'eventmenu.noticeSettingDetail': 'getEmployeeNotice',
  'eventmenu.paymentRecord': 'salePayRecordListJSON',
  'eventmenu.personSetting': 'getUserConfigs',
  'eventmenu.pickGoodsMain': 'queryDtListByPickingTaskId queryDtIdListByPickingTaskId',
  'eventmenu.printBarCode': 'getPrintGoodsList',
  'eventmenu.printCustomLabel': 'getUserConfig getTemplateList',
  'eventmenu.printLogisticsForClient': 'getOnePrintTemplateMobile',
  'eventmenu.purchaseEdit': START_LISTS,
  'eventmenu.purchaseReturnEdit': START_LISTS,
  'eventmenu.saleDetail': 'wholesaleOrdersGet',
  'eventmenu.saleEdit': SALE_START,
  'eventmenu.saleEditForRetail': SALE_START,
  'eventmenu.saleReturnEdit': SALE_START,
  'eventmenu.shopDetail': 'getWechatShopInfo',
  'eventmenu.smsService': 'getSmConfigList',
  'eventmenu.stockSearch': 'goodsStoredListJSON',
  'eventmenu.storageLocationList': 'allStorehouseJSON queryStorageLocationList',
  'eventmenu.storeDetail': 'storeOrderGet storeOrderDetailListJSON',
  'eventmenu.storeEdit': 'allStorehouseJSON storeOrderSaveInit',
  'eventmenu.storeOutListNew': 'storeWoutOrdersListJSON',
  'eventmenu.storeOutSaleList': 'queryWholesaleOrdersPickingList',
  'eventmenu.storeTransferEdit': START_LISTS,
  'eventmenu.trainReconciliation': 'getTrainAccountingPageData',
  'eventmenu.wechatSelectGoodsList': 'commodityListJSON',
}
