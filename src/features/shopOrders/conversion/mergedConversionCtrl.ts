/*
 * Lets the user tick orders in a list of buyers and turns the ticked ones into one sale order for
 * each buyer. The paged list is keyed by buyer, while the ticks are kept by order number over the
 * flattened orders of the loaded buyers. choosetransformType checks the selection and offers two
 * ways to convert, and merge then settles a delivery for each buyer before it sends anything. The
 * period from useSearchPeriod and the trimmed client name together form the list's query.
 */
import { computed, ref, watch } from 'vue'
import { failingWith, isRequestFailure } from '@/foundation/core/http'
import {
  defineWindow,
  showAlert,
  toastShow,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { showActions, usePagedList, useTicks } from '@/foundation/widgets'
import { getMembersWithOrders, type MemberOrders, mergeOrders } from '../conversionApi'
import type { TransInfo } from '../conversionTypes'
import { confirmRefunded, goOrder } from '../opening'
import { hasSeveralPlaces, mergeByMember, toTransInfo } from '../rules/conversion'
import type { MemberOrder, ShopOrder } from '../types'
import { useSearchPeriod } from './searchPeriod'

const openDeliveryChoice = defineWindow(() => import('./DeliveryChoice.vue'))
const openMergeResult = defineWindow(() => import('./MergeResult.vue'))

/** Asks where a sale goes whose orders go to several places. Nothing when that stays open. */
async function chooseDeliveries(orders: readonly MemberOrder[]): Promise<TransInfo[] | undefined> {
  const buyers = mergeByMember(orders)
  const undecided = buyers.filter(hasSeveralPlaces)
  const chosen =
    undecided.length > 0
      ? await openDeliveryChoice({ buyers: undecided })
      : new Map<number, string>()
  // Giving up the window stops the merge for all buyers, also those with a single place. If nobody
  // has several places, the empty map stands in and no window opens.
  if (!chosen) return undefined
  const transInfos: TransInfo[] = []
  for (const buyer of buyers) {
    const info = toTransInfo(buyer, chosen)
    // One buyer without a delivery ends it for all, so mergeOrders gets either the full set or
    // nothing.
    if (!info) {
      await showAlert(`${buyer.memberName}未选择客户地址`)
      return undefined
    }
    transInfos.push(info)
  }
  return transInfos
}

/** The ticked orders of each buyer become one sale order. */
export function useMergedConversion() {
  const screen = useScreen<'eventmenu.batchProcessOrderBase'>()
  const clientNameSearchKey = ref('')
  const search = useSearchPeriod()
  const list = usePagedList({
    query: () => {
      const { beginTime, endTime } = search.period.value
      return { clientName: clientNameSearchKey.value.trim(), beginTime, endTime }
    },
    load: (page, query) => getMembersWithOrders(page, query).catch(failingWith('获取客户列表失败')),
    key: ({ memberId }: MemberOrders) => memberId,
  })
  screen.onStale(['shopOrders', 'documents'], list.reload)

  const orders = computed(() => list.rows.value.flatMap(({ orderList }) => orderList))
  const ticks = useTicks({ rows: orders, key: ({ ordersSn }: ShopOrder) => ordersSn })
  // Rebuilds the ticks from the rows now loaded: an order that has gone loses its tick, and one
  // that stays is held as its fresh row.
  watch(orders, (shown) => ticks.set(shown.filter(ticks.has)))

  // every is true for an empty list, but getMembersWithOrders drops buyers without orders.
  const isMemberTicked = ({ orderList }: MemberOrders) => orderList.every(ticks.has)
  function toggleMember(member: MemberOrders) {
    const wasTicked = isMemberTicked(member)
    // Toggles only the orders in the state to be left. With one of three ticked, wasTicked is
    // false and the other two get ticked; with all three ticked, all three are cleared.
    member.orderList.filter((order) => ticks.has(order) === wasTicked).forEach(ticks.toggle)
  }

  const { saving, run } = useSave()

  async function merge(sells: boolean) {
    const made = await run(async (ticket) => {
      // Whose salesperson the sale takes must not hang on which order was ticked first.
      const transInfos = await chooseDeliveries(orders.value.filter(ticks.has))
      if (!transInfos) return undefined
      return withSpinner(mergeOrders(transInfos, sells, ticket)).catch((error: unknown) => {
        // A refusal says why, and a lost answer what to do next.
        const tellsMore =
          isRequestFailure(error) && ['refused', 'unknownOutcome'].includes(error.kind)
        if (tellsMore) throw error
        return failingWith('转单失败')(error)
      })
    })
    // An empty array is truthy, so a merge that lists no sales still opens the result; undefined
    // from an abandoned choice does not.
    if (made) await openMergeResult({ sales: made })
  }

  async function choosetransformType() {
    if (saving.value) return
    if (ticks.selected.value.length === 0) {
      return toastShow('请选择订单', { duration: 'short', position: 'center' })
    }
    if (!(await confirmRefunded(ticks.selected.value))) return
    await showActions([
      { text: '按客户合并转销售单', run: () => merge(false) },
      { text: '按客户合并转销售单并出售', run: () => merge(true) },
    ])
  }

  // Once for each visit, as the screen keeps this side while the other is shown.
  void showAlert('同一买家勾选的订单会合并为一张销售单；收货地址不同时，需要选择其中一个。', {
    title: '按客户合并转单',
    button: '知道了',
  })

  return {
    clientNameSearchKey,
    search,
    list,
    selection: ticks,
    saving,
    isMemberTicked,
    toggleMember,
    choosetransformType,
    open: (order: ShopOrder) => goOrder(order, 'brdBatchProcessOrderByClient'),
  }
}
