import type { ElectronicWeigher } from './types'
import type { UsualPictureScale } from '@/foundation/core/export/pictureScale'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { figure, oneOf, record, type SettingType, text, toggle } from './rules/settingTypes'
import { storeReceipts } from './rules/storeReceipts'

/** The company's settings, each with its type, its usual value and what "off" is. */
const SETTINGS = {
  // Goods
  skuEnable: toggle(),
  snlistEnable: toggle({ off: 2 }),
  allowSameSpuBarcode: toggle({ usual: true }),
  allowSameSkuBarcode: toggle(),
  'goodsSngennerator.enable': toggle(),
  'goodsSngennerator.prefix': text(),
  'goodsSngennerator.length': text(),
  goodsListShowPurchasePriceByHomeSearch: toggle(),
  goodsListShowPurchasePrice: toggle({ usual: true }),
  /** While it is on, a goods item takes at most `unitNumberLimitObjConfigValue` units. */
  unitNumberLimitObjEnable: toggle(),
  unitNumberLimitObjConfigValue: figure(),
  warnNumberLow: figure(),
  warnNumberTop: figure(),
  freestyleCustomizedOrdering: toggle(),
  /** On: codes that no goods carry are NOT looked up in the public barcode base. */
  isShowBarcodeInfoImportPopup: toggle(),
  /** `enable` is 1 or 2; `bacodeType` has a letter for each digit of a scale's code. */
  electronicWeigher: record<ElectronicWeigher>({ enable: 2, bacodeType: '' }),

  // Batches
  goodsBatchEnable: toggle(),
  /** `enable` is a label of `BatchSnGeneratorEnable`. */
  batchSnGenerator: record<{ enable: number; prefix?: string; length?: number }>({ enable: 0 }),
  /** A sale's line starts with the batch that was produced first. */
  defaultEarliestBatchForOrder: toggle(),
  /** What draft orders hold of a batch is not offered to other orders. */
  isSupportBatchStoreDeductionDraftOrder: toggle(),
  isShowPickUpTime: toggle(),

  // Stock
  /** Sales and purchases pass through store-out and store-in documents. */
  woutOrWinStore: toggle(),
  storedNumberJudgeWay: oneOf('currentNumber', 'availableNumber'),
  /** Off: goods that are short of stock may not be sold. */
  saleNegativeStore: toggle({ off: 2, usual: true }),
  /** Stock is shown broken into the goods' units. */
  unitConversionEnabled: toggle(),
  pickingWhiteList: toggle(),
  showStoreOutPrice: toggle({ off: 2 }),
  otherCostAvailable: toggle(),
  goodsCostAlgorithm: text('mwa'),
  /** Empty: transfers show no amount. */
  storeTransferOrderPrice: text(),

  // Documents
  /** The most lines that an order takes. */
  orderLimitNum: figure(500),
  /** Returning more than the client has bought asks first. */
  overReturnTipAvailable: toggle(),
  returnGoodValidDay: figure(30),
  futureDateOrdersEnabled: toggle(),
  /** How many days back a document may be dated. */
  editOrderTimeEarlerLimit: figure(365),
  /** A draft that was saved takes today as its business date. */
  autoRefreshDateSwitch: toggle(),
  /** Whether an export with pictures asks for their scale, and the key of the usual one. */
  scaleImage: record<UsualPictureScale>({}),

  // Sales
  salesDefaultCustomer: oneOf('unnamedClient', 'nullClient', 'lastClient', 'firstClient'),
  orderAllowAddCustomer: toggle(),
  saleSelectClientBelongSaler: toggle(),
  openGiftConfig: toggle(),
  /** 1: a typed true price changes the discount. Otherwise it changes the price. */
  discountCalcType: figure(),
  salesLimitPricingMode: figure(),
  salesLimitPricingType: oneOf(
    '',
    'lowestTradePrice',
    'lastFactoryPrice',
    'factoryPrice',
    'tradePrice',
    'enabledClientItemPrice',
  ),
  salePriceZeroTip: toggle(),
  saleAutoWipeZeroEnable: toggle(),
  saleAutoWipeZeroRule: text(),
  saleAutoWipeZeroAccuracy: text(),
  notUsePointsWithCoupons: toggle(),
  /** The sale list always opens on its first tab. */
  isDisabledSaleListTabState: toggle(),
  saleOrderShowPurchasePrice: toggle(),
  saleOrderShowLastPurchasePrice: toggle(),
  activityAssistant: toggle(),
  wholesaleOrdersElectronicTicketViewAuth: figure(0),
  electronicTicketSupportsOnlinePayment: toggle(),
  electronicTicketShowGoodsSn: toggle({ usual: true }),
  /** The maker offers the company a picture of its own, unless this is empty or "0". */
  isSaleShowCustomPictureEnable: text(),
  saleShowCustomPictureEnable: toggle(),
  saleShowCustomPictureUrl: text(),
  /** The id of the account that the till starts with. */
  onlineReceiptDefaultAccount: figure(),
  onlineReceiptDefaultAccountItem: figure(),
  /** A pay code that is scanned on a sale sells it at once. */
  fastPayment: toggle(),
  shiftAndTrainAccounting: toggle(),
  /** Only who is on duty by the company's schedule takes a shift over. */
  rotaEmployeeScheduleControl: toggle(),

  // Purchases
  purchaseAutoWipeZeroEnable: toggle(),
  purchaseAutoWipeZeroRule: text(),
  purchaseAutoWipeZeroAccuracy: text(),
  /** A completed order offers to make its prices the goods' purchase prices. */
  synGoodsPurchasePrice: toggle(),
  showDebtAfterSelectingSupplier: toggle(),
  /** 'matchGoodsSn' matches a supplier's goods by number, any other text by barcode. */
  scanImportRule: text(),
  upDownStreamPrice: text('truePrice'),

  // Debts and receipts
  /** While it is set, `clientDebtLimit` holds for every client without a limit of her own. */
  clientDebtLimitConfig: figure(),
  clientDebtLimit: figure(),
  creditPeriodEnabled: toggle(),
  /** 2: a client with overdue orders gets no new one. Otherwise the user is asked. */
  overdueOpenOrderType: figure(),
  /** A receipt may name the orders that it settles. */
  receiptWholesaleAvailable: toggle(),
  /** The statements that the back end makes follow the company's templates. */
  enableNewReconciliation: toggle(),
  storeIndependentReceiptConfig: storeReceipts,

  // The online shop and the album
  memberOrdersSelectClientBelongSaler: toggle(),
  accessControlViewShopOrAlbum: toggle(),
  screenshotControlViewShopOrAlbum: toggle(),
  visitorControlViewShopOrAlbum: toggle(),
  newClientViewShopOrAlbum: toggle(),
  accessControlViewShopPrice: toggle(),

  // The AI assistant
  /** The company lets it read the records of its clients and goods. */
  aiAnalysisAuthorization: toggle(),

  // The app as a whole. Numbers are written by the checked copies in `ServerConfig`.
  currencySymbol: text('¥'),
  pricePrecision: figure(2),
  quantityPrecision: figure(2),
  startPageImg: text(),
}

export type SettingKey = keyof typeof SETTINGS
export type Settings = { [Key in SettingKey]: ReturnType<(typeof SETTINGS)[Key]['read']> }

export const settingType = <Key extends SettingKey>(key: Key) =>
  SETTINGS[key] as SettingType<Settings[Key]>

/** One of the company's settings as it is in force. */
export function setting<Key extends SettingKey>(key: Key): Settings[Key] {
  return settingType(key).read(ServerConfig.companyConfigData[key])
}
