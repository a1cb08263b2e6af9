import { shopFilter, staffFilter } from '@/domain/company/pickers/filterFields'
import { showsGoodsPictures } from '@/domain/documents/settings'
import { brandFilter, categoryFilter, oneGoodsFilter } from '@/domain/goods/pickers'
import { showGoodImage } from '@/domain/goods/showGoodImage'
import type { Opening, ReportView } from '@/domain/reporting/report'
import { beijingDays } from '@/domain/reporting/rules/times'
import { fromHere, toastShow } from '@/foundation/platform'
import { presetPeriod } from '@/foundation/widgets'
import { handedStore } from './filters/handedStore'
import { searchedText } from './filters/searchedText'
import { handedPeriod } from './timePeriods'
import type { StockReportParams, StockFilters } from './types'

// What the reports on documents share, and those on counts, transfers, store-outs and store-ins.

export const ANY_DAYS = {
  presets: ['today', 'yesterday', 'last7Days', 'last30Days', 'thisMonth', 'thisYear'],
  optional: true,
  openEnded: true,
  maxDays: Infinity,
  usual: () => presetPeriod('today'),
} as const

/** Cards over whole days, in dimensions that the user chooses from a sheet. */
export const IN_DIMENSIONS = {
  look: 'cards',
  viewsIn: 'sheet',
  sends: 'form',
  period: ANY_DAYS,
  times: beijingDays,
} as const

export type DimensionParts<Row, Filters> = Omit<
  ReportView<Row, Filters>,
  'key' | 'text' | 'path' | 'enter'
>

/** A dimension is a state of its own, which is also its key. It opens on the same query. */
export const dimension = <Row, Filters>(
  key: string,
  text: string,
  path: string,
  more: DimensionParts<Row, Filters>,
): ReportView<Row, Filters> => ({
  key,
  text,
  path,
  ...more,
  enter: ({ period, filters }) => fromHere().replaceByName(key, { period, filters }),
})

export const GOODS_FIELDS = [
  { ...searchedText('searchKey'), placeholder: '商品名称/货号/条码' },
  oneGoodsFilter('goods'),
  categoryFilter('category'),
  brandFilter('brand'),
] as const

/** Goods may be counted or sent by somebody of another shop. */
export const handlerField = staffFilter('handler', '制单人', { ofCompany: true })
export const storeField = shopFilter('store', { ofCompany: true })

export const stockQuery = (filters: StockFilters) => ({
  goodsSn: filters.goods?.goodsSn,
  searchKey: filters.searchKey,
  categoryId: filters.category?.ids,
  blandId: filters.brand?.id,
  handlerId: filters.handler?.val,
  storeId: filters.store?.val,
})

interface GoodsRow {
  goodsId?: number | null
  goodsSn?: string | null
  goodsName?: string | null
}

/** A row's goods as the filter of a more detailed dimension. */
export const narrowedTo = ({ goodsSn, goodsName }: GoodsRow): StockFilters =>
  goodsSn ? { goods: { goodsSn, name: goodsName ?? goodsSn } } : {}

/** The pictures of rows that stand for goods, where the company shows them in lists. */
export const withPictures = (refusal?: string) =>
  showsGoodsPictures()
    ? ({
        picture: 'imgUrl',
        showPictures: ({ goodsId }: GoodsRow) =>
          goodsId ? showGoodImage({ goodId: goodsId }) : refusal && toastShow(refusal),
      } as const)
    : {}

export function openingOf<Filters extends StockFilters>(
  view: string,
  { storeId, storeName, ...params }: StockReportParams<Filters>,
): Opening<Filters> {
  return {
    view,
    period: params.period ?? handedPeriod(params),
    filters: { ...handedStore(storeId, storeName), ...params.filters } as Partial<Filters>,
  }
}
