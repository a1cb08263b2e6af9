/*
 * Keeps the order in which the screen lists an order's goods, and saves it when asked. The chosen
 * sort acts on the loaded groups without changing them. saveSortOrder writes the places of the
 * single lines and remembers the answer for the next save; entering the screen resets both the
 * sort and that memory.
 */
import { computed } from 'vue'
import { clearLocalSortInfo } from '@/foundation/services/rememberedStates'
import { localStore } from '@/foundation/core/keyValueStore'
import { showChoice, useScreen } from '@/foundation/platform'
import { ORDER_OF_ENTRY, sortGoods } from '@/domain/lines/rules/lineSort'
import { useLineSort } from '@/domain/lines/useLineSort'
import { openHelpDocument } from '@/foundation/services/links/links'
import { updateSaleDtShowOrder } from '../orderApi'
import type { LinePlace } from '../orderTypes'
import { goodsGroupsOf } from '../rules/savedOrders'
import type { ShownOrder } from './useShownOrder'

const LEARN_MORE = 1

/** Answers whether the user has gone to read the help. */
async function introduceSortOnce(): Promise<boolean> {
  if (localStore.get('sortCode')) return false
  // Set before the dialog opens, so the introduction counts as seen however it is closed. The
  // stored object itself is what the check above finds, not its code.
  localStore.setJson('sortCode', { code: false })
  const buttons = ['了解更多', '确定']
  const choice = await showChoice('按照货号、名称排序商品，快速核对列表商品。', buttons, {
    title: '商品排序',
  })
  if (choice === LEARN_MORE) await openHelpDocument('HELP_SORT_IN_BILL')
  return choice === LEARN_MORE
}

/** The order's goods as the screen lists them. */
export function useGoodsOrder({ kind, detail }: ShownOrder) {
  const { sort, sortText, chooseSort } = useLineSort(kind)
  const ownGroups = computed(() => goodsGroupsOf(detail.data.value?.orderGood ?? []))
  const groups = computed(() => sortGoods(ownGroups.value, sort.value))

  /** What this entry has saved, which the loaded lines do not show. */
  let savedPlaces: LinePlace[] | undefined

  useScreen().onEnter(() => {
    sort.value = ORDER_OF_ENTRY
    savedPlaces = undefined
    clearLocalSortInfo()
  })

  // currentTarget is taken out at once because the browser clears it on the event after dispatch,
  // and the introduction is awaited first.
  async function showArrowAction({ currentTarget }: Event) {
    if (await introduceSortOnce()) return
    if (currentTarget instanceof Element) await chooseSort(currentTarget)
  }

  /** A receipt lists the lines in their saved order, so this comes before printing. It never fails. */
  async function saveSortOrder() {
    if (sort.value.property === 'detail' && !savedPlaces) return
    // Keys are made text on both sides, so an id matches whether it comes as a number or as text.
    const versions = new Map(
      savedPlaces?.map((place) => [String(place.id), place.optimisticLockVersion]),
    )
    // Numbering runs on across groups: a group of two units followed by one of a single unit gives
    // 1, 2 and 3.
    const places = groups.value
      .flatMap((group) => group.unitList)
      .map(({ id, optimisticLockVersion = 0 }, index) => ({
        id,
        showOrder: index + 1,
        optimisticLockVersion: versions.get(String(id)) ?? optimisticLockVersion,
      }))
    savedPlaces = (await updateSaleDtShowOrder(places)) ?? savedPlaces
  }

  return { groups, sortText, showArrowAction, saveSortOrder }
}

export type GoodsOrder = ReturnType<typeof useGoodsOrder>
