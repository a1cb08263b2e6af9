/*
 * Holds the remark of one express order while it is edited, saves it, and keeps the list of quick
 * remarks beside it. A save reads the order again, merges the typed remark into what is stored,
 * sends the whole and takes the result as the new base. That base serves both the guard against
 * unsaved text and the next merge, so it must move only after a save has succeeded.
 */
import { ref, shallowRef } from 'vue'
import {
  defineWindow,
  keepBoth,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  withSpinner,
} from '@/foundation/platform'
import { showActions, useUnsavedGuard } from '@/foundation/widgets'
import { deleteRemark, getAllfastRemark, readOrderAgain, saveExpressOrder } from '../expressApi'
import type { LinkedOrder, OrderRemark } from '../expressTypes'
import { LONGEST_REMARK, withQuickRemark } from '../rules/remarks'

const openQuickRemark = defineWindow(() => import('./QuickRemarkWindow.vue'))

const SHOWN_CHARACTERS = 10

export function useOrderRemark(opened: LinkedOrder) {
  const remark = ref(opened.remark)
  const saved = shallowRef(opened)
  useUnsavedGuard(() => remark.value !== saved.value.remark)
  const quickRemarks = useLoad(getAllfastRemark)

  const { saving, run } = useSave()
  const saveRemarkByOrder = () =>
    run(async (ticket) => {
      // The whole order is sent along. An old copy would undo a colleague's edit, or subscribe
      // anew a waybill whose number has been given up.
      const stored = await readOrderAgain(opened)
      // Read after the order has come, so text typed during that wait is sent too. It is held for
      // the comparison after the save, which leaves newer typing alone.
      const typed = remark.value
      const order = await keepBoth(stored, saved.value, { ...saved.value, remark: typed })
      const options = { isSubscribe: !!order.deliverySn, failure: '更新失败,请重试' }
      await saveExpressOrder(order, options, ticket)
      saved.value = order
      // Where she has changed nothing, a colleague's remark has stayed.
      if (remark.value === typed) remark.value = order.remark
      toastShow('更新成功', { duration: 'short' })
    })

  function takeQuick({ content = '' }: OrderRemark) {
    const longer = withQuickRemark(remark.value ?? '', content)
    // With 195 characters there and a quick remark of 10, the joined text would have 206 with the
    // space between them, so the field stays as it is.
    if (longer === undefined) toastShow(`备注不能超过${LONGEST_REMARK}个字`)
    else remark.value = longer
  }

  /** Also after a refusal: a colleague may have changed the remark. */
  async function editQuick(quick?: OrderRemark) {
    await openQuickRemark({ quick })
    await quickRemarks.reload()
  }

  async function deleteQuick({ id, content = '' }: OrderRemark) {
    // Twelve characters are shown as the first ten and three dots, ten are shown whole.
    const cut =
      content.length > SHOWN_CHARACTERS ? `${content.slice(0, SHOWN_CHARACTERS)}...` : content
    if (!(await showConfirm(`您确定要删除  ${cut}?`, { danger: true }))) return
    if (!(await withSpinner(deleteRemark(id)))) return toastShow('快捷备注删除失败,请重试')
    toastShow('快捷备注删除成功', { duration: 'short' })
    await quickRemarks.reload()
  }

  const showQuickActions = (quick: OrderRemark) =>
    showActions(
      [
        { text: '修改', run: () => editQuick(quick) },
        { text: '删除', danger: true, run: () => deleteQuick(quick) },
      ],
      { title: quick.content },
    )

  return {
    remark,
    quickRemarks,
    saving,
    saveRemarkByOrder,
    addQuick: () => editQuick(),
    takeQuick,
    showQuickActions,
  }
}
