/*
 * Runs the client list screen: search, sorting, the menu, the actions on a row and the way to the
 * batch window. The search itself is shared with that window, while this screen owns the sort and
 * the ticks. Opening the batch window hands over the present keyword and filters with the same
 * tick map, so that work there goes on from what the user sees here.
 */
import { shallowRef } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { isStopped } from '@/foundation/core/numbers/flags'
import { nextSort } from '@/foundation/core/collections/sortChoice'
import { depositOrReceipt } from '../pickers/money'
import { balanceTexts } from '../rules/balance'
import { checkRight, defineWindow, go, keyboardHide, useScreen } from '@/foundation/platform'
import { industryRouter } from '@/foundation/session/industry/industryConfig'
import { createTicks, showActions, showMenu } from '@/foundation/widgets'
import { showClientItemSettings } from '@/domain/goods/pickers/clientItems'
import { openClaimPage } from '../memberCard/claimPage'
import { clientSaleEdit, contactActions, editClient } from '../quickActions'
import type { ClientSort } from '../rules/listQuery'
import { clientListQuery } from '../searchApi'
import type { ClientListRow } from '../types'
import { useClientSearch } from './useClientSearch'

const openBatchWindow = defineWindow(() => import('./ClientBatchWindow.vue'))

export const SORTS: { sidx: ClientSort['sidx']; text: string }[] = [
  { sidx: 'showOrder', text: '默认排序' },
  { sidx: 'clientName', text: '名称' },
  { sidx: 'balance', text: '欠款' },
  { sidx: 'lastBusinessTime', text: '最近购买' },
  { sidx: 'score', text: '积分' },
  { sidx: 'createTime', text: '创建时间' },
]

/**
 * A stopped client yields `false` in place of the sale entry, so no order can be started for her
 * from here. The receipt entry takes its wording from her balance.
 */
const showQuickActions = (client: ClientListRow) =>
  showActions(
    [
      { text: '修改信息', run: () => editClient(client) },
      {
        text: '交易历史',
        run: () =>
          go('eventmenu.saleReportDetail', { client: { val: client.id, text: client.clientName } }),
      },
      !isStopped(client) && { text: '销售开单', run: () => clientSaleEdit(client) },
      { text: balanceTexts(client.balance).receiptContent, run: () => depositOrReceipt(client) },
      ...contactActions(client),
    ],
    { title: client.clientName },
  )

const openDetail = ({ id, lastBusinessTime }: ClientListRow) =>
  go(AppContext.clientDetailState, { id, lastBusinessTime })

export function useClientList() {
  const screen = useScreen<'eventmenu.clientList'>()
  const { tag } = screen.params
  // A shallow ref notices only a new object, so a sort has to be replaced as a whole, as `sortBy`
  // does, and not changed in place.
  const sort = shallowRef<ClientSort>({ sidx: 'showOrder', sord: 'asc' })
  // A tag's clients are counted with the stopped ones.
  const ofTag = { filters: tag && { tags: [tag], enabled: 0 } }
  // The sort goes in as a function, so each query reads the one chosen last. Without a tag no
  // filters are handed over and the search keeps its defaults, among them `enabled: 1`, which a
  // tag's 0 replaces.
  const search = useClientSearch(clientListQuery, ofTag, () => sort.value)
  const { searchKey, filters, list } = search
  /** Kept here, so that the ticks outlast the closing of the batch window. */
  const ticked = createTicks<ClientListRow>()
  // Ticks live apart from the rows, so a reload alone would leave a deleted client ticked and her
  // id would go out with the next batch update.
  screen.onStale('deletedClient', (ids) => ids.forEach((id) => ticked.delete(id)))

  /** A pull drops the keyword. Trying a failed search again keeps it. */
  function pullToRefresh() {
    if (!list.failure.value) searchKey.value = ''
    keyboardHide()
    return list.refresh()
  }

  function openBatch() {
    // The sort is not passed on; the batch window queries without one.
    const start = { searchKey: searchKey.value, filters: filters.values.value }
    return (
      checkRight('clientView', { toast: '没有查看客户权限,请联系管理员处理' }) &&
      openBatchWindow({ start, ticked })
    )
  }

  const openMenu = (tap: Event) =>
    showMenu(tap, [
      { text: '批量操作', icon: 'passed', run: openBatch },
      { text: '扫码领会员卡', icon: 'vip-card-o', run: () => openClaimPage() },
      { text: '客户分类', icon: 'apps-o', run: showClientItemSettings },
      { text: '客户标签', icon: 'label-o', run: () => go('eventmenu.clientLabel') },
      { text: '积分设置', icon: 'points', run: () => go('eventmenu.clientPointList') },
      {
        text: '通讯录导入',
        icon: 'contact-o',
        run: () => go('eventmenu.pickFromContact', { type: 'client' }),
      },
    ])

  // The list keeps its own members except `refresh`, which must come after the spread to take the
  // place of the plain one.
  return {
    search,
    list: { ...list, refresh: pullToRefresh },
    sort,
    sortBy: (sidx: ClientSort['sidx']) => (sort.value = nextSort(sort.value, sidx)),
    openMenu,
    openDetail,
    showQuickActions,
    addClient: () => go(industryRouter.clientEdit),
  }
}
