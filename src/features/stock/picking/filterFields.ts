/*
 * Builds the filter fields by which orders to pick are narrowed, in the order in which they are
 * listed. The caller passes in the status options, while the other fields are fixed here. The
 * helpers for scanning, route picking and joining names serve as callbacks of those fields, and
 * are exported along with the period presets and sale states.
 */
import { shopFilter, staffFilter, storehouseFilter } from '@/domain/company/pickers/filterFields'
import { ORDER_SOURCES, yesOrNoFilter } from '@/domain/documents/list/listFilters'
import { clientTagsFilter } from '@/features/clients/pickers/clientFields'
import { clientFilter } from '@/features/clients/pickers/clientFilter'
import { openSelectRouteModal } from '@/features/clients/pickers/routes'
import { scanCode } from '@/foundation/services'
import type { FilterField, Option, PeriodRules } from '@/foundation/widgets'
import type { OrderFilters } from './rules/queries'

export const scanText = () => scanCode({ failure: '扫描失败！' })

export const PICKING_PERIOD: PeriodRules = {
  presets: ['yesterday', 'today', 'thisWeek', 'last7Days', 'thisMonth', 'last30Days'],
  toTheMinute: true,
}

export const SALE_STATES = [
  { value: 1, text: '草稿' },
  { value: 2, text: '已出售' },
]

/**
 * Two routes named A and B read A、B, and an empty list gives an empty text.
 */
export const namesOf = (records: readonly { name: string }[]) =>
  records.map(({ name }) => name).join('、')

/**
 * Adding, editing and deleting are hidden, so that routes can be chosen here but not changed. With
 * none chosen yet, the picker starts from an empty list.
 */
export const pickRoutes = (chosen: OrderFilters['routes']) =>
  openSelectRouteModal(chosen ?? [], {
    hideConfig: { addBtn: true, deleteBtn: true, editBtn: true, hideStopRoute: true },
  })

/** What the pick list and the picking task both narrow their orders by. */
export const orderFilterFields = (statuses: Option<number>[]): FilterField<OrderFilters>[] => [
  { kind: 'chips', key: 'status', label: '单据状态', options: statuses },
  { kind: 'text', key: 'orderNo', label: '单号', scan: scanText },
  { kind: 'text', key: 'remarkKey', label: '备注', placeholder: '备注中的文字' },
  storehouseFilter('storehouse', { withStopped: true }),
  shopFilter('store'),
  { kind: 'picker', key: 'routes', label: '线路', pick: pickRoutes, text: namesOf },
  staffFilter('saler', '销售员'),
  staffFilter('handler', '制单人'),
  staffFilter('distributionUser', '配货员'),
  { kind: 'chips', key: 'orderSource', label: '单据来源', options: ORDER_SOURCES },
  yesOrNoFilter('printStatus', '打印状态', '已打印', '未打印'),
  clientTagsFilter('tags'),
  clientFilter('client'),
]
