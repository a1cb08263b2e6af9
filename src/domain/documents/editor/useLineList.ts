/*
 * Holds together what an editor does with its goods lines: goods come in by scan or picker, are
 * shown sorted, and are changed through windows and a menu. The changes go to the shared `store`,
 * and the sorted `entries` are computed from it. The pickers and reloads get a context built at
 * the moment of the call, so they see the current party and warehouse. It has to run during a
 * component's setup, because it registers a mount hook and a watcher.
 */
import { computed, onMounted, ref, watch } from 'vue'
import { joinFacts } from '@/foundation/core/text/texts'
import { showConfirm, useScreen, withSpinner } from '@/foundation/platform'
import { shownGoodsSn } from '@/domain/goods/shownGoodsSn'
import { type GoodsContext, reloadStock } from '@/domain/lines/goodsDetails'
import { limitPriceToast } from '@/domain/lines/limitPriceToast'
import {
  editCommonPrice,
  editLineRemark,
  pickLineBatch,
  pickLineSerialNos,
} from '@/domain/lines/pickers/lineDetails'
import { openLineWindow } from '@/domain/lines/pickers/lineWindows'
import { isTaken } from '@/domain/lines/refusals'
import { mayEnter } from '@/domain/lines/rules/entry'
import { isFreeGift } from '@/domain/lines/rules/lines'
import { sortGoods } from '@/domain/lines/rules/lineSort'
import type { GoodsEntry, OrderLine } from '@/domain/lines/rules/types'
import { useLineBatches } from '@/domain/lines/useLineBatches'
import { useLineSort } from '@/domain/lines/useLineSort'
import { useGoodsInput } from '@/domain/lines/useGoodsInput'
import { type MenuItem, showMenu } from '@/foundation/widgets'
import { createLateCodes } from './lateCodes'
import { type LineLooks, piecesOf } from './lineMarks'
import type { EditedDocument } from './types'
import type { Heading } from './useHeading'

/**
 * A command that does not apply to the line stands as `false`, so `menuOf` finds all six keys
 * whatever the policy is.
 */
type Command = MenuItem | false
type Commands = Record<'edit' | 'commonPrice' | 'gift' | 'split' | 'remark' | 'remove', Command>

interface Listed extends Pick<EditedDocument, 'store' | 'booked' | 'log'> {
  opening: Pick<EditedDocument['opening'], 'isUnsaved' | 'goodsToShow' | 'begin'>
  header: Pick<EditedDocument['header'], 'depotId'>
  /** What is never booked has neither warehouse nor number. */
  heading?: Heading
  saved?: EditedDocument['saved']
}

interface LineListRules {
  /** Whose prices the goods are asked for with. */
  partyId(): number
  looks?: LineLooks
  sorting?: Parameters<typeof useLineSort>[0]
  /** In another warehouse the lines keep their batches until `recheckBatches` is asked for. */
  keepsBatches?: boolean
  /** The menu of a line, where it is not just all of `commands`. */
  menuOf?(line: OrderLine, commands: Commands): Command[]
}

/** The list of lines, the ways in which goods enter it, and the commands on one line. */
export function useLineList(editor: Listed, rules: LineListRules) {
  const { opening, store, header, heading, saved, booked, log } = editor
  // A function and not an object, as the party, warehouse and number can change while the editor
  // is open. A stored result would go on naming the old ones.
  const context = (): GoodsContext => ({
    partyId: rules.partyId(),
    storehouseId: header.depotId,
    storehouseName: heading?.depotName.value,
    ordersSn: saved?.value?.ordersSn,
    logStep: log,
  })
  const host = () => ({ store, context: context() })

  const lateCodes = createLateCodes()
  let takesCodeAway: ((code: string) => boolean) | undefined
  // `takesCodeAway` is asked first, and its yes ends the matter, so `lateCodes` does not see that
  // code. Until `divertCodes` is called, every code goes straight to `lateCodes`.
  const holdsBack = (code: string) => takesCodeAway?.(code) || lateCodes.holdBack(code)
  const goods = useGoodsInput({ store, context, holdsBack })

  const batches = useLineBatches({ store, context })
  const { reloadBatches, keepBatches, recheckBatches, giveDefaultBatches } = batches

  onMounted(() => opening.isUnsaved && !booked && reloadBatches())
  // Runs on a change of warehouse only, not at setup; the first load is left to the mount hook
  // above.
  watch(
    () => header.depotId,
    () =>
      withSpinner(
        Promise.all([
          rules.keepsBatches ? keepBatches() : reloadBatches(),
          reloadStock(store, context),
        ]),
      ),
  )

  const { sort, sortText, chooseSort } = useLineSort(rules.sorting)
  const isPicking = ref(false)
  const { isOnTop } = useScreen()
  // Both conditions count: under another window, such as a line's own, the list goes on following
  // the store.
  const isUnderPicker = computed(() => isPicking.value && !isOnTop.value)
  // Nobody sees the list under the picker, so it catches up only once that has closed.
  const entries = computed<readonly GoodsEntry[]>((shown) =>
    isUnderPicker.value && shown ? shown : sortGoods(store.entries, sort.value),
  )

  async function openPicker() {
    isPicking.value = true
    // Cleared on failure too, or the list would stand still under every later window.
    await goods.openPicker().finally(() => (isPicking.value = false))
  }

  /** At 0 the row is gone, so one minus too many must not take the line's prices with it unasked. */
  async function setQuantity(line: OrderLine, quantity: number) {
    // From 1, a minus gives 0 and falls through to the question. If she declines, the store was
    // never touched and the line still has its 1.
    if (quantity > 0) return void isTaken(store.setQuantity(line, quantity))
    const pieces = piecesOf(line, store.entryOf(line.goodsSn)?.unitList)
    const goods = joinFacts(line.name, shownGoodsSn(line.goodsSn), pieces)
    const question = `从单据中删除“${goods}”？`
    if (await showConfirm(question, { buttons: ['取消', '删除'] })) remove(line)
  }

  // The menu's delete comes here directly, without the question that `setQuantity` asks first.
  const remove = (line: OrderLine) => isTaken(store.removeLine(line))

  async function openLine({ goodsSn }: Pick<OrderLine, 'goodsSn'>) {
    // The number is copied before the window opens, so that the comparison afterwards tells
    // whether the store has changed meanwhile. Without a change there is no price notice.
    const { revision } = store
    await openLineWindow({ ...host(), goodsSn })
    if (store.revision !== revision) limitPriceToast(store, store.entryOf(goodsSn)?.unitList)
  }

  const { goodsToShow } = opening
  // Has to be set during setup: `useOpening` calls `begin` once, after the backups are dealt with,
  // and not if a restored document has taken over.
  if (goodsToShow) opening.begin = () => openLine({ goodsSn: goodsToShow })

  function openLineMenu(tap: Event, line: OrderLine) {
    const { policy } = store
    const mayChangePrices = mayEnter('price', policy) || mayEnter('discount', policy)
    // The key order is the menu order where `menuOf` gives none. Splitting needs a quantity above
    // 1, so a line of 2 offers it and a line of 1 does not.
    const commands: Commands = {
      edit: { text: '改价/单位', icon: 'edit', run: () => openLine(line) },
      commonPrice: mayChangePrices &&
        !isFreeGift(line, policy) && {
          text: '批量改价',
          icon: 'balance-list-o',
          run: () => editCommonPrice(store, line),
        },
      gift: policy.isSaleSetGift && {
        text: line.isGift ? '取消赠品' : '设为赠品',
        icon: 'gift-o',
        run: () => isTaken(store.setGoodsToGift(line, !line.isGift)),
      },
      split: policy.linesPerUnit === 'many' &&
        line.quantity > 1 && {
          text: '拆分一行',
          icon: 'cluster-o',
          run: () => isTaken(store.splitLine(line)),
        },
      remark: { text: '备注', icon: 'comment-o', run: () => editLineRemark({ store, line }) },
      remove: { text: '删除', icon: 'delete-o', danger: true, run: () => remove(line) },
    }
    return showMenu(tap, rules.menuOf?.(line, commands) ?? Object.values(commands))
  }

  // `goods` is spread first so that the `openPicker` from here replaces its own; the other way
  // round `isPicking` would never be set.
  return {
    ...goods,
    lateCodes,
    /** Shows each scanned code to `take` first. One that it says yes to is no goods' code. */
    divertCodes: (take: (code: string) => boolean) => void (takesCodeAway = take),
    looks: rules.looks ?? {},
    openPicker,
    isUnderPicker,
    entries,
    sortText,
    chooseSort,
    setQuantity,
    openLine,
    openLineMenu,
    giveDefaultBatches,
    recheckBatches,
    chooseBatch: (line: OrderLine) => pickLineBatch({ ...host(), line }),
    chooseSerialNos: (line: OrderLine) => pickLineSerialNos({ ...host(), line }),
  }
}

export type LineList = ReturnType<typeof useLineList>
