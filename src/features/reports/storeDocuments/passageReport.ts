/*
 * Builds the report on store-outs or store-ins from one `Door`, which supplies the words, row
 * keys, states and paths in which the two differ. Three views share one set of filters and one
 * query: single lines, sums by goods, and sums by the other party. A tap on a sum opens the line
 * view for the same period, with the filters narrowed to that row; a tap on a line opens its
 * document. The starting period comes from the days kept under the door's condition, else it is
 * today.
 */
import { staffFilter, storehouseFilter } from '@/domain/company/pickers/filterFields'
import { unitFilter } from '@/domain/goods/pickers'
import { type Column, defineReport, type ReportView } from '@/domain/reporting/report'
import { utcDays } from '@/domain/reporting/rules/times'
import { go, goByName, toastShow } from '@/foundation/platform'
import { presetPeriod } from '@/foundation/widgets'
import { keepChosenDays, keepDays, lastDays } from '../lastDays'
import {
  ANY_DAYS,
  dimension,
  type DimensionParts,
  GOODS_FIELDS,
  IN_DIMENSIONS,
  narrowedTo,
  stockQuery,
  withPictures,
} from '../stockReports'
import type { Door } from './doors'
import { type PassageFilters, BUSINESS_TYPE, PASSAGE_STATUS, type PassageRow } from './types'

type View = ReportView<PassageRow, PassageFilters>

/**
 * The pair in `business` is read by position: the text for sales first, then the one for
 * purchases. The two staff fields depend on the key of the door's party field, so a door whose
 * party is a supplier offers neither.
 */
const fieldsOf = ({ word, partyField, business: [ofSales, ofPurchases] }: Door) =>
  [
    {
      kind: 'chips',
      key: 'status',
      label: '状态',
      options: [
        { value: PASSAGE_STATUS.all, text: '全部状态' },
        { value: PASSAGE_STATUS.pending, text: `待${word}` },
        { value: PASSAGE_STATUS.done, text: `已${word}` },
      ],
    },
    {
      kind: 'chips',
      key: 'orderType',
      label: '业务类型',
      options: [
        { value: BUSINESS_TYPE.all, text: '全部单据' },
        { value: BUSINESS_TYPE.sale, text: ofSales },
        { value: BUSINESS_TYPE.purchase, text: ofPurchases },
        { value: BUSINESS_TYPE.transfer, text: '调拨单' },
      ],
    },
    partyField,
    ...GOODS_FIELDS,
    unitFilter('unit'),
    storehouseFilter('storehouse', { withStopped: true }),
    ...(partyField.key === 'client'
      ? ([staffFilter('handler', '制单人'), staffFilter('distributionUser', '配货员')] as const)
      : []),
    { kind: 'text', key: 'orderNo', label: '单据编号' },
    { kind: 'text', key: 'remark', label: '备注' },
  ] as const

const name = (key: keyof PassageRow, text: string): Column<PassageRow> => ({
  key,
  text,
  sorts: true,
})

/** A pending document opens where it can be completed. */
function openDocument({ word, states }: Door, { orderNo, status }: PassageRow) {
  if (!orderNo) return toastShow('不存在的单据号！')
  // A row's status is the displayed text, not a code of `PASSAGE_STATUS`, so it is compared with
  // the same words the status chips show. If the wording changes in one place only, lines stop
  // opening. Any other status opens nothing.
  if (status === `待${word}`) return goByName(states.editor, { orderNo })
  return status === `已${word}` ? goByName(states.document, { orderNo }) : undefined
}

function viewsOf(door: Door): View[] {
  const { word, states, done, pending } = door
  /** A line either waits or has passed the door, and its quantity stands as it came. */
  const ofLine: Column<PassageRow> = {
    key: pending,
    text: '数量',
    kind: 'number',
    sorts: true,
    // What still waits goes first, and what is done stands in when nothing waits. Pending 5 shows
    // 5; pending 0 with done 8 shows 8; pending 0 without a done number shows 0; with neither, the
    // number stays empty.
    show: (row) => `${row.status ?? ''} ${row[pending] || (row[done] ?? row[pending] ?? '')}`,
  }
  /** Goods have texts in their units. */
  const inUnits = (key: typeof done | typeof pending, text: string): Column<PassageRow> => ({
    key,
    text,
    sorts: true,
    // The text is read from a second field named after the key: `outNumber` sorts the column,
    // `outNumberAndUnit` fills it. Where that text is empty or missing, the label goes too, so no
    // bare label is left.
    show: (row) => (row[`${key}AndUnit`] ? `${text} ${row[`${key}AndUnit`]}` : ''),
  })
  const opposite = name('oppositeName', door.party)
  // The path is put together from the door's list and the dimension's part, so 'GroupByGood' asks
  // for the door's list followed by `GroupByGoodListJSON.ac`.
  const view = (
    key: 'detail' | 'goods' | 'opposite',
    text: string,
    list: string,
    more: DimensionParts<PassageRow, PassageFilters>,
  ) => dimension(states[key], text, `${door.list}${list}ListJSON.ac`, more)
  return [
    view('detail', `${word}明细`, 'Detail', {
      columns: [
        name('goodsName', '商品'),
        opposite,
        name('orderNo', '单号'),
        { ...name('businessTime', '业务时间'), kind: 'time' },
        ofLine,
      ],
      open: (row) => openDocument(door, row),
      ...withPictures(),
    }),
    view('goods', '按商品汇总', 'GroupByGood', {
      columns: [
        name('goodsName', '商品'),
        name('goodsSn', '货号'),
        inUnits(pending, `待${word}`),
        inUnits(done, `已${word}`),
      ],
      // What the row gives is spread last, so it wins over goods chosen before, while status,
      // order type and the other filters carry over.
      open: (row, { period, filters }) =>
        go(states.detail, { period, filters: { ...filters, ...narrowedTo(row) } }),
      ...withPictures(),
    }),
    view('opposite', `按${door.party}汇总`, 'GroupByOpposite', {
      columns: [
        // Here, and not on a single line, no name means the transfers.
        { ...opposite, show: (row) => row.oppositeName || '调拨单' },
        { key: pending, text: `待${word}`, kind: 'quantity', sorts: true },
        { key: done, text: `已${word}`, kind: 'quantity', sorts: true },
      ],
      open(row, { period, filters }) {
        keepDays(door.condition, period)
        // Transfers have no party to filter by, so their row narrows by order type instead, and
        // replaces an order type chosen in the bar.
        const party = row.oppositeName ? door.ofParty(row) : { orderType: BUSINESS_TYPE.transfer }
        // If `ofParty` gives nothing to narrow by, nothing opens; going on would show the lines of
        // all parties under one party's name.
        return party && go(states.detail, { period, filters: { ...filters, ...party } })
      },
    }),
  ]
}

/** What the warehouses have handed over or taken in, and what still waits at their doors. */
export const passageReport = (door: Door) =>
  defineReport<PassageRow, PassageFilters>({
    ...IN_DIMENSIONS,
    views: viewsOf(door),
    period: { ...ANY_DAYS, usual: () => lastDays(door.condition) ?? presetPeriod('today') },
    periodChosen: keepChosenDays(door.condition),
    // Both are required in `PassageFilters`, so a fresh report has to set them. Their empty texts
    // leave status and order type open.
    usualFilters: () => ({ status: PASSAGE_STATUS.all, orderType: BUSINESS_TYPE.all }),
    fields: () => fieldsOf(door),
    bar: ['status', 'orderType'],
    barIfSet: ['goods', 'client', 'supplier'],
    query: ({ filters }) => ({
      ...stockQuery(filters),
      status: filters.status,
      orderType: filters.orderType,
      clientId: filters.client?.val,
      supplierId: filters.supplier?.id,
      storeHouseId: filters.storehouse?.id,
      distributionUserId: filters.distributionUser?.val,
      unitId: filters.unit?.id,
      orderNo: filters.orderNo,
      remark: filters.remark,
    }),
    sums: {
      path: `${door.list}DetailListSum.ac`,
      times: utcDays,
      figures: [
        { key: door.sums.pending, text: `待${door.word}`, kind: 'quantity' },
        { key: door.sums.done, text: `已${door.word}`, kind: 'quantity' },
        { key: 'oppositeNumber', text: `待${door.word}${door.party}`, kind: 'number' },
        door.amount,
      ],
    },
    emptyText: `这段时间没有${door.word}`,
  })
