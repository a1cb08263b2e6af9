/*
 * Guards the way out of the order editor and builds its menu. Leaving and printing both run the
 * shared draft save when the user agrees to it, then read the unsaved state again instead of a
 * result, so a save that failed stops them. The menu entries are worked out on each tap, so they
 * follow the saved number, the sold state and the user's rights at that moment.
 */
import { getUserAccResource } from '@/foundation/core/appContext'
import { OrderType } from '@/foundation/core/constants/orderType'
import {
  back,
  markStale,
  replace,
  showChoice,
  showConfirm,
  toastShow,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { goBluetoothPrintList, print, type PrintJob } from '@/domain/printing/BluetoothPrintService'
import { showMenu } from '@/foundation/widgets'
import { deleteOrder } from '../api'
import { openOrderNotes } from '@/domain/documents/notes/openOrderNotes'
import { SALE } from '../orderKinds'
import { customPictureItem } from '../customPicture'
import type { OrderParts } from './useOrderParts'
import type { OrderSave } from './useOrderSave'
import type { UnsavedOrder } from './useUnsavedOrder'

const [STAY, SAVE_DRAFT, DISCARD] = ['继续开单', '存为草稿', '不保存']

const createNewOrder = () => replace('eventmenu.saleEdit')

/** What is done with the order as a whole: leaving it, printing and deleting its draft. */
export function useOrderMenu(order: OrderParts, unsaved: UnsavedOrder, save: OrderSave) {
  const { saved, sold, amounts } = order

  useScreen().beforeLeave(async () => {
    if (!unsaved.isUnsaved.value) return true
    // A save in progress blocks leaving without a question, because its answer may still settle
    // whether anything is unsaved.
    if (save.working.value) return false
    const buttons = sold ? [STAY, DISCARD] : [STAY, SAVE_DRAFT, DISCARD]
    // The answer counts from 1: a 2 means DISCARD for a sold order, which is offered no draft, and
    // SAVE_DRAFT otherwise. An answer of 0 matches no button, so nothing is done and the order
    // stays open.
    const choice =
      buttons[(await showChoice('单据还未保存，确定离开吗？', buttons, { danger: true })) - 1]
    if (choice === DISCARD) unsaved.close()
    if (choice === SAVE_DRAFT) await save.saveDraft()
    return !unsaved.isUnsaved.value
  })

  /** A printer gets the order from the back end, so what is on the screen has to be there first. */
  async function printDraft(way: (job: PrintJob) => Promise<void>) {
    const buttons = ['取消', '保存并打印'] as const
    if (unsaved.isUnsaved.value && (await showConfirm('单据有未保存的修改', { buttons }))) {
      await save.saveDraft()
    }
    // Declining, a refused save or an edit made while saving all end here without printing.
    if (!saved.value || unsaved.isUnsaved.value) return
    await way({ orderType: OrderType.saleOrder, sn: saved.value.ordersSn })
  }

  async function deleteDraft(ordersSn: string) {
    const question = { title: '谨慎操作', buttons: ['取消', '继续删除'], danger: true } as const
    if (!(await showConfirm('您确认要删除该销售单？', question))) return
    // The document list is marked stale even when the request fails; the error then goes on and
    // the steps below are skipped.
    await withSpinner(deleteOrder(ordersSn)).finally(() => markStale('documents'))
    // Has to precede back(), or the leave guard could still find the order unsaved and ask about
    // it.
    unsaved.close()
    toastShow('删除成功')
    await back()
  }

  function open(tap: Event) {
    const ordersSn = saved.value?.ordersSn
    // Stays undefined for a sold order, which drops the print and delete entries but keeps the
    // notes.
    const draftSn = sold ? undefined : ordersSn
    const mayPrint = draftSn !== undefined && getUserAccResource('wholesaleOrderPrint')
    return showMenu(tap, [
      { text: '新开一单', icon: 'add-o', run: createNewOrder },
      { text: '扫码设置', icon: 'scan', run: order.lines.openScanSettings },
      ordersSn !== undefined && {
        text: '留言',
        icon: 'chat-o',
        run: () => openOrderNotes(ordersSn, SALE),
      },
      mayPrint && { text: '单据打印', icon: 'printer', run: () => printDraft(print) },
      mayPrint && {
        text: '选择打印机',
        icon: 'setting-o',
        run: () => printDraft(goBluetoothPrintList),
      },
      customPictureItem(amounts.totalInvoiceAmount.value),
      draftSn !== undefined &&
        getUserAccResource('wholesaleOrderDelete') && {
          text: '删 除',
          icon: 'delete-o',
          danger: true,
          run: () => deleteDraft(draftSn),
        },
    ])
  }

  return { open }
}
