/*
 * Runs the editor of an assembly order: a header and two sides of lines, kit and component, that
 * are saved, completed or deleted together. Both sides read the warehouse from the shared header,
 * and a change of it drops their stock figures and asks for new ones. A save reads the missing
 * costs, builds the lines from both sides, asks its questions and sends; once that succeeds, the
 * screen can be left unasked. `draft` decides whether a save goes to a known order or makes a new
 * one.
 */
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { setting } from '@/domain/company/settings'
import { confirmCompareDatesByParts } from '@/domain/documents/editor/checks'
import { sendOrAsNew } from '@/domain/documents/editor/lostDraft'
import { useHeading } from '@/domain/documents/editor/useHeading'
import { useSaveOnce } from '@/domain/documents/editor/useSaveOnce'
import { markBooksStale } from '@/domain/documents/staleMarks'
import { getGoodsListStoredCount } from '@/domain/lines/goodsDetails'
import { isRefused, type SaveTicket, unlessFailed } from '@/foundation/core/http'
import { createStepLog } from '@/foundation/core/log'
import {
  confirmLeaving,
  markStale,
  showAlert,
  showConfirm,
  toastShow,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { toldInPlace } from '@/foundation/platform/toast'
import { isStillScanning } from '../../lines/isStillScanning'
import { assembledCost, linesToSend, sidesOf, TYPE_TEXTS } from '../../rules/assembly'
import { deleteAssemblyOrders, getAssemblyOrder, saveAssemblyOrder } from '../api'
import { ASSEMBLY_TYPE } from '../types'
import type { AssemblyOpening } from './opening'
import { type EditedSide, useSide } from './useSide'

const NO_DEPOT = '无有效仓库，请检查所属门店是有分配仓库'

export function useAssemblyEditor(opening: AssemblyOpening) {
  const { beforeLeave, back, replace } = useScreen()
  const draft = shallowRef(opening.draft)
  const header = reactive(opening.header)
  const heading = useHeading({
    kind: { texts: { noDepot: NO_DEPOT } },
    opening,
    store: [opening.kit.store, opening.component.store],
    header,
    log: createStepLog('assembly_edit'),
  })

  // A function, so that the sides see the warehouse as it is at each call and not as it was at
  // opening.
  const context = () => ({ partyId: 0, storehouseId: header.depotId })
  // A gun's codes go to the side that is made last.
  const sides = {
    kit: useSide('kit', opening.kit, context),
    component: useSide('component', opening.component, context),
  }

  // An assembled kit costs what its components cost, so its own unit cost is overridden in
  // `parts`. For the other type, the kit keeps the cost that its side holds.
  const isKitCostDerived = computed(() => header.ordersType === ASSEMBLY_TYPE.assemble)
  const parts = computed(() => {
    const component = sides.component.parts.value
    const kit = sides.kit.parts.value.map((part) =>
      isKitCostDerived.value
        ? { ...part, unitCost: assembledCost(component, part.quantity) }
        : part,
    )
    return { kit, component }
  })

  async function refreshStoreInfo() {
    const { depotId } = header
    const goodsSns = [...parts.value.kit, ...parts.value.component].map(({ goodsSn }) => goodsSn)
    if (!depotId || goodsSns.length === 0) return
    const counts = await withSpinner(getGoodsListStoredCount(depotId, goodsSns))
    // The warehouse was changed during the request. These counts belong to the former one, and the
    // watcher below has already asked for the new one's.
    if (depotId !== header.depotId) return
    for (const side of Object.values(sides)) side.refreshStock(counts)
  }
  watch(
    () => header.depotId,
    () => {
      // The former warehouse's figures go before the new ones are asked for, so they do not stand
      // in for them if the request is slow or fails.
      for (const { store } of Object.values(sides)) store.forgetStock(store.entries)
      return refreshStoreInfo()
    },
  )

  async function confirmStock() {
    await refreshStoreInfo()
    // Only the first side that `sidesOf` gives for this type is checked, as the one whose goods
    // are taken.
    const [taken] = sidesOf(header.ordersType)
    // Stock that is undefined counts as endless and so is never short. A line of 5 is short
    // against 3, but not against 5.
    const isShort = sides[taken].store.entries.some(
      ({ unitList: [line], number = Infinity }) => (line?.quantity ?? 0) > number,
    )
    return !isShort || showConfirm('商品库存不足，是否继续?', { buttons: ['取消', '继续保存'] })
  }

  // Holds only what the user can enter or what was saved. Costs read from the warehouse are left
  // out, or their late arrival would look like an edit.
  const snapshot = () => JSON.stringify([header, sides.kit.entered(), sides.component.entered()])
  // Must be taken here, before any edit, as it is what later snapshots are compared with.
  const asOpened = snapshot()
  let isOver = false
  beforeLeave(async () => {
    const hasGoods = parts.value.kit.length + parts.value.component.length > 0
    // A draft may be left unasked while it is unchanged, a new order while it has no goods.
    if (isOver || (draft.value ? snapshot() === asOpened : !hasGoods)) return true
    return confirmLeaving('单据还没有保存，确认要退出开单？')
  })

  const sentDraft = ({ ordersSn }: { ordersSn: string }) => ({
    name: `草稿 ${ordersSn}`,
    getState: async () => (await getAssemblyOrder(ordersSn)).order.status,
    staysOne: snapshot() === asOpened,
    // Without a draft, `send` passes neither number nor lock version, so the same call then makes
    // a new order.
    forget: () => (draft.value = undefined),
  })

  async function saveOrder(isDraft: boolean, ticket: SaveTicket) {
    const { depotId, ordersType } = header
    // Comes before the lines are built, since a part without a typed cost or a purchase price
    // falls back on what is read here.
    await withSpinner(Promise.all(Object.values(sides).map((side) => side.readCosts())))
    const lines = linesToSend(parts.value.kit, parts.value.component)
    // A string in place of lines is the reason why they cannot be sent.
    if (typeof lines === 'string') return void (await showAlert(lines))
    if (!depotId) {
      return void (await showAlert(opening.lists.allDept.length > 0 ? '请选择仓库' : NO_DEPOT))
    }
    const asksDate = setting('autoRefreshDateSwitch')
    if (asksDate && !(await confirmCompareDatesByParts({ header })({ isDraft }))) return undefined
    // An attempt whose answer was lost may have taken the stock already.
    if (!ticket.pendingKey && !(await confirmStock())) return undefined

    // Reads `draft` at each call and not once, so that a second call after `forget` goes out as
    // new. `followsClock` is taken out because it matters to the editor alone.
    const send = () => {
      const { ordersSn, optimisticLockVersion } = draft.value ?? {}
      const { followsClock, ...sent } = header
      const order = { ...sent, depotId, ordersSn, optimisticLockVersion, ...lines }
      const request = saveAssemblyOrder(isDraft ? 'insert' : 'confirm', order, ticket)
      // Marks the books on failure too: an order whose answer was lost may have been booked all
      // the same.
      return withSpinner(request).finally(markBooksStale)
    }
    let ordersSn: Awaited<ReturnType<typeof send>>
    try {
      ordersSn = await sendOrAsNew(send, draft.value && sentDraft(draft.value))
    } catch (error) {
      // After a refusal the warehouses are read again. If that yields a text, it is shown with the
      // refusal and the save ends here; otherwise the error goes on to the caller.
      const stopped = isRefused(error) && (await unlessFailed(heading.readDepotsAgain()))
      if (!stopped) throw error
      toldInPlace(error.message)
      return void (await showAlert(stopped))
    }
    // Has to be set before the screen changes, or `beforeLeave` would ask about an order that is
    // already saved.
    isOver = true
    toastShow(isDraft ? '保存成功' : `${TYPE_TEXTS[ordersType].action}成功`, { duration: 'short' })
    return () => (ordersSn ? replace('eventmenu.assemblyEdit', { ordersSn }) : back())
  }

  const { run } = useSave()
  const working = ref<'draft' | 'complete'>()
  const saveOnce = useSaveOnce(sides.component, () => working.value === 'complete')
  const saver = (work: 'draft' | 'complete') => () =>
    run(async (ticket) => {
      // Stops the save while either side still handles a scan, whose goods would be missing from
      // the order.
      const isHandling = (side: EditedSide) => isStillScanning({ isHandling: side.isScanning })
      if (Object.values(sides).some(isHandling)) return
      working.value = work
      try {
        await saveOnce(() => saveOrder(work === 'draft', ticket))
      } finally {
        // Runs after a refusal, a cancelled question or an error as well, so the buttons do not
        // stay busy.
        working.value = undefined
      }
    })

  const deletion = useSave()
  const deleteDraft = (ordersSn: string) =>
    deletion.run(async (ticket) => {
      const question = { buttons: ['取消', '确认'], danger: true } as const
      if (!(await showConfirm('您确认要删除该单据？', question))) return
      const request = deleteAssemblyOrders(ordersSn, ticket)
      // A deletion that was turned down gives false, so the editor stays open and still asks
      // before it is left.
      isOver = await withSpinner(request).finally(() => markStale('documents'))
      await showAlert(isOver ? '删除成功' : '删除失败')
      if (isOver) await back()
    })

  const save = { working, saveDraft: saver('draft'), complete: saver('complete') }
  return { draft, header, heading, sides, parts, isKitCostDerived, save, deleteDraft }
}
