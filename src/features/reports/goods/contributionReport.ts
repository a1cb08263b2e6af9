/*
 * Describes a table of profit figures per goods item or per SKU, as settings and small functions
 * handed to `defineReport`. The chosen `dimension` steers it twice: `query` sends it as a number,
 * and `showPictures` compares it with `BY_SKU`. The columns on cost and profit depend on
 * `seesCosts`, while sales amount and quantity do not. Search field, keyword and filters all meet
 * in `query`, which builds the body of the request.
 */
import { shopFilter } from '@/domain/company/pickers/filterFields'
import type { ComStoreOption } from '@/domain/company/types'
import { parseSkuProperty, specText } from '@/domain/goods/rules/skuName'
import { defineReport } from '@/domain/reporting/report'
import { milliseconds } from '@/domain/reporting/rules/times'
import type { Sent } from '@/foundation/core/http/sent'
import {
  dimensionFilter,
  GOODS_SEARCH,
  goodsAndSupplierFields,
  type GoodsFilters,
  showRowPictures,
} from '../filters/goodsFilter'
import { GOODS_NUMBER } from '../goodsNumber'
import { seesCosts } from '../seesCosts'

type ContributionRow = Sent<{
  goodsId: number
  spuId: number
  skuEnable: number
  /** The spec values of a row that stands for one SKU, as JSON text. */
  skuProperty: string
  goodsName: string
  /** The goods' number. */
  sn: string
  imgUrl: string
  quantity: number
  trueAmount: number
  cost: number
  grossProfit: number
  grossProfitRate: number
  contributionRate: number
}>

interface ContributionFilters extends GoodsFilters {
  store?: ComStoreOption
  dimension: string
}

/**
 * The filter holds the dimension as text, so comparisons need '1' and not 1; `query` makes the
 * number of it.
 */
const BY_SKU = '1'

/**
 * Search fields whose name in the request differs from their own. With `all`, the keyword 'cup'
 * goes out as `goodsSearchKey`; a field that is not listed here is sent under its own name.
 */
const SEARCHED: Record<string, string> = { all: 'goodsSearchKey', skuProperty: 'specsKey' }

/** Whether the name came with the specs or without. */
function nameWithSpecs({ goodsName, skuProperty }: ContributionRow): string {
  const specs = specText(parseSkuProperty(skuProperty))
  const name = goodsName ?? ''
  // Only the end of the name is compared: 'Shirt Red' with the specs 'Red' stays as it is, and
  // 'Shirt' becomes 'Shirt Red'.
  return !specs || name.endsWith(specs) ? name : `${name} ${specs}`
}

/** What each goods item adds to the profit. */
export const contributionReport = defineReport<ContributionRow, ContributionFilters>({
  look: 'table',
  views: [
    {
      key: 'contribution',
      text: '',
      layoutKey: 'profitContributionTableHeader',
      path: '/admin/inner/report/profit/getProfitContributionReport.ac',
      search: GOODS_SEARCH,
      picture: 'imgUrl',
      showPictures: (row, { filters }) => showRowPictures(row, filters.dimension === BY_SKU),
      columns: [
        { key: 'goodsName', text: '商品', sorts: true, show: nameWithSpecs },
        { key: 'grossProfit', text: '毛利', kind: 'amount', sorts: true, available: seesCosts },
        {
          key: 'contributionRate',
          text: '利润贡献率',
          kind: 'percent',
          width: 104,
          sorts: true,
          available: seesCosts,
        },
        {
          key: 'grossProfitRate',
          text: '毛利率',
          kind: 'percent',
          sorts: true,
          available: seesCosts,
        },
        { key: 'trueAmount', text: '销售额', kind: 'amount', sorts: true },
        { key: 'cost', text: '成本', kind: 'amount', sorts: true, available: seesCosts },
        { key: 'quantity', text: '销量', kind: 'number', sorts: true },
        GOODS_NUMBER,
      ],
    },
  ],
  period: { steps: ['day', 'week', 'month', 'quarter', 'year', 'range'], usual: 'month' },
  times: milliseconds,
  // This has to be one of the two values that `dimensionFilter` is given below.
  usualFilters: () => ({ dimension: '2' }),
  fields: () => [dimensionFilter('2', BY_SKU), shopFilter('store'), ...goodsAndSupplierFields],
  bar: ['dimension', 'store'],
  sends: 'json',
  // Category ids are held as one text, so '3,8' becomes ['3', '8'], and no category becomes an
  // empty list. Fields with a fallback of '' are sent even when nothing is chosen; store, sale
  // state and supplier are then undefined, which JSON leaves out.
  query: ({ filters, keyword, searchField }) => ({
    dimensions: Number(filters.dimension),
    storeId: filters.store?.val,
    [SEARCHED[searchField] ?? searchField]: keyword,
    categoryIds: filters.category?.ids.split(',') ?? [],
    blandId: filters.brand?.id ?? '',
    isOnSale: filters.isOnSale,
    specs: filters.specs ?? '',
    goodsRemark: filters.remark ?? '',
    supplierId: filters.supplier?.id,
    goodsCreateTimeBegin: filters.created?.begin ?? '',
    goodsCreateTimeEnd: filters.created?.end ?? '',
    goodsUpdateTimeBegin: filters.updated?.begin ?? '',
    goodsUpdateTimeEnd: filters.updated?.end ?? '',
  }),
  remembers: { name: 'profitContributionSearchBase', dates: true },
  emptyText: '这段时间没有销售',
})
