/*
 * Describes a card list of recent sales with two views, by SKU and by goods, which differ in key,
 * title and path alone. Both come from `view`, so columns, pictures and the tap on a card are
 * changed in one place. Filters start out empty, and the period starts as the last seven days.
 * `times` cuts the period to whole days, and `query` turns keyword and filters into the JSON body.
 */
import { shopFilter, storehouseFilter } from '@/domain/company/pickers/filterFields'
import type { ComStoreOption } from '@/domain/company/types'
import { brandFilter, categoryFilter } from '@/domain/goods/pickers'
import { showGoodImage } from '@/domain/goods/showGoodImage'
import type { FilterCategory } from '@/domain/goods/types/list'
import { defineReport, type ReportView } from '@/domain/reporting/report'
import { supplierFilter } from '@/features/suppliers/pickers/suppliers'
import type { SupplierChoice } from '@/features/suppliers/types'
import { setQuantityDecimal } from '@/foundation/core/numbers/decimal'
import { getDayBegin } from '@/foundation/core/time/dates'
import { checkRight, go } from '@/foundation/platform'
import { type OpenPeriod, presetPeriod } from '@/foundation/widgets'
import { goodsState, orderDatesProblem, updatedProblem } from '../filters/goodsFilter'
import type { AnalysisRow } from './analysisReports'

/**
 * Nothing is chosen at first, so every filter may be missing; category and brand may also be null.
 * `query` therefore reads them with optional chaining.
 */
interface RecentFilters {
  category?: FilterCategory | null
  brand?: { id: number; name: string } | null
  supplier?: SupplierChoice
  isOnSale?: 0 | 1
  updated?: OpenPeriod
  store?: ComStoreOption
  storehouse?: { id: number; name: string }
  isNoSale?: boolean
}

/** One record for both views, so that the words stay when she goes from one to the other. */
const SEARCH = { placeholder: '名称/货号/条码' }

/**
 * Builds one of the views. A setting that should hold for a single view needs a parameter here, as
 * whatever is written in the body reaches both.
 */
const view = (key: string, text: string, path: string): ReportView<AnalysisRow, RecentFilters> => ({
  key,
  text,
  path,
  picture: 'imgUrl',
  amount: 'saleAmount',
  search: SEARCH,
  columns: [
    { key: 'goodsName', text: '商品' },
    { key: 'sn', text: '货号' },
    {
      key: 'saleNumber',
      text: '销量',
      kind: 'quantity',
      // A sold quantity of 0 is still shown as a number; only a missing one leaves the text empty.
      show: ({ saleNumber }) =>
        saleNumber == null ? '' : `销量 ${setQuantityDecimal(saleNumber)}`,
    },
    { key: 'storeNumber', text: '库存', kind: 'quantity' },
  ],
  showPictures: ({ goodsId }) => showGoodImage({ goodId: goodsId ?? undefined }),
  // Without the right the tap ends at `checkRight`, and no screen is opened. A missing goods id is
  // handed over as 0 and a missing number as empty text.
  open: ({ goodsId, sn }) =>
    checkRight('goodsManView') &&
    go('eventmenu.goodScanMain', { code: goodsId ?? 0, goodsSn: sn ?? '' }),
})

/**
 * A missing time is passed on as undefined instead of being turned into a date. A time of 18:30 on
 * 15 May becomes 00:00 on 15 May.
 */
const dayOf = (time?: number) => time && getDayBegin(time).getTime()

/** What was sold lately, in one list. */
export const recentSales = defineReport<AnalysisRow, RecentFilters>({
  look: 'cards',
  viewsIn: 'sheet',
  views: [
    view('skuGoods', '按单品汇总', '/admin/inner/report/sale/getSaleStatusByGoods.ac'),
    view('goods', '按商品汇总', '/report/sale/goods/getGoodsSaleVolumeList.ac'),
  ],
  period: {
    presets: ['last7Days', 'last30Days', 'last90Days'],
    check: orderDatesProblem,
    // A function, so that the seven days are counted from the day of the call and not from the day
    // the module was loaded.
    usual: () => presetPeriod('last7Days'),
  },
  // Both ends are the starts of their days.
  times: ({ begin, end }) => ({ beginTime: dayOf(begin), endTime: dayOf(end) }),
  usualFilters: () => ({}),
  fields: () => [
    categoryFilter('category'),
    brandFilter('brand'),
    supplierFilter('supplier'),
    goodsState,
    shopFilter('store', { ofCompany: true }),
    storehouseFilter('storehouse', { withStopped: true }),
    {
      kind: 'period',
      key: 'updated',
      label: '商品更新时间',
      openEnded: true,
      presets: [],
      maxDays: Infinity,
      check: updatedProblem,
    },
    { kind: 'switch', key: 'isNoSale', label: '显示无销售的商品' },
  ],
  sends: 'json',
  // The switch has no value until it is used, and `!!` makes that a plain false, so `isNoSale`
  // goes out as a boolean in either case.
  query: ({ filters, keyword }) => ({
    searchKey: keyword,
    categoryIdList: filters.category?.ids.split(',') ?? [],
    blandId: filters.brand?.id,
    supplierId: filters.supplier?.id,
    isOnSale: filters.isOnSale,
    goodsUpdateTimeBegin: filters.updated?.begin,
    goodsUpdateTimeEnd: filters.updated?.end,
    storeId: filters.store?.val,
    storehouseId: filters.storehouse?.id,
    isNoSale: !!filters.isNoSale,
  }),
  emptyText: '这段时间没有销售',
})
