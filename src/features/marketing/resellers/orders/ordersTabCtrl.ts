/*
 * Builds the state behind a paged list of shop orders. An order number, a period and a set of
 * filters are merged into one query, which getOrderList receives along with the page number.
 * Picked people stay whole objects in the filters, so that their names can be shown, and shrink to
 * ids only when the query is built. The list is reloaded when the platform reports commissions or
 * documents as stale.
 */
import { ref } from 'vue'
import { staffFilter } from '@/domain/company/pickers/filterFields'
import type { Saler } from '@/domain/company/types'
import { pickClient } from '@/features/clients/pickers/clients'
import type { ClientChoice } from '@/features/clients/types'
import { useScreen } from '@/foundation/platform'
import { type Period, presetPeriod, useFilters, usePagedList } from '@/foundation/widgets'
import { getOrderList } from '../api'

interface OrderFilters {
  orderStatus: string
  transferRoleType?: string
  goodsSearchKey: string
  clientSearchKey: string
  distributionClientSearchKey: string
  saler?: Saler
  clientItem?: ClientChoice
}

const STATUSES = [
  { value: '', text: '全部' },
  { value: 'orderToPay', text: '待付款' },
  { value: 'orderToConfirm', text: '待收货' },
  { value: 'orderCompleted', text: '已完成' },
]
const TRANSFERS = [
  { value: 'none', text: '未转账' },
  { value: 'company', text: '已转账' },
]

/** The shop orders that owe somebody a commission. */
export function useResellerOrders() {
  const orderSn = ref('')
  const period = ref<Period>(presetPeriod('last90Days'))
  // The first function gives the starting values. What it leaves out, such as saler and
  // transferRoleType, starts undefined.
  const filters = useFilters<OrderFilters>(
    () => ({
      orderStatus: '',
      goodsSearchKey: '',
      clientSearchKey: '',
      distributionClientSearchKey: '',
    }),
    () => [
      { kind: 'chips', key: 'orderStatus', label: '订单状态', options: STATUSES },
      { kind: 'chips', key: 'transferRoleType', label: '佣金', options: TRANSFERS },
      { kind: 'text', key: 'distributionClientSearchKey', label: '分销客户' },
      { kind: 'text', key: 'clientSearchKey', label: '买家' },
      { kind: 'text', key: 'goodsSearchKey', label: '商品', placeholder: '名称/货号' },
      staffFilter('saler', '销售员'),
      {
        kind: 'picker',
        key: 'clientItem',
        label: '客户',
        pick: () => pickClient(),
        text: ({ text }) => text,
      },
    ],
  )

  const list = usePagedList({
    query: () => {
      // The two picked objects are split off so that they do not travel with the request; words
      // keeps the other filters under their own keys.
      const { saler, clientItem, ...words } = filters.values.value
      // With a saler whose val is 7 and no client, this gives salerId 7 and clientId undefined.
      // Without a saler, salerId is an empty string.
      const ids = { salerId: saler?.val ?? ('' as const), clientId: clientItem?.val }
      return { ...words, ...ids, orderSn: orderSn.value, period: period.value }
    },
    load: (page, query) => getOrderList(query, page),
    key: ({ orderId }) => orderId,
  })
  useScreen().onStale(['commissions', 'documents'], list.reload)

  return { orderSn, period, filters, list }
}
