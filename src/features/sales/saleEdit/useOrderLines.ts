/*
 * Runs the list of lines in the sale editor: adding goods, sorting, and the commands on a single
 * line. Changes go through the shared store, and the displayed entries are computed from it.
 * Windows and loaders get a context with the current client, warehouse and order number. A change
 * of warehouse reloads batches and stock, as both depend on it.
 */
import { computed, onMounted, ref, watch } from 'vue'
import { showConfirm, useScreen, withSpinner } from '@/foundation/platform'
import { type GoodsContext, reloadStock } from '@/domain/lines/goodsDetails'
import { limitPriceToast } from '@/domain/lines/limitPriceToast'
import {
  editLineRemark,
  pickLineBatch,
  pickLineSerialNos,
} from '@/domain/lines/pickers/lineDetails'
import { openLineWindow } from '@/domain/lines/pickers/lineWindows'
import { isTaken } from '@/domain/lines/refusals'
import { sortGoods } from '@/domain/lines/rules/lineSort'
import type { GoodsEntry, OrderLine } from '@/domain/lines/rules/types'
import { useLineBatches } from '@/domain/lines/useLineBatches'
import { useLineSort } from '@/domain/lines/useLineSort'
import { useGoodsInput } from '@/domain/lines/useGoodsInput'
import { showMenu } from '@/foundation/widgets'
import { createLateCodes } from './lateCodes'
import type { EditedOrder } from './types'
import type { OrderClient } from './useOrderClient'
import type { OrderHeaderPart } from './useOrderHeader'

/** The list of lines, and the commands on one of them. */
export function useOrderLines(order: EditedOrder, client: OrderClient, heading: OrderHeaderPart) {
  const { opening, store, header, saved, sold, log } = order
  // A function rather than a fixed object, so each call sees the client, warehouse and order
  // number of that moment.
  const context = (): GoodsContext => ({
    partyId: client.saleClient.value.val,
    storehouseId: header.depotId,
    storehouseName: heading.depotName.value,
    ordersSn: saved.value?.ordersSn,
    logStep: log,
  })
  const host = () => ({ store, context: context() })

  const lateCodes = createLateCodes()
  const goods = useGoodsInput({ store, context, holdsBack: lateCodes.holdBack })

  const { reloadBatches, giveDefaultBatches } = useLineBatches({ store, context })

  // Other openings do not reload batches on mounting, only when the warehouse changes.
  onMounted(() => opening.isUnsaved && !sold && reloadBatches())
  watch(
    () => header.depotId,
    () => withSpinner(Promise.all([reloadBatches(), reloadStock(store, context)])),
  )

  const { sort, sortText, chooseSort } = useLineSort()
  const isPicking = ref(false)
  const { isOnTop } = useScreen()
  // Both conditions are needed: another window over the screen does not hold the list back, and
  // neither does a picker call still running once the screen is on top again.
  const isUnderPicker = computed(() => isPicking.value && !isOnTop.value)
  // Nobody sees the list under the picker, so it catches up only once that has closed.
  const entries = computed<readonly GoodsEntry[]>((shown) =>
    isUnderPicker.value && shown ? shown : sortGoods(store.entries, sort.value),
  )

  async function openPicker() {
    isPicking.value = true
    // Reset even when the picker fails; otherwise the list would stop updating whenever something
    // later covers the screen.
    await goods.openPicker().finally(() => (isPicking.value = false))
  }

  /** At 0 the row is gone, so one minus too many must not take the line's prices with it unasked. */
  async function setQuantity(line: OrderLine, quantity: number) {
    const buttons = ['取消', '删除'] as const
    // A quantity of 3 is set directly, while 0 or less asks first; declining leaves the line with
    // its former quantity.
    if (quantity > 0) isTaken(store.setQuantity(line, quantity))
    else if (await showConfirm(`从单据中删除“${line.name}”？`, { buttons })) remove(line)
  }

  const remove = (line: OrderLine) => isTaken(store.removeLine(line))

  async function openLine({ goodsSn }: OrderLine) {
    const { revision } = store
    await openLineWindow({ ...host(), goodsSn })
    // An unchanged revision means the window changed nothing, so no price notice is due. The entry
    // is looked up again after the window has closed and may be absent by then.
    if (store.revision !== revision) limitPriceToast(store, store.entryOf(goodsSn)?.unitList)
  }

  const openLineMenu = (tap: Event, line: OrderLine) =>
    showMenu(tap, [
      { text: '改价/单位', icon: 'edit', run: () => openLine(line) },
      store.policy.isSaleSetGift && {
        text: line.isGift ? '取消赠品' : '设为赠品',
        icon: 'gift-o',
        run: () => isTaken(store.setGoodsToGift(line, !line.isGift)),
      },
      line.quantity > 1 && {
        text: '拆分一行',
        icon: 'cluster-o',
        // Offered from above 1 only: a line of 2 can be split, a line of 1 cannot.
        run: () => isTaken(store.splitLine(line)),
      },
      { text: '备注', icon: 'comment-o', run: () => editLineRemark({ store, line }) },
      { text: '删除', icon: 'delete-o', danger: true, run: () => remove(line) },
    ])

  // `openPicker` must come after the spread, as it replaces the one from `goods` with the version
  // that tracks `isPicking`.
  return {
    ...goods,
    lateCodes,
    openPicker,
    isUnderPicker,
    entries,
    sortText,
    chooseSort,
    setQuantity,
    openLine,
    openLineMenu,
    giveDefaultBatches,
    chooseBatch: (line: OrderLine) => pickLineBatch({ ...host(), line }),
    chooseSerialNos: (line: OrderLine) => pickLineSerialNos({ ...host(), line }),
  }
}
