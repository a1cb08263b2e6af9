/*
 * Carries out the changes to an order that need no editor: storing it out, revoking it and
 * changing its remark. Each has its own useSave, so their saving states are separate. Storing out
 * reloads the order afterwards, while a revoke or a new remark is patched into the shown one
 * through change.
 */
import type { SaveTicket } from '@/foundation/core/http'
import {
  checkRight,
  markStale,
  showConfirm,
  showPrompt,
  toastShow,
  useSave,
  withSpinner,
} from '@/foundation/platform'
import { outStoreByOneTime, queryRelatedOrderSn, revokeOrder, saveOrderRemark } from '../orderApi'
import { storeOutsToRevoke } from '../rules/savedOrders'
import { markBooksStale } from '@/domain/documents/staleMarks'
import { ORDER_STATE } from '@/domain/documents/types'
import type { ShownOrder } from './useShownOrder'

const REMARK_LENGTH = 120
const REVOKE_WARNING = '单据撤销将撤销相应的库存、账务，且撤销后不可恢复，是否确认撤销该单据？'

const confirmRevoke = (message: string) =>
  showConfirm(message, { buttons: ['取消', '确认'], danger: true })

/** What changes the order where it stands: storing it out, revoking it, its remark. */
export function useOrderChanges({ kind, ordersSn, detail, order, balance, change }: ShownOrder) {
  const storingOut = useSave()
  const revoking = useSave()
  const remarking = useSave()

  const storeOutByOneTime = () =>
    storingOut.run(async (ticket) => {
      if (!checkRight('storeOutOrderApproval', { toast: '您的权限不足，无法进行出库操作！' }))
        return
      if (!(await showConfirm('您确定要进行全部出库操作？'))) return
      const warning = await withSpinner(outStoreByOneTime(ordersSn, ticket))
      // A warning comes with a success, so it is added on a second line and does not stop the
      // steps below.
      toastShow(warning ? `出库成功！\n${warning}` : '出库成功！')
      // Marked before the reload, so that other screens learn of the store-out even if the reload
      // fails.
      markBooksStale()
      await withSpinner(detail.reload())
    })

  async function saleOrReturndestroyOrder(ticket: SaveTicket, isRelatedDestroy?: true) {
    try {
      const request = revokeOrder(kind, { ordersSn, isRelatedDestroy }, ticket)
      const { updateTime } = await withSpinner(request)
      // The patch also clears what was still to be paid and to go out, since a revoked order asks
      // for neither.
      change({ state: ORDER_STATE.revoked, updateTime, receiptRemain: 0, isWaitingOut: 0 })
      toastShow('撤销成功！')
    } finally {
      // Also after a refusal: it may mean that somebody else has revoked the order.
      markBooksStale()
      // Not awaited, so the revoke ends without waiting for the new balance.
      void balance.reload()
    }
  }

  const destroyOrder = () =>
    revoking.run(async (ticket) => {
      if (!(await confirmRevoke(REVOKE_WARNING))) return
      // Only a sale is asked for its store-outs. Without any, the first confirmation is enough;
      // otherwise a second one lists them, and refusing it leaves the order and the store-outs as
      // they are.
      const related = kind.isReturn ? undefined : await withSpinner(queryRelatedOrderSn(ordersSn))
      const outSnList = storeOutsToRevoke(related)
      if (outSnList.length === 0) return saleOrReturndestroyOrder(ticket)
      const question = ['该单据已生成以下出库单，将一并撤销：', ...outSnList].join('\n')
      if (await confirmRevoke(question)) await saleOrReturndestroyOrder(ticket, true)
    })

  const saveRemark = (remark: string) =>
    remarking.run(async () => {
      await saveOrderRemark(kind, ordersSn, remark)
      // Reached only after the server has taken the remark, so a failed save leaves the old one on
      // the screen.
      change({ remark })
      toastShow('已成功修改单据备注！')
      markStale('documents')
      return true
    })

  async function openRemarkEdit() {
    if (!checkRight(kind.rights.edit)) return
    await showPrompt('修改备注', {
      defaultText: order.value?.remark,
      placeholder: '请输入备注信息',
      maxlength: REMARK_LENGTH,
      rows: 5,
      save: saveRemark,
    })
  }

  return { storeOutByOneTime, destroyOrder, openRemarkEdit }
}
