/*
 * Defines the profit report: one table with a tab each for goods, shops, sales orders, clients,
 * goods categories, brands and salespeople. The tabs share their figure columns and the shape of
 * their path, and differ in the columns that name a row, the search and the filters. For a
 * request, `query` joins the conditions of the open tab with the shop and the search text, whose
 * member name also depends on the tab. Columns and sums that reveal costs are tied to `seesCosts`,
 * so sales and quantities remain for users who may not see them.
 */
import { shopFilter, staffFilter } from '@/domain/company/pickers/filterFields'
import type { ComStoreOption, Saler } from '@/domain/company/types'
import { openDocument } from '@/domain/documents/kinds'
import { showGoodImage } from '@/domain/goods/showGoodImage'
import { type Column, defineReport, type ReportView } from '@/domain/reporting/report'
import { localTexts } from '@/domain/reporting/rules/times'
import {
  clientFilter,
  clientItemFilter,
  clientTagFilter,
} from '@/features/clients/pickers/clientFilter'
import { AppContext } from '@/foundation/core/appContext'
import type { Sent } from '@/foundation/core/http/sent'
import { dateFormat } from '@/foundation/core/time/dates'
import { toastShow } from '@/foundation/platform'
import type { OpenPeriod } from '@/foundation/widgets'
import { dateRange, GOODS_SEARCH, goodsFields, type GoodsFilters } from '../filters/goodsFilter'
import { GOODS_NUMBER } from '../goodsNumber'
import { seesCosts } from '../seesCosts'

/** What a row names depends on its tab. */
export type ProfitRow = Sent<{
  goodsId: number
  /** The goods' number. */
  sn: string
  goodsName: string
  imgUrl: string
  storeName: string
  ordersSn: string
  businessTime: number
  clientName: string
  categoryName: string
  blandName: string
  salerName: string
  quantity: number
  trueAmount: number
  cost: number
  grossProfit: number
  grossProfitRate: number
}>

interface Named {
  id: number
  name: string
}

/**
 * One set of values for all tabs. `conditionsOf` picks those of the open tab, so a client chosen
 * under the orders tab is not sent from the goods tab; only `store` goes along with each of them.
 */
interface ProfitFilters extends GoodsFilters {
  store?: ComStoreOption
  noSales?: boolean
  client?: { val: number; text: string }
  itemType: number
  saler?: Saler
  handler?: Saler
  clientCreated?: OpenPeriod
  clientItem?: Named
  clientTag?: Named
  clientSaler?: Saler
}

type View = ReportView<ProfitRow, ProfitFilters>

/**
 * Profit and its rate are bound to `seesCosts` as well as the cost itself, because cost follows
 * from sales less profit. The function is passed, not called, so the right is not settled when
 * this module loads.
 */
const FIGURES: Column<ProfitRow>[] = [
  { key: 'grossProfit', text: '毛利', kind: 'amount', sorts: true, available: seesCosts },
  { key: 'grossProfitRate', text: '毛利率', kind: 'percent', sorts: true, available: seesCosts },
  { key: 'trueAmount', text: '销售额', kind: 'amount', sorts: true },
  { key: 'cost', text: '成本', kind: 'amount', sorts: true, available: seesCosts },
  { key: 'quantity', text: '销售数量', kind: 'number', sorts: true },
]

/**
 * The key also names the kept column layout: `storeProfit` gives `storeProfitTableHead`. The path
 * part completes the address, so `Store` ends in `getProfitReportByStore.ac`. The figures stand
 * between a tab's own columns and its last ones.
 */
const view = (
  key: string,
  text: string,
  path: string,
  columns: Column<ProfitRow>[],
  placeholder: string,
  lastColumns: Column<ProfitRow>[] = [],
): View => ({
  key,
  text,
  layoutKey: `${key}TableHead`,
  search: { placeholder },
  path: `/admin/inner/report/profit/getProfitReportBy${path}.ac`,
  columns: [...columns, ...FIGURES, ...lastColumns],
})

const name = (key: keyof ProfitRow, text: string): Column<ProfitRow> => ({ key, text, sorts: true })

/**
 * Where a tab needs more than `view` offers, its result is spread first and then added to. The
 * goods tab passes an empty placeholder because its `search` is replaced right after. The `as
 * const` tuples keep their length known to TypeScript, which a spread into fixed parameters
 * requires.
 */
const VIEWS: View[] = [
  {
    ...view('goodsProfit', '商品利润', 'Goods', [name('goodsName', '商品')], '', [GOODS_NUMBER]),
    search: GOODS_SEARCH,
    picture: 'imgUrl',
    // A row without a goods id has no picture to ask for, so the user gets a message instead.
    showPictures: ({ goodsId }) =>
      goodsId ? showGoodImage({ goodId: goodsId }) : toastShow('无法获取图片信息'),
  },
  view('storeProfit', '门店利润', 'Store', [name('storeName', '门店')], '门店名称'),
  {
    ...view(
      ...(['ordersSnProfit', '销售单利润', 'OrdersSn'] as const),
      [
        { ...name('ordersSn', '单号'), width: 156 },
        {
          ...name('clientName', '客户'),
          // A sale without a client name shows the general text for that, while the row itself
          // stays as sent.
          show: ({ clientName }) => clientName || AppContext.noClientName,
        },
      ],
      '单号',
      [{ ...name('businessTime', '业务时间'), kind: 'time' }],
    ),
    open: ({ ordersSn }) => openDocument(ordersSn ?? ''),
  },
  view('clientProfit', '客户利润', 'Client', [name('clientName', '客户')], '名称/手机号/会员卡号'),
  view(
    ...(['goodsCategoryProfit', '商品分类利润', 'GoodsCategory'] as const),
    [name('categoryName', '分类')],
    '分类名称',
  ),
  view('blandProfit', '品牌利润', 'GoodsBland', [name('blandName', '品牌')], '品牌名称'),
  view('salerProfit', '销售员利润', 'Saler', [name('salerName', '销售员')], '销售员姓名'),
]

/** The member that carries a tab's search text. */
const SEARCHED: Record<string, string> = {
  storeProfit: 'storeName',
  ordersSnProfit: 'orderSn',
  clientProfit: 'clientSearchKey',
  goodsCategoryProfit: 'categoryName',
  blandProfit: 'blandName',
  salerProfit: 'salerName',
}

/**
 * The goods tab can search in several fields. These two are sent under another name; a field that
 * is not listed keeps its own.
 */
const GOODS_KEYS: Record<string, string> = { all: 'goodsSearchKey', skuProperty: 'specsKey' }

const STORE = shopFilter('store')

/**
 * Only tabs with filters beyond the shop have an entry. Its keys must match those of the views,
 * and its filter keys the members that `conditionsOf` reads.
 */
const FIELDS = {
  goodsProfit: [...goodsFields, { kind: 'switch', key: 'noSales', label: '显示无销售的商品' }],
  ordersSnProfit: [
    clientFilter('client'),
    {
      kind: 'chips',
      key: 'itemType',
      label: '单据类型',
      options: [
        { value: -1, text: '全部' },
        { value: 1, text: '销售' },
        { value: 2, text: '退货' },
      ],
    },
    staffFilter('saler', '销售员', { ofCompany: true }),
    staffFilter('handler', '制单人', { ofCompany: true }),
  ],
  clientProfit: [
    clientItemFilter('clientItem'),
    clientTagFilter('clientTag'),
    staffFilter('clientSaler', '所属销售员', { ofCompany: true }),
    dateRange('clientCreated', '客户创建时间'),
  ],
} as const

/**
 * Narrows the tab's key to those of `FIELDS`, so the lookup after it type-checks; the remaining
 * tabs show the shop filter alone.
 */
const isFiltered = (key: string): key is keyof typeof FIELDS => key in FIELDS

const text = (time?: number) => dateFormat(time)

/** Each tab sends its own conditions, and those that are empty as empty texts. */
function conditionsOf(tab: string, filters: ProfitFilters) {
  if (tab === 'goodsProfit') {
    // `??` replaces only what is missing, so `noSales: false` is sent as false and not as an empty
    // text. The category ids are kept as one string and sent as a list: `3,7` becomes `['3',
    // '7']`, and no category an empty list.
    return {
      goodsCreateTimeBegin: text(filters.created?.begin),
      goodsCreateTimeEnd: text(filters.created?.end),
      goodsUpdateTimeBegin: text(filters.updated?.begin),
      goodsUpdateTimeEnd: text(filters.updated?.end),
      specs: filters.specs ?? '',
      goodsRemark: filters.remark ?? '',
      categoryIds: filters.category ? filters.category.ids.split(',') : [],
      blandId: filters.brand?.id ?? '',
      isOnSale: filters.isOnSale ?? '',
      noSales: filters.noSales ?? '',
    }
  }
  if (tab === 'ordersSnProfit') {
    // `itemType` needs no fallback, as the usual filters always start it at -1.
    return {
      clientId: filters.client?.val ?? '',
      itemType: filters.itemType,
      salerId: filters.saler?.val ?? '',
      handlerId: filters.handler?.val ?? '',
    }
  }
  // Shops, categories, brands and salespeople have no conditions of their own, so they add nothing
  // here.
  return tab === 'clientProfit'
    ? {
        clientCreateTimeBegin: text(filters.clientCreated?.begin),
        clientCreateTimeEnd: text(filters.clientCreated?.end),
        clientItemId: filters.clientItem?.id ?? '',
        clientTagId: filters.clientTag?.id ?? '',
        clientUserId: filters.clientSaler?.val ?? '',
      }
    : {}
}

export const profitReport = defineReport<ProfitRow, ProfitFilters>({
  look: 'table',
  views: VIEWS,
  period: { steps: ['day', 'week', 'month', 'quarter', 'year', 'range'], usual: 'month' },
  times: localTexts,
  // -1 is the option for all kinds of documents, so the filter starts with a choice that leaves
  // none out.
  usualFilters: () => ({ itemType: -1 }),
  fields: (_, tab) => [STORE, ...(isFiltered(tab) ? FIELDS[tab] : [])],
  bar: ['store'],
  sends: 'json',
  query({ view: tab, filters, keyword, searchField }) {
    // The tab decides first, then the search field. Under `clientProfit` the text goes out as
    // `clientSearchKey`; the goods tab is not in `SEARCHED`, so there `all` becomes
    // `goodsSearchKey` and an unlisted field is used as it is.
    const searched = SEARCHED[tab] ?? GOODS_KEYS[searchField] ?? searchField
    // The goods tab leaves its search member out when there is no text, while the other tabs send
    // theirs even when it is empty. Without a chosen shop `storeId` is undefined, not an empty
    // text like the other conditions.
    return {
      ...conditionsOf(tab, filters),
      storeId: filters.store?.val,
      ...((tab !== 'goodsProfit' || keyword) && { [searched]: keyword }),
    }
  },
  sums: {
    figures: [
      { key: 'totalTrueAmount', text: '销售额', kind: 'amount' },
      { key: 'totalPurchaseAmount', text: '成本', kind: 'amount', available: seesCosts },
      { key: 'totalGrossProfit', text: '毛利', kind: 'amount', available: seesCosts },
      { key: 'totalGrossProfitRate', text: '毛利率', kind: 'percent', available: seesCosts },
    ],
  },
  remembers: { name: 'profitAnalysis' },
  emptyText: '这段时间没有销售',
})
