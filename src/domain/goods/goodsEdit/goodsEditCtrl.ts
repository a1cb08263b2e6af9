/*
 * Runs the life of the goods editor, from the loaded state to the moment the screen is left.
 * Saving and deleting each run under their own ticket, and both set `isDone` before they navigate,
 * which lets the leave guard pass without a question. After a save the lists are marked stale
 * first, then a new item is handed to the caller, and only then does the screen close.
 */
import { reactive, ref, toRaw } from 'vue'
import {
  currentState,
  goByName,
  showAlert,
  showConfirm,
  toastShow,
  useSave,
  useScreen,
} from '@/foundation/platform'
import { showActions, useForm } from '@/foundation/widgets'
import { toGoodsSpuInfo } from '../rules/draft/goodsRecord'
import type { GoodsDraft } from '../rules/draft/goodsDraft'
import { markGoodsStale } from '../staleMarks'
import type { GoodModel } from '../types'
import { deleteGood } from './deleteGoods'
import type { GoodsEditor } from './editor'
import { PURCHASE, saveGoodFun } from './saveGoods'

const FOR_PURCHASE = 'eventmenu.addGoodsForPurchase'

/**
 * Compares what would be sent, not the draft itself: a change that does not reach the record does
 * not count as an edit. `toRaw` reads the draft without its reactive proxy.
 */
const asSaved = (draft: GoodsDraft) => JSON.stringify(toGoodsSpuInfo(toRaw(draft), []))

const wantsAnother = () =>
  showConfirm('新增商品成功，是否继续新增商品？', { buttons: ['返回', '继续新增'] })

/** Joins the parts of the editor: saving, deleting, handing back and leaving. */
export function useGoodsEdit(loaded: GoodsEditor) {
  const screen = useScreen<'eventmenu.goodEdit'>()
  const { onSaved } = screen.params
  const editor = reactive(loaded)
  const { saving, run } = useSave()
  const { validate } = useForm()
  const isForPurchase = currentState() === FOR_PURCHASE
  const purchaseNum = ref<number | null>()

  // A new item has no stored state to compare with, so its first state is kept. Codes and texts
  // filled in before opening are part of it and ask no question on leaving.
  const asOpened = editor.stored ? undefined : asSaved(editor.draft)
  let isDone = false
  screen.beforeLeave(async () => {
    // This must come before the test of `saving`, since a save leaves the screen from inside its
    // own run and would otherwise block itself.
    if (isDone) return true
    if (saving.value) return false
    const untouched = editor.stored ? asSaved(editor.stored) : asOpened
    if (asSaved(editor.draft) === untouched) return true
    const options = { buttons: ['继续编辑', '放弃修改'], danger: true } as const
    return showConfirm('商品还没有保存，确定要离开吗？', options)
  })

  async function handBack({ id = 0, spuId = 0, goodsSn, name, skuEnable }: GoodModel) {
    // An empty amount and 0 are both handed back as 1.
    await onSaved?.({ id, spuId, goodsSn, name, skuEnable, num: purchaseNum.value || 1 })
  }

  async function leaveAfterSave(goods: GoodModel, isGoPurchaseEdit: boolean): Promise<void> {
    if (isForPurchase && onSaved && (await wantsAnother())) {
      await screen.replace(FOR_PURCHASE, { onSaved })
      return
    }
    toastShow('保存成功', { duration: 'short' })
    await screen.back()
    if (isGoPurchaseEdit)
      await goByName(PURCHASE, { goodsId: goods.skuEnable ? undefined : goods.id })
  }

  const save = () =>
    run(async (ticket) => {
      // `isDone` keeps a second tap from saving again after a success, and `validate` runs before
      // anything is sent.
      const saved = !isDone && validate() && (await saveGoodFun(editor, ticket))
      if (!saved) return
      isDone = true
      const { goodModel, isGoPurchaseEdit } = saved
      const change = editor.stored ? 'updated' : 'inserted'
      const tookOthersIn = editor.draft.selectedSpecList.some((sku) => sku.isSpuSkuRelation)
      // When SKUs were taken over from other goods, more than one item has changed, so no single
      // item is named.
      markGoodsStale(tookOthersIn ? undefined : { spuId: goodModel.spuId ?? 0, change })
      // The goods are stored by now, so the editor must close even if the caller's `onSaved`
      // throws. The error still goes on to `run` afterwards.
      try {
        if (!editor.stored) await handBack(goodModel)
      } finally {
        if (screen.isAlive()) await leaveAfterSave(goodModel, isGoPurchaseEdit)
      }
    })

  // A deletion has its own ticket: the open attempt of a save must not be taken for its answer.
  const deletion = useSave()
  const remove = () =>
    deletion.run(async (ticket) => {
      const outcome = await deleteGood(editor.stored, ticket)
      if (!outcome) return
      // Without this, the leave guard would ask about unsaved edits to goods that are gone or
      // disabled.
      isDone = true
      markGoodsStale(outcome)
      if (outcome.change === 'deleted') await showAlert('删除成功')
      await screen.back()
    })

  function openAddGoodOperationActionSheet() {
    // `onSaved` goes along to the next editor, so goods saved there still reach the original
    // caller.
    const copy = { spuId: editor.stored?.spuId, isCopyAdd: true }
    return showActions(
      [
        { text: '复制新增', run: () => screen.replace('eventmenu.goodEdit', { ...copy, onSaved }) },
        { text: '新增商品', run: () => screen.replace('eventmenu.goodEdit', { onSaved }) },
      ],
      { cancelText: '取 消' },
    )
  }

  return {
    editor,
    saving,
    isForPurchase,
    purchaseNum,
    save,
    remove,
    openAddGoodOperationActionSheet,
  }
}
