import type { PictureAsker } from '@/domain/goods/pictureSearch'
import {
  BoughtInfo,
  PurchaseBoughtGoodsSortList,
  PurchaseGoodsSortList,
  PurchaseRecordInfo,
  SaleBoughtGoodsSortList,
  SaleGoodsSortList,
  type SortChoice,
} from '@/foundation/core/constants/goodsPicker'
import {
  type LineSerialNo,
  type Figure,
  GOODS_TRADE_TYPE,
  type GoodsUnitRow,
  type OrderLine,
  type TradeType,
} from './types'

export const GOODS_MAX_NUMBER = {
  NINTH: 999_999_999,
  PRICE: 99_999_999,
  AMOUNT: 9_999_999_999,
} as const

/** Names a SKU in a request. */
export type GoodsKey = Pick<GoodsUnitRow, 'goodId' | 'goodsSn'>

/**
 * What is on offer to the document's party for one unit, as further members of its lines. It names
 * every member, also those without a value, so that nothing of a former party stays.
 */
export type Offers = (unit: GoodsUnitRow) => object

export interface PriceChoice {
  text: string
  /** A price that is not known is not listed. */
  value: number | undefined
  /** It is shown for comparison and cannot be chosen. */
  disabled?: boolean
  /** Further members that the line takes with this choice. */
  notes?: object
}

export type UsualPrice = Pick<OrderLine, 'price' | 'discount'>

/** Without a price where the user is not told any. */
export type Quote = Partial<UsualPrice> & Pick<UsualPrice, 'discount'>

/** How lines are priced for one party. Another party brings another pricing. */
export interface LinePricing {
  /** Asks what these goods cost the party. No line of them is made before it has answered. */
  getOffers?(goods: readonly GoodsKey[]): Promise<Offers>
  /** What the line costs by the prices that it carries. Nothing: it keeps what it costs now. */
  quote(line: OrderLine): Quote | undefined
  /** What a new line like this one may cost. The last is without any discount that will pass. */
  usual?(line: OrderLine): UsualPrice[]
  /** The known prices that a figure can be set to. */
  choices?(line: OrderLine, figure: Figure): PriceChoice[]
  /** The true price below which the line is flagged. */
  floorOf?(line: OrderLine): number | undefined
  /** A word beside the price that says where it comes from. */
  tagOf?(line: OrderLine): string | undefined
}

/** Whom a kind of document trades with. */
export interface PartySide {
  idField: 'clientId' | 'supplierId'
  /** Lists the goods that were traded with the party before. */
  recordsPath: string
  recordSorts: readonly SortChoice[]
  /** The periods of those records in the classic picker. */
  recordPeriods: readonly { text: string; months: number }[]
  /** The price that the list of goods items shows, and the orders of that list. */
  itemPrice: 'sale' | 'purchase'
  itemSorts: readonly SortChoice[]
}

export const CLIENT_PARTY: PartySide = {
  idField: 'clientId',
  recordsPath: '/admin/inner/sale/queryClientSaleRecord.ac',
  recordSorts: SaleBoughtGoodsSortList,
  recordPeriods: BoughtInfo.timeList,
  itemPrice: 'sale',
  itemSorts: SaleGoodsSortList,
}

export const SUPPLIER_PARTY: PartySide = {
  idField: 'supplierId',
  recordsPath: '/admin/inner/orders/purchase/querySupplierPurchaseRecord.ac',
  recordSorts: PurchaseBoughtGoodsSortList,
  recordPeriods: PurchaseRecordInfo.timeList,
  itemPrice: 'purchase',
  itemSorts: PurchaseGoodsSortList,
}

/** Where a kind of document finds its goods. */
export interface GoodsSource {
  /** The party whose id goes with its requests. Without one they name the anonymous client. */
  party?: PartySide
  /** Sent with the searches where the cloud wants to know the kind of document. */
  orderType?: string
  /** Stock is net of what other drafts hold, where the company lets them hold any. */
  isNetOfDrafts?: boolean
  /** Goods that are sold no more can enter it. */
  takesStopped?: boolean
  /** Its units come with what they have cost in the document's warehouse. */
  asksCostPrice?: boolean
}

interface LineTexts {
  /** The price before discount. */
  price: string
  /** The list of what was traded with the party before, what it says when empty, and of a row. */
  bought: string
  nothingBought: string
  lastBought: string
}

export const PURCHASE_TEXTS: LineTexts = {
  price: '采购价',
  bought: PurchaseRecordInfo.text,
  nothingBought: '没有采购记录',
  lastBought: '上次采购',
}

export type FormPage = 'SALE_EDIT' | 'SALE_RETURN_EDIT' | 'PURCHASE_EDIT'

export interface SerialChoice {
  /** The picked lines of one SKU that go the same way. */
  lines: readonly OrderLine[]
  /** The line to begin with. */
  timeStamp: number
  /** In a return: whether these lines come back, go in exchange, or go back to their supplier. */
  side?: 'returned' | 'exchange' | 'sentBack'
  context: { storehouseId?: number; storehouseName?: string; ordersSn?: string }
  /** A code also gives a chosen number up, as at the till and in a return. */
  togglesByCode?: boolean
}

/** The serial numbers of each line, by its `timeStamp`. */
export type SerialNosByLine = Map<number, LineSerialNo[]>

/** The window in which goods are picked. */
interface PickerStyle {
  /** The till and the purchases have the classic picker, with its own lists, prompt and codes. */
  isClassic?: boolean
  /** Where goods have specs, it starts with goods items, whatever was chosen last. */
  startsByItem?: boolean
  /** Kinds with the same number share the stored stock switches; 1 unless given. */
  stockSwitchPage?: 1 | 2
  /** Its goods requests can neither sort nor go by stock. */
  hasPlainLists?: boolean
  /** It can look for goods by a photo, whose results then name this editor. */
  picturePath?: PictureAsker['path']
}

/** What scanned codes do. */
interface ScanRules {
  /** They can be serial numbers in place of barcodes, once the user has switched that on. */
  takesSerialNos?: boolean
  /** The first scan of a SKU opens its line, for another quantity or price. */
  asksAtFirst?: boolean
  /** A scale's label finds its goods, but adds nothing. */
  ignoresScaleLabels?: boolean
}

/** What the windows of a line take. */
interface LineDetails {
  /** Takes the place of the window that chooses among the serial numbers on record. */
  pickSerialNos?(choice: SerialChoice): Promise<SerialNosByLine | undefined>
  /** How long a remark may be typed, where that is less than usual. */
  remarkLength?: number
}

/** How one kind of document treats its lines, for this company and this user. */
export interface LinePolicy {
  pricePrecision: number
  /** Its amounts of money have cents also where prices have none. */
  hasCents?: boolean
  quantityPrecision: number
  /** No further goods may enter a document that has this many lines. */
  limitNum: number
  /** With `one`, nothing is split off, and weighed goods and serial numbers join the unit's line. */
  linesPerUnit: 'one' | 'many'
  newLineType: TradeType
  /** Goods that come in, bought or returned, may bring a batch that is not on file yet. */
  incoming?: 'purchase' | 'return'
  /** A line shows the stock in its own unit, even where the company breaks stock into units. */
  showsStockInOwnUnit?: boolean
  /** Whether the line's amount adds to the document's total or is set against it. */
  signOf(line: OrderLine): 1 | -1
  /** The pricing before a party is chosen. Without one the lines have no prices, and show none. */
  pricing?: LinePricing
  /** Lines can be marked as gifts, which count 0. */
  isSaleSetGift: boolean
  /** What gives way when a true price or an amount is typed. */
  followsTruePrice: 'discount' | 'price'
  mayChangePrice: boolean
  mayChangeDiscount: boolean
  mayDeleteDraftLines: boolean
  /** Nothing leaves or comes in with it, so its lines have no batches, serial numbers or remarks. */
  isOnlyQuoted?: boolean
  /** No quantity grows past the stock of the document's warehouse. */
  stopsAtStock?: boolean
  /** A discount of 0 gives a line away, and a discount for the whole document passes over such lines. */
  keepsZeroDiscount?: boolean
  /** A discount for the whole document also holds for units of its goods that are added later. */
  discountsAllUnits?: boolean
  /** Tells the goods' pages which editor they were opened from. */
  formPage?: FormPage
  picker: PickerStyle
  scan: ScanRules
  details: LineDetails
  source: GoodsSource
  texts: LineTexts
}

/** A document without party and prices. Each kind states where it differs. */
export const PLAIN_POLICY: LinePolicy = {
  pricePrecision: 2,
  quantityPrecision: 2,
  limitNum: 500,
  linesPerUnit: 'many',
  newLineType: GOODS_TRADE_TYPE.WHOLESALE,
  signOf: () => 1,
  isSaleSetGift: false,
  followsTruePrice: 'discount',
  mayChangePrice: true,
  mayChangeDiscount: true,
  mayDeleteDraftLines: true,
  picker: {},
  scan: {},
  details: {},
  source: {},
  texts: {
    price: '单价',
    bought: '交易过',
    nothingBought: '没有交易过的商品',
    lastBought: '上次交易',
  },
}

/** What all documents with the classic picker share: `{ ...policy, ...CLASSIC }`. */
export const CLASSIC = {
  picker: { isClassic: true },
  linesPerUnit: 'one',
  isSaleSetGift: false,
  keepsZeroDiscount: true,
} satisfies Partial<LinePolicy>
