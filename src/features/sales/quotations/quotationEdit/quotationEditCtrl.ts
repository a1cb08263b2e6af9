/*
 * Holds the state of the quotation editor and gives the screen its data and actions. The lines
 * live in the opening's `store`, with client, remark and price way in refs beside it; `saved` is
 * the stored quotation that a save updates, or undefined for a new one. Picking a client or a
 * price way reprices the store through `changeGoodsPriceWay`. A save passes through `run` and
 * `saveOnce` to `send`, which sets `isOver` once it has succeeded, so that the leave guard lets
 * the screen go.
 */
import { computed, ref, shallowRef } from 'vue'
import { sendOrAsNew } from '@/domain/documents/editor/lostDraft'
import { useLineList } from '@/domain/documents/editor/useLineList'
import { useSaveOnce } from '@/domain/documents/editor/useSaveOnce'
import { ORDER_STATE } from '@/domain/documents/types'
import { offersForAll } from '@/domain/lines/lineDocument'
import { pickClient } from '@/features/clients/pickers/clients'
import { momentOf, type SaveTicket } from '@/foundation/core/http'
import { createStepLog } from '@/foundation/core/log'
import { sumBy, toNumber } from '@/foundation/core/numbers/exact'
import {
  confirmLeaving,
  liveStates,
  markStale,
  showConfirm,
  toastHint,
  toastShow,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { showMenu, showOptions } from '@/foundation/widgets'
import { saleLineLooks } from '../../editing/lineLooks'
import { withoutClient } from '../../pricingApi'
import { isNobody, quotationObjection, quotedLines, withChangedIds } from '../../rules/quotations'
import { getQuotation, saveQuotation } from '../api'
import { deleteQuotationItem } from '../deleteQuotation'
import type { Quotation, SentQuotation } from '../types'
import type { QuotationOpening } from './opening'
import { PRICE_WAY, type PriceWay, quotationPricing } from './pricing'

const PRICE_WAYS = [
  { value: PRICE_WAY.goods, text: '使用最新商品销售价' },
  { value: PRICE_WAY.clientItem, text: '使用最新客户分类价' },
  { value: PRICE_WAY.lastSale, text: '使用客户上次销售价' },
]

export function useQuotationEditor(opening: QuotationOpening, title: string) {
  const { store } = opening
  // `forget` clears this after opening. From then on `toSent` leaves out the id and lock version,
  // and `showNext` leads to the list instead of the detail.
  let { saved } = opening
  const saleClient = shallowRef(opening.saleClient)
  const remark = ref(opening.remark)
  const priceWay = ref<PriceWay>(PRICE_WAY.clientItem)
  const log = createStepLog(`quotation_edit_${Date.now()}`)

  const lines = useLineList(
    { store, log, opening: { isUnsaved: false }, header: {} },
    {
      // Read through a function, so the list gets the client chosen by then and not the one at
      // opening.
      partyId: () => saleClient.value.val,
      looks: saleLineLooks(store),
      menuOf: (_line, { edit, remove }) => [edit, remove],
    },
  )

  /** The goods on offer follow at once, the quoted ones only with `freshPrice`. */
  async function changeGoodsPriceWay(way: PriceWay, clientId: number, freshPrice: boolean) {
    const pricing = quotationPricing(way, clientId)
    // The offers are awaited before anything changes. If loading them rejects, the store keeps its
    // pricing and `priceWay` its value.
    store.setPricing(pricing, await withSpinner(offersForAll(store, pricing)), freshPrice)
    priceWay.value = way
  }

  const confirmRefreshClientPrice = () =>
    showConfirm('您已更换客户，是否需要刷新商品价格？', { buttons: ['保留当前', '刷新价格'] })

  async function chooseClient() {
    const { val, text } = saleClient.value
    // An id of 0 is preselected only where `isNobody` accepts the text; with no choice made yet,
    // nothing is.
    const chosen = await pickClient({
      type: 'sale',
      anonymous: true,
      ignoresCards: true,
      selectedId: val || isNobody(text) ? val : undefined,
    })
    if (!chosen) return
    if (chosen.val !== val) {
      // The `goods` way reads only `tradePrice`, which no client changes, so there is nothing to
      // ask; nor is there without lines.
      const asks = priceWay.value !== PRICE_WAY.goods && store.sums.lineCount > 0
      const freshPrice = asks && (await confirmRefreshClientPrice())
      await changeGoodsPriceWay(priceWay.value, chosen.val, freshPrice)
    }
    // Set last, so a failed repricing leaves the former client in place. Picking the same id again
    // still takes over the name.
    saleClient.value = { val: chosen.val, text: chosen.text }
  }

  const screen = useScreen()
  screen.on('refreshClinentChoosed', (deletedId) => {
    if (deletedId !== saleClient.value.val) return
    saleClient.value = { val: 0, text: '' }
    // With nobody left to ask for, `withoutClient` stands in for offers and this handler loads
    // none.
    store.setPricing(quotationPricing(priceWay.value, 0), withoutClient)
  })

  const syncLatestProductPrices = (tap: Event) =>
    showOptions(tap, PRICE_WAYS, priceWay.value, (way) =>
      changeGoodsPriceWay(way, saleClient.value.val, true),
    )

  // Kinds go by `spuId`, so two specs of one item count once: lines of items 1, 1 and 2 with
  // quantities 2, 3 and 0.5 give 2 kinds and a quantity of 5.5.
  const totalGoodsNumber = computed(() => ({
    kinds: new Set(store.lines.map(({ spuId }) => spuId)).size,
    quantity: toNumber(sumBy(store.lines, (line) => line.quantity)),
  }))

  // Client and remark count by content, so a remark typed and taken back is no change. The lines
  // count through `store.revision`.
  const fingerprint = () => JSON.stringify([store.revision, saleClient.value, remark.value])
  const asOpened = fingerprint()
  let isOver = false
  screen.beforeLeave(async () => {
    // Without lines the screen closes unasked, even if a remark was typed.
    if (isOver || store.sums.lineCount === 0 || fingerprint() === asOpened) return true
    return confirmLeaving('报价单还没有保存，确认要退出？')
  })

  /** The quotation is shown on the screen that led here, where that is still there. */
  async function showNext() {
    const state = saved ? 'eventmenu.orderQuotationDetail' : 'eventmenu.orderQuotation'
    // Going back needs a screen that is still alive; otherwise the target takes the editor's
    // place.
    if (liveStates().includes(state)) return screen.backTo(state)
    return saved
      ? screen.replace('eventmenu.orderQuotationDetail', { priceOrderId: saved.id })
      : screen.replace('eventmenu.orderQuotation')
  }

  function toSent(ticket: SaveTicket): SentQuotation {
    // Only their order counts: the units of one goods item stay together.
    const now = momentOf(ticket)
    // Rising stamps keep the order of the lines: a ticket of moment 1000 gives 1000, 1001, 1002. A
    // new quotation has no stored lines to compare with.
    const requestPriceOrderDts = withChangedIds(
      quotedLines(store.lines).map((line, index) => ({ ...line, timeStamp: now + index })),
      saved?.responsePriceOrderDts ?? [],
    )
    const { val, text: clientName } = saleClient.value
    return {
      ...(saved && { id: saved.id, optimisticLockVersion: saved.optimisticLockVersion }),
      clientId: val || ('' as const),
      clientName,
      remark: remark.value,
      requestPriceOrderDts,
    }
  }

  // Being readable is the whole test here: `getState` answers draft once `getQuotation` succeeds,
  // and passes its failure on.
  const sentDraft = ({ id, priceOrderSn }: Quotation) => ({
    name: `报价单 ${priceOrderSn}`,
    // It is never completed, so it can always be changed.
    getState: () => getQuotation(id).then(() => ORDER_STATE.draft),
    forget: () => (saved = undefined),
  })

  async function send(ticket: SaveTicket) {
    const objection = quotationObjection(quotedLines(store.lines))
    if (objection) return void toastHint(objection)
    // A function, so that each call builds the body afresh: a repeat after `forget` goes out
    // without the old id. Documents go stale even on failure, since a request that failed here may
    // still have been stored.
    const request = () =>
      withSpinner(saveQuotation(toSent(ticket), ticket)).finally(() => markStale('documents'))
    await sendOrAsNew(request, saved && sentDraft(saved))
    // Must come before `showNext` runs, as the fingerprint still differs from the opened one and
    // the guard would ask about unsaved work.
    isOver = true
    toastShow('保存成功', { duration: 'short' })
    return showNext
  }

  const { saving, run } = useSave()
  const saveOnce = useSaveOnce(lines)
  const saveOrUpdateQuotation = () =>
    run(async (ticket) => {
      // Goods still being looked up are not among the lines yet and would be missing from what is
      // sent.
      if (lines.isScanning.value) return toastHint('正在查找扫到的商品，请稍候再提交')
      await saveOnce(() => send(ticket))
    })

  async function remove(priceOrderSn: string) {
    // If nothing was deleted this stays false, and the guard goes on protecting the changes.
    isOver = await deleteQuotationItem(priceOrderSn)
    if (!isOver) return
    await (liveStates().includes('eventmenu.orderQuotation')
      ? screen.backTo('eventmenu.orderQuotation')
      : screen.back())
  }

  function openMenu(tap: Event) {
    // Taken when the menu opens, so the entry keeps its number even if `saved` is cleared later. A
    // new quotation has none and gets no delete entry.
    const savedSn = saved?.priceOrderSn
    return showMenu(tap, [
      { text: '扫码设置', icon: 'scan', run: lines.openScanSettings },
      savedSn !== undefined && {
        text: '删除',
        icon: 'delete-o',
        danger: true,
        run: () => remove(savedSn),
      },
    ])
  }

  return {
    title,
    store,
    lines,
    saleClient,
    remark,
    totalGoodsNumber,
    saving,
    // It takes no goods out of a warehouse, so none can be short.
    kind: { takesStock: () => false },
    chooseClient,
    syncLatestProductPrices,
    saveOrUpdateQuotation,
    openMenu,
  }
}
