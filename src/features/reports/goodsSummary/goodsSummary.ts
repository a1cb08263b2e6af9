/*
 * Builds the goods summary: cards with stock, sales and purchases of goods, whose taps lead to the
 * detail reports. `goodsSummary` has to know beforehand whether quantities are spelled out in
 * units, because the answer is fixed into the quantity columns when they are made. The period
 * opens on the days kept under `CONDITION`, or on today, and `periodChosen` hands new choices back
 * to that store. `query` puts the filters into form fields, while the period itself goes through
 * `times`.
 */
import { shallowRef } from 'vue'
import { shopFilter, storehouseFilter } from '@/domain/company/pickers/filterFields'
import type { ComStoreOption } from '@/domain/company/types'
import { brandFilter, categoryFilter } from '@/domain/goods/pickers'
import { inUnits } from '@/domain/goods/rules/stock/stockInUnits'
import type { FilterCategory, UnitRate } from '@/domain/goods/types/list'
import { type Column, defineReport } from '@/domain/reporting/report'
import { beijingDays } from '@/domain/reporting/rules/times'
import { supplierFilter } from '@/features/suppliers/pickers/suppliers'
import type { SupplierChoice } from '@/features/suppliers/types'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { setQuantityDecimal } from '@/foundation/core/numbers/decimal'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { joinFacts } from '@/foundation/core/text/texts'
import { transferGMTStringtoBJTime } from '@/foundation/core/time/dates'
import { go } from '@/foundation/platform'
import { type OpenPeriod, presetPeriod, showActions } from '@/foundation/widgets'
import { goodsState, orderDatesProblem, updatedProblem } from '../filters/goodsFilter'
import { searchedText } from '../filters/searchedText'
import { keepChosenDays, lastDays } from '../lastDays'
import { ANY_DAYS, narrowedTo } from '../stockReports'
import type { Named } from '../types'

export type SummaryRow = Sent<{
  goodsId: number
  goodsSn: string
  goodsName: string
  specs: string
  purchaseNumber: number
  purchaseActualInNumber: number
  saleNumber: number
  currentStoreNumber: number
  availableNumber: number
  unitInfoList: UnitRate[]
}>

export interface SummaryFilters {
  searchKey?: string
  category?: FilterCategory | null
  brand?: Named | null
  supplier?: SupplierChoice
  isOnSale?: 0 | 1
  updated?: OpenPeriod
  store?: ComStoreOption
  storehouse?: Named
}

/**
 * Reading and keeping the days both use this key; with two different keys the chosen days would
 * not come back.
 */
const CONDITION = 'goodsSummaryQueryCondition'

const FIELDS = [
  { ...searchedText('searchKey'), placeholder: '商品名称/货号/条码' },
  categoryFilter('category'),
  brandFilter('brand'),
  supplierFilter('supplier'),
  goodsState,
  {
    kind: 'period',
    key: 'updated',
    label: '商品更新时间',
    openEnded: true,
    presets: [],
    // A start without an end is refused here, before the general check. An end without a start
    // goes on to `updatedProblem`.
    check: (updated: OpenPeriod) =>
      updated.begin && !updated.end ? '商品更新时间结束日期不可为空' : updatedProblem(updated),
  },
  shopFilter('store', { ofCompany: true }),
  storehouseFilter('storehouse', { withStopped: true }),
] as const

const CONTENTS = [
  { value: 'goodsName', text: '商品名称' },
  { value: 'goodsSn', text: '货号' },
  { value: 'specs', text: '规格型号' },
] as const

/** One always stays. What is added comes last. */
export function toggled<Key>(chosen: readonly Key[], key: Key): readonly Key[] {
  // The order of choosing is the order of showing: ['goodsName'] with 'specs' gives ['goodsName',
  // 'specs']. Taking 'goodsName' away then leaves ['specs'], and a tap on that last one returns
  // the same list unchanged.
  if (!chosen.includes(key)) return [...chosen, key]
  return chosen.length > 1 ? chosen.filter((one) => one !== key) : chosen
}

function nameColumn(): Column<SummaryRow> {
  // Made anew with each call, so the choice belongs to one built report and starts with the name
  // alone.
  const chosen = shallowRef<readonly (typeof CONTENTS)[number]['value'][]>(['goodsName'])
  return {
    key: 'goodsName',
    text: '商品',
    sorts: true,
    orders: [
      { value: 'goodsName', text: '按名称' },
      { value: 'goodsSn', text: '按货号' },
    ],
    contents: {
      options: CONTENTS,
      chosen: () => chosen.value,
      text: (row) => joinFacts(...chosen.value.map((key) => row[key])),
      toggle(key) {
        // The key that comes in is looked up among the options, which gives it the narrow type and
        // lets an unknown key change nothing.
        const option = CONTENTS.find(({ value }) => value === key)
        // The ref is shallow: it notices a new list, not a change inside the old one, so `toggled`
        // must go on returning new arrays.
        if (option) chosen.value = toggled(chosen.value, option.value)
      },
    },
  }
}

/**
 * Picks the row's keys that end in 'Number', so a quantity column cannot be made for a text such
 * as `goodsSn`. A new figure must keep that ending to be accepted.
 */
type Figure = Extract<keyof SummaryRow, `${string}Number`>

const quantityColumn =
  (convertsUnits: boolean) =>
  (key: Figure, text: string): Column<SummaryRow> => ({
    key,
    text,
    kind: 'quantity',
    sorts: true,
    named: true,
    width: 104,
    // The column's own key picks its figure out of the row, so one function serves all the
    // quantity columns. A quantity of 0 passes the null check and is shown.
    show({ [key]: number, unitInfoList }) {
      if (number == null) return ''
      if (!convertsUnits || !unitInfoList?.length) return String(setQuantityDecimal(number))
      // Name and rate are given as '' and 1 for units that come without them, so that `inUnits`
      // has both to work with.
      const units = unitInfoList.map((unit) => filled<UnitRate>({ unitName: '', rate: 1 }, unit))
      return inUnits(number, units, ServerConfig.quantityPrecision)
    },
  })

/** The reports open on the period that is shown here, also where that is all time. */
function showReports(row: SummaryRow, period: OpenPeriod) {
  const { goodsId, goodsSn, goodsName } = row
  // Without a goods number this is false, and so are the two entries below that start with it. The
  // reports are found by that number, while the stock screen needs just the id.
  const lines = !!goodsSn && { goodsSn, period }
  return showActions(
    [
      lines && {
        text: '查看销售明细',
        right: 'saleReportView',
        // As a search text alone, a short number also finds other goods.
        run: () => go('eventmenu.saleReportDetail', { ...lines, filters: narrowedTo(row) }),
      },
      lines && {
        text: '查看采购明细',
        right: 'purchaseReportView',
        run: () => go('eventmenu.purchaseReportDetail', lines),
      },
      !!goodsId && {
        text: '查看库存明细',
        run: () => go('eventmenu.goodScanMain', { code: goodsId }),
      },
    ],
    { title: `${goodsName ?? ''}${goodsSn ? `(${goodsSn})` : ''}` },
  )
}

/** What was bought and sold of each goods item, and what is there. */
export function goodsSummary(convertsUnits: boolean) {
  // Binds the unit setting once for the columns below. A change of the setting takes effect only
  // when the report is built again.
  const quantity = quantityColumn(convertsUnits)
  return defineReport<SummaryRow, SummaryFilters>({
    look: 'cards',
    keeps: { look: 'goodsSummaryReportCurrentViewType', order: 'goodsSummaryReportSortInfo' },
    views: [
      {
        key: 'goods',
        text: '商品汇总',
        path: '/admin/inner/report/goodsSummary/goodsSummaryListJSON.ac',
        columns: [
          nameColumn(),
          { key: 'goodsSn', text: '货号' },
          quantity('currentStoreNumber', '库存'),
          quantity('availableNumber', '可用'),
          quantity('saleNumber', '销售'),
          quantity('purchaseNumber', '采购'),
          quantity('purchaseActualInNumber', '实际入库'),
        ],
        open: (row, { period }) => showReports(row, period),
      },
    ],
    period: {
      presets: ANY_DAYS.presets,
      optional: true,
      check: orderDatesProblem,
      // Read at the time of the call, so days that were kept in the meantime count. The fallback
      // to today applies when `lastDays` gives undefined; an empty period, which stands for all
      // time, would be used as it is.
      usual: () => lastDays(CONDITION) ?? presetPeriod('today'),
    },
    periodChosen: keepChosenDays(CONDITION),
    times: beijingDays,
    usualFilters: () => ({}),
    fields: () => FIELDS,
    movedBy: ['goods'],
    sends: 'form',
    // The category ids stay the single text in which the filter holds them, as this request is a
    // form and not JSON.
    query: ({ filters }) => ({
      searchKey: filters.searchKey,
      categoryId: filters.category?.ids,
      blandId: filters.brand?.id,
      supplierId: filters.supplier?.id,
      isOnSale: filters.isOnSale,
      updateTimeBegin: transferGMTStringtoBJTime(filters.updated?.begin),
      updateTimeEnd: transferGMTStringtoBJTime(filters.updated?.end),
      storeId: filters.store?.val,
      storeHouseId: filters.storehouse?.id,
    }),
    emptyText: '没有符合条件的商品',
  })
}
