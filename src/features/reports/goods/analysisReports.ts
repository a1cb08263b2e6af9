import { shopFilter } from '@/domain/company/pickers/filterFields'
import { setting } from '@/domain/company/settings'
import type { ComStoreOption } from '@/domain/company/types'
import { type Column, defineReport, type Report } from '@/domain/reporting/report'
import type { Right } from '@/foundation/core/constants/rights'
import type { Sent } from '@/foundation/core/http/sent'
import { dateFormat } from '@/foundation/core/time/dates'
import type { NumberRange, OpenPeriod } from '@/foundation/widgets'
import {
  dimensionFilter,
  GOODS_SEARCH,
  goodsAndSupplierFields,
  type GoodsFilters,
  showRowPictures,
} from '../filters/goodsFilter'
import { GOODS_NUMBER } from '../goodsNumber'

/** A row of any of the four lists. */
export type AnalysisRow = Sent<{
  goodsId: number
  spuId: number
  skuEnable: number
  goodsName: string
  /** The goods' number. */
  sn: string
  imgUrl: string
  saleNumber: number
  saleAmount: number
  storeNumber: number
  availableNumber: number
  supportSaleDays: number
  relatedGoodsName: string
  relatedNumber: number
  relatedRate: number
  clientName: string
  orderNumber: number
  lastTime: number
  cycleDays: number
  restDays: number
}>

export interface AnalysisFilters extends GoodsFilters {
  store?: ComStoreOption
  dimension: string
  days?: NumberRange
  hidesUnsold?: boolean
  hidesSoldOut?: boolean
}

const BY_SKU = '2'

const GOODS_NAME: Column<AnalysisRow> = { key: 'goodsName', text: '商品', sorts: true }

const SELLING: Column<AnalysisRow>[] = [
  GOODS_NAME,
  GOODS_NUMBER,
  { key: 'saleNumber', text: '销量', kind: 'quantity', sorts: true },
  { key: 'saleAmount', text: '销售额', kind: 'amount', sorts: true },
  { key: 'storeNumber', text: '库存', kind: 'quantity', sorts: true },
  {
    key: 'availableNumber',
    text: '可用库存',
    kind: 'number',
    sorts: true,
    fixed: () => !setting('woutOrWinStore'),
  },
  { key: 'supportSaleDays', text: '可销天数', kind: 'number', sorts: true },
]

const texts = ({ begin, end }: OpenPeriod = {}) => [dateFormat(begin), dateFormat(end)]
const moments = ({ begin, end }: OpenPeriod = {}) => [begin ?? '', end ?? '']

interface Tab {
  /** Under this name the device keeps period, store and dimension. */
  key: string
  path: string
  layoutKey: string
  columns: Column<AnalysisRow>[]
  right?: Right
  inCloud?: boolean
  offersDays?: boolean
  offersHiding?: boolean
  sums?: Report<AnalysisRow, AnalysisFilters>['sums']
}

/** One tab of the goods analysis. They share no condition. */
function analysisReport(tab: Tab) {
  // The cloud's lists take moments, and the others local time.
  const written = tab.inCloud ? moments : texts
  const times = (period: OpenPeriod) => {
    const [createTimeBegin, createTimeEnd] = written(period)
    return { createTimeBegin, createTimeEnd }
  }
  return defineReport<AnalysisRow, AnalysisFilters>({
    look: 'table',
    views: [
      {
        key: tab.key,
        text: '',
        path: tab.path,
        right: tab.right,
        columns: tab.columns,
        layoutKey: tab.layoutKey,
        search: GOODS_SEARCH,
        ...(!tab.inCloud && {
          picture: 'imgUrl',
          showPictures: (row, { filters }) => showRowPictures(row, filters.dimension === BY_SKU),
        }),
      },
    ],
    period: { steps: ['day', 'week', 'month', 'quarter', 'year', 'range'], usual: 'month' },
    times,
    usualFilters: () => ({ dimension: '1' }),
    fields: () => [
      dimensionFilter('1', BY_SKU),
      shopFilter('store'),
      ...goodsAndSupplierFields,
      !!tab.offersDays && {
        kind: 'range',
        key: 'days',
        label: '库存可销天数',
        places: 0,
        problem: '结束天数必须大于或等于开始天数',
      },
      !!tab.offersHiding && { kind: 'switch', key: 'hidesUnsold', label: '不显示无销量的商品' },
      !!tab.offersHiding && { kind: 'switch', key: 'hidesSoldOut', label: '不显示无库存的商品' },
    ],
    bar: ['dimension', 'store'],
    sends: 'json',
    directionIn: 'sort',
    inCloud: tab.inCloud,
    query({ filters, keyword, searchField }) {
      const [createStartTime, createEndTime] = written(filters.created)
      const [updateStartTime, updateEndTime] = written(filters.updated)
      return {
        createStartTime,
        createEndTime,
        updateStartTime,
        updateEndTime,
        blandId: filters.brand?.id ?? '',
        categoryIdList: filters.category?.ids.split(',') ?? [],
        isOnSale: filters.isOnSale,
        specs: filters.specs ?? '',
        remark: filters.remark ?? '',
        supplierId: filters.supplier?.id,
        isQueryByGoods: filters.dimension === BY_SKU,
        storeId: filters.store?.val,
        searchKey: `${searchField}.${keyword}`,
        ...(tab.offersDays && {
          supportSaleDaysStart: filters.days?.min ?? '',
          supportSaleDaysEnd: filters.days?.max ?? '',
        }),
        ...(tab.offersHiding && {
          isNotShowNoSaleNumber: !!filters.hidesUnsold,
          isNotShowNoStoreNumber: !!filters.hidesSoldOut,
        }),
      }
    },
    sums: tab.sums,
    remembers: { name: tab.key, keepsHandedPeriod: true },
    emptyText: '这段时间没有符合条件的商品',
  })
}

export const hotGoods = analysisReport({
  key: 'hotGoods',
  path: '/admin/inner/report/sale/queryHotSellGoodsList.ac',
  layoutKey: 'hotSellingGoodsTableHead',
  columns: SELLING,
  offersDays: true,
  offersHiding: true,
})

export const slowSelling = analysisReport({
  key: 'slowSellingPage',
  path: '/admin/inner/report/sale/queryPoorlySellGoodsList.ac',
  layoutKey: 'slowSellingGoodsTableHead',
  columns: SELLING,
  offersHiding: true,
})

export const relatedSales = analysisReport({
  key: 'relatedSales',
  path: '/report-zel/sale/queryGoodsRelationSaleReport.ac',
  layoutKey: 'relatedSalesTableHead',
  inCloud: true,
  right: 'relatedSalesAnalysisView',
  columns: [
    GOODS_NAME,
    { key: 'relatedGoodsName', text: '一起卖出的商品', width: 160, sorts: true },
    { key: 'relatedNumber', text: '同单次数', kind: 'number', sorts: true },
    { key: 'relatedRate', text: '关联率', kind: 'percent', sorts: true },
  ],
})

const REPLENISHED = '/report-zel/sale/queryClientReplenishReport'

export const customerBackOrder = analysisReport({
  key: 'customerBackOrder',
  path: `${REPLENISHED}.ac`,
  inCloud: true,
  layoutKey: 'customerBackOrderTableHead',
  right: 'clientReplenishAnalysisView',
  columns: [
    { key: 'clientName', text: '客户', sorts: true },
    { ...GOODS_NAME, width: 148 },
    { key: 'orderNumber', text: '购买次数', kind: 'number', sorts: true },
    { key: 'saleNumber', text: '购买数量', kind: 'number', width: 92, sorts: true },
    { key: 'cycleDays', text: '平均间隔(天)', kind: 'number', width: 104, sorts: true },
    { key: 'restDays', text: '距上次(天)', kind: 'number', width: 96, sorts: true },
    { key: 'lastTime', text: '上次购买', kind: 'day', sorts: true },
  ],
  sums: {
    path: `${REPLENISHED}Sum.ac`,
    figures: [
      { key: 'clientNumber', text: '客户数', kind: 'number' },
      { key: 'goodsNumber', text: '商品数', kind: 'number' },
      { key: 'saleNumber', text: '购买数量', kind: 'number' },
    ],
  },
})
