/*
 * Builds, for one running app, the parameters with which screens can be opened directly. Fixed
 * values stand beside numbers looked up in that app's own database and an address on its server,
 * so the result belongs to the app it was made for. The type at the top decides which screens must
 * appear, and the compiler holds the returned object to it. The lookups run anew at each call and
 * need a furnished shop.
 */
import type { ScreenName, ScreenParams } from '@/foundation/platform/screens'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { CLIENTS } from '../../backend/books/seed/fixed'
import type { App } from './app'

/**
 * Mapping a name to `never` drops it. A screen whose parameters are all optional accepts an empty
 * object and drops out; one that requires, say, an `id` does not, and stays. Giving a screen a
 * required parameter therefore breaks compilation until a visit is added below.
 */
type Visits = {
  [
    Name in ScreenName as Record<string, never> extends ScreenParams[Name] ? never : Name
  ]: ScreenParams[Name]
}

/**
 * An import without any goods, shared by the three screens that take a `thirdPartyImport`. `as
 * const` keeps the type of `fromPage` at the literal '', which would otherwise widen to `string`.
 */
const PAPER = {
  replyGoodsList: [],
  goodsList: [],
  ruledGoodsList: [],
  bindAttrs: [],
  supplierName: '恒达日化批发',
  orderRemark: '',
  fromPage: '' as const,
}

/** What a visit of each screen is given that cannot be opened by its name alone. */
export function sampleVisits({ shops: { web: db }, address }: App): Visits {
  // Completes a query from its column onwards: 'url FROM pictures' becomes `SELECT url FROM
  // pictures LIMIT 1`. Typed as `never`, the result fits any parameter, so the compiler does not
  // notice a wrong column. The `!` checks nothing at run time either: a row has to exist. Without
  // an order, which row comes is left to the database.
  const first = (select: string) => db.value<never>(`SELECT ${select} LIMIT 1`)!
  // `document('count')` gives the number of one document of that kind in state 2. Every call below
  // keeps that default, so the shop needs such a document for each kind named.
  const document = (kind: string, state = 2): string =>
    first(`ordersSn FROM documents WHERE kind = '${kind}' AND state = ${state}`)

  // The client's id goes by the name `oppositeSideId` here, as the ledger screens expect it.
  const client = { oppositeSideId: CLIENTS.debtor.id, clientName: CLIENTS.debtor.clientName }
  // Looked up once, so that the visits sharing it all show the same sale.
  const ordersSn = document('sale')
  // The template is passed as JSON text inside the query, not as an object.
  const labelTemplate = {
    query: {
      client: 'divivo',
      currentCustomTemplate: '{"orderType":203,"templateType":"","id":1}',
    },
  }
  // Built here and not beside `PAPER`, since the address is known only once the app's server runs.
  const framed = { title: '帮助', currentUrl: `${address}/site/help/quickStart.html` }

  // Some entries carry functions, so the object as a whole would not survive being turned into
  // JSON. For the finance record, the client is looked up by the receipt's own number, which keeps
  // the two parameters in agreement.
  return {
    gestureLock: { type: 'set' },
    gestureUnLock: { onUnlocked() {} },
    registerInfo: { phoneNumber: '13700001234' },
    'eventmenu.accountDetailEdit': { id: 1 },
    'eventmenu.accountMessage': { msgTypeId: 2, msgTypeName: '系统消息' },
    'eventmenu.addGoodsForPurchase': { onSaved() {} },
    'eventmenu.aiScanStoreInOrderDetails': { thirdPartyImport: PAPER },
    'eventmenu.aiScanStoreInOrderDetailsNew': { thirdPartyImport: PAPER },
    'eventmenu.aiScanStoreInOrderRuler': { thirdPartyImport: PAPER },
    'eventmenu.bluetoothPrintList': { job: { orderType: 1, sn: ordersSn } },
    'eventmenu.brdCouponDetail': { id: 1, status: 1 },
    'eventmenu.brdDistributionDetail': {
      orderSn: first('ordersSn FROM memberOrders JOIN resellerOrders ON orderId = id'),
    },
    'eventmenu.brdGoodsVideoBind': {
      good: { goodsSn: 'SP00001', name: '好味来 原味薯片' },
      goodVideo: {},
      // Empty like the other callbacks here: a visit only opens the screen, and nothing waits for
      // its result.
      onBound() {},
    },
    'eventmenu.brdMemberEdit': { id: 701 },
    'eventmenu.brdOrderEdit': { ordersSn: first('ordersSn FROM memberOrders') },
    'eventmenu.brdReturnOrderEdit': {
      afterSalesSn: first('afterSalesSn FROM memberOrderAfterSales'),
    },
    'eventmenu.brdVideoEdit': { onSaved() {} },
    'eventmenu.businessCommunity': framed,
    'eventmenu.clientDebtDetail': client,
    'eventmenu.clientDepositRecord': client,
    'eventmenu.clientDetail': { id: CLIENTS.member.id },
    'eventmenu.clientPointEdit': {
      rule: {
        id: 1,
        consumeAmount: 1,
        pointIncome: 1,
        cashState: 1,
        point: 100,
        amount: 1,
        discountState: 0,
        defaultDiscountState: 0,
        uniformDiscountState: 0,
        defaultDiscount: 100,
        clientItemPointRules: [{ clientItem: 1 }],
        clientItemPoints: [],
      },
      others: [],
    },
    'eventmenu.commonIFrame': framed,
    'eventmenu.comStoreDetailEdit': { id: 1 },
    'eventmenu.couponPoster': { id: 1 },
    'eventmenu.eshopOrderEdit': { id: 1 },
    'eventmenu.financeRecordDetail': {
      item: {
        businessSn: document('receipt'),
        oppositeSideId: first(`clientId FROM documents WHERE ordersSn = '${document('receipt')}'`),
      },
    },
    'eventmenu.goodScanMain': { code: GOODS.water.id },
    'eventmenu.goodsImgSort': {
      sortGoodsImgs: [first('url FROM pictures')],
      sortGoodsInfo: { id: 1, name: '好味来 原味薯片', goodsSn: 'SP00001' },
    },
    'eventmenu.memberEdit': { id: 701 },
    'eventmenu.monitorLive': { serialNo: first('serialNo FROM cameras'), channelName: '总店门口' },
    'eventmenu.newClientDetail': { id: CLIENTS.member.id },
    'eventmenu.noticeSettingDetail': { type: 1, noticeType: 2 },
    'eventmenu.orderQuotationDetail': { priceOrderId: 1 },
    'eventmenu.pickGoodsMain': { pickingTaskId: 1 },
    'eventmenu.printSettingDetail': { typeId: 1 },
    'eventmenu.printSettingDetailForExpress': { typeId: 31 },
    'eventmenu.purchaseDetail': { purchaseSn: document('purchase') },
    'eventmenu.purchaseReturnDetail': { purchaseSn: document('purchaseReturn') },
    'eventmenu.pvRecord': { imei: '860000000000017', shopName: '总店' },
    'eventmenu.qrCodeSetting': { typeId: 1 },
    'eventmenu.saleDetail': { ordersSn },
    'eventmenu.salePeopleDetail': { id: 1, name: '高价值客户' },
    'eventmenu.saleReturnDetail': { ordersSn: document('saleReturn') },
    'eventmenu.saleSuccessModal': { ordersSn },
    'eventmenu.saleUploadPicture': { imgList: [] },
    'eventmenu.searchResult': { goodsList: [], content: '没有找到相似的商品', url: '' },
    'eventmenu.smsDetail': { id: 1 },
    'eventmenu.storageLocationDetail': {
      storageLocationItem: { id: 1, name: 'A-01', storehouseId: 1 },
    },
    'eventmenu.storeDetail': { orderNo: document('count') },
    'eventmenu.storeInOrderDetail': { orderNo: document('pendingIn') },
    'eventmenu.storeInOrderEdit': { orderNo: document('pendingIn') },
    'eventmenu.storeOutOrderDetail': { orderNo: document('storeOut') },
    'eventmenu.storeOutOrderEdit': { orderNo: document('pendingOut') },
    'eventmenu.storeTransferDetail': { orderNo: document('transfer') },
    'eventmenu.subCommonIFrame': framed,
    'eventmenu.sub_print_addCustomTemplate': { query: { client: 'divivo' } },
    'eventmenu.sub_print_customLabelDetail': labelTemplate,
    'eventmenu.sub_saleOrderDetail': {
      subAppUrl: 'saleOrderDetail',
      state: 'eventmenu.saleDetail',
      params: { ordersSn },
    },
    'eventmenu.sub_saleOrderEdit': {
      subAppUrl: 'saleOrderEdit',
      state: 'eventmenu.saleEdit',
      params: { ordersSn },
    },
    'eventmenu.supplierDebtDetail': { oppositeSideId: 1, supplierName: '恒达日化批发' },
    'eventmenu.supplierDetail': { id: 1 },
    'eventmenu.timChartList': {
      item: {
        userID: 'member_701',
        conversationID: 'single_member_701',
        nick: '秀英小铺',
        chartTime: '',
        unreadCount: 0,
      },
    },
  }
}
