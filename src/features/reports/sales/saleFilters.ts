/*
 * Describes the filters of the sale report and turns the chosen values into request parameters.
 * `saleFields` builds the inputs for one view, as payment type, pick-up times and some sources are
 * offered only in certain views. `saleQuery` reads the same `SaleFilters` object for every view,
 * once in the form for the list and once in that for the sums, which differ in how they write
 * pick-up times.
 */
import { getReportAccounts } from '@/domain/accounts/api'
import { accountFilter } from '@/domain/accounts/pickers'
import { shopFilter, staffFilter, storehouseFilter } from '@/domain/company/pickers/filterFields'
import { setting } from '@/domain/company/settings'
import { ORDER_STATE } from '@/domain/documents/types'
import { brandFilter, categoryFilter, oneGoodsFilter } from '@/domain/goods/pickers'
import { REPORT_ORDER_TYPE, WITHOUT_CLIENT } from '@/features/clients/parts/buying/types'
import { clientFilter, clientTagFilter } from '@/features/clients/pickers/clientFilter'
import { pickUpFilter } from '@/features/stock/pickers/pickUpFilter'
import { pickUpTimeOf } from '@/features/stock/rules/batchQuery'
import { transferGMTStringtoBJTime } from '@/foundation/core/time/dates'
import type { FilterField, HalfDay } from '@/foundation/widgets'
import { searchedText } from '../filters/searchedText'
import { SourceTerminalData } from '../sourceTerminals'
import type { SaleFilters } from './types'

/**
 * Goes into the query as it is when all business types are wanted, unless sales without a client
 * are asked for; see `saleQuery`.
 */
const ALL = -1

const STATES = [
  { value: ORDER_STATE.sold, text: '已出售' },
  { value: ORDER_STATE.draft, text: '草稿' },
  { value: ORDER_STATE.revoked, text: '已撤销' },
]

const BUSINESS_TYPES = [
  { value: ALL, text: '全部' },
  { value: 1, text: '销售' },
  { value: 2, text: '退货' },
]

const ORDER_TYPES = [
  { value: REPORT_ORDER_TYPE.all, text: '全部' },
  { value: REPORT_ORDER_TYPE.sale, text: '销售单' },
  { value: REPORT_ORDER_TYPE.retail, text: '零售单' },
  { value: REPORT_ORDER_TYPE.saleReturn, text: '销售退货单' },
]

/**
 * Here "all" is undefined, unlike the business types, so no value is sent for it.
 */
const DEBT_STATES = [
  { value: undefined, text: '全部' },
  { value: 1, text: '未结清' },
  { value: 2, text: '已结清' },
]

const PAY_TYPES = [
  { value: undefined, text: '全部支付方式' },
  { value: 'cash', text: '现金支付' },
  { value: 'wxpay', text: '微信支付' },
  { value: 'alipay', text: '支付宝支付' },
  { value: 'pos', text: 'pos机刷卡支付' },
]

/** The views whose rows are orders or their lines. */
const isOfOrders = (view: string) => view === 'detail' || view === 'order'

/**
 * Both settings must be on, and they are read at each call, so the two pick-up fields appear or
 * vanish together.
 */
const hasPickUpTimes = (view: string) =>
  isOfOrders(view) && setting('isShowPickUpTime') && setting('goodsBatchEnable')

/** A choice that came from another view stays visible, though this one does not offer it. */
function sourcesOf(view: string, chosen?: number) {
  // Renamed to `all`, since `ALL` in this module is the -1 of the business types.
  const { ALL: all, RETAILUN, WHOLESALE, MICRO_SHOP } = SourceTerminalData
  // In the view by client the shop is missing from the list, unless it is the source already
  // chosen. Without this exception the filter would still apply while no chip showed it.
  const offersShop = isOfOrders(view) || view === 'goods' || chosen === MICRO_SHOP.val
  return [all, WHOLESALE, RETAILUN, ...(offersShop ? [MICRO_SHOP] : [])].map(({ val, text }) => ({
    value: val,
    text,
  }))
}

/**
 * Fields that do not suit the view leave false in their place, which keeps the order of the rest.
 * `draft` is needed because the sources depend on the one chosen in it.
 */
export const saleFields = (
  draft: SaleFilters,
  view: string,
): (FilterField<SaleFilters> | false)[] => [
  { kind: 'chips', key: 'state', label: '状态', options: STATES },
  searchedText('searchKey'),
  { kind: 'chips', key: 'businessType', label: '业务类型', options: BUSINESS_TYPES },
  { kind: 'chips', key: 'orderType', label: '单据类型', options: ORDER_TYPES },
  { kind: 'chips', key: 'debtStatus', label: '欠款状态', options: DEBT_STATES },
  { kind: 'chips', key: 'source', label: '单据来源', options: sourcesOf(view, draft.source) },
  isOfOrders(view) && { kind: 'chips', key: 'payType', label: '支付方式', options: PAY_TYPES },
  clientFilter('client'),
  clientTagFilter('clientTag'),
  oneGoodsFilter('goods'),
  categoryFilter('category'),
  brandFilter('brand'),
  staffFilter('saler', '销售员'),
  staffFilter('handler', '制单人'),
  storehouseFilter('storehouse', { withStopped: true }),
  shopFilter('store', { label: '仓库所属门店', ofCompany: true }),
  shopFilter('salerStore', { label: '销售员所属门店', ofCompany: true }),
  accountFilter(getReportAccounts),
  hasPickUpTimes(view) && pickUpFilter('pickUpFrom', '取货时间从'),
  hasPickUpTimes(view) && pickUpFilter('pickUpUntil', '取货时间到'),
  { kind: 'text', key: 'ordersSn', label: '单据编号' },
  { kind: 'text', key: 'specs', label: '规格型号' },
  { kind: 'text', key: 'goodsRemark', label: '商品备注' },
  { kind: 'text', key: 'orderRemark', label: '单据备注' },
  { kind: 'text', key: 'orderGoodsRemark', label: '明细备注' },
]

/** The list takes Beijing time as text, and the sums a date-time. */
function pickUpTime(half: HalfDay | undefined, forSums: boolean) {
  const time = pickUpTimeOf(half)
  // Compares with undefined and not for falsiness, so that a time of 0 would still count as a
  // time.
  if (time === undefined) return undefined
  // `toISOString` writes UTC and throws for a time that is not valid. For the list, a null from
  // the conversion becomes undefined, the same as no time.
  return forSums ? new Date(time).toISOString() : (transferGMTStringtoBJTime(time) ?? undefined)
}

/**
 * A client with `val` 0 means sales without a client. It then sets `clientIsNull`, and `clientId`
 * becomes undefined because 0 is falsy. With business type 2 the query keeps 2; with `ALL` the
 * keys of `WITHOUT_CLIENT` take the place of `businessType`. For a client with `val` 35 and `ALL`,
 * it holds `clientId` 35 and `businessType` -1, and no `clientIsNull`.
 */
export const saleQuery = (filters: SaleFilters, forSums: boolean) => ({
  orderStatus: filters.state,
  ...(filters.client?.val === 0 && { clientIsNull: true }),
  ...(filters.client?.val === 0 && filters.businessType === ALL
    ? WITHOUT_CLIENT
    : { businessType: filters.businessType }),
  orderType: filters.orderType,
  debtStatus: filters.debtStatus,
  sourceTerminal: filters.source,
  payType: filters.payType,
  clientId: filters.client?.val || undefined,
  clientTagId: filters.clientTag?.id,
  goodsSn: filters.goods?.goodsSn,
  categoryId: filters.category?.ids,
  blandId: filters.brand?.id,
  salerId: filters.saler?.val,
  handlerId: filters.handler?.val,
  storeHouseId: filters.storehouse?.id,
  storehouseStoreId: filters.store?.val,
  salerStoreId: filters.salerStore?.val,
  accountId: filters.account?.id,
  beginPickUpTime: pickUpTime(filters.pickUpFrom, forSums),
  endPickUpTime: pickUpTime(filters.pickUpUntil, forSums),
  searchKey: filters.searchKey,
  ordersSn: filters.ordersSn,
  specs: filters.specs,
  goodsRemark: filters.goodsRemark,
  orderRemark: filters.orderRemark,
  orderGoodsRemark: filters.orderGoodsRemark,
})
