/*
 * Drives the transfer editing screen, joining the document parts, the unsaved work, the save flow,
 * row selection and the action menu into one object for the view. The parts are built first,
 * because the unsaved work reads them and the save flow needs both. Leaving passes a guard that
 * may discard the unsaved work, whereas deleting a draft closes that work and goes back by itself.
 * User rights and a company setting decide which actions are offered.
 */
import { setting } from '@/domain/company/settings'
import type { BackupPlace } from '@/domain/documents/editor/backup'
import { editorMenuItems } from '@/domain/documents/editor/menuItems'
import { useLeaveGuard } from '@/domain/documents/editor/useLeaveQuestion'
import { useUnsaved } from '@/domain/documents/editor/useUnsaved'
import { goBluetoothPrintList } from '@/domain/printing/BluetoothPrintService'
import { getUserAccResource } from '@/foundation/core/appContext'
import { isRefused } from '@/foundation/core/http'
import {
  confirmLeaving,
  markStale,
  showAlert,
  showConfirm,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { clearLocalSortInfo } from '@/foundation/services/rememberedStates'
import { showMenu, useSelection } from '@/foundation/widgets'
import { deleteTransfer } from '../api'
import { TRANSFER } from '../kind'
import type { TransferBackup, TransferOpening } from './types'
import { useTransferParts } from './useTransferParts'
import { useTransferSave } from './useTransferSave'

export function useTransferEditor(opening: TransferOpening, place: BackupPlace) {
  const { onReturn, back } = useScreen()
  const order = useTransferParts(opening)
  const { lines, ...edited } = order
  const unsaved = useUnsaved(edited, place, {
    partyName: () => (order.inDepot.value ? `调往${order.inDepot.value.name}` : ''),
    // Batches and serial numbers live in the tracking ref, apart from the document's lines, so the
    // backup gets them through this function.
    own: (): TransferBackup => ({ tracking: order.tracked.tracking.value }),
  })
  const save = useTransferSave(order, unsaved)
  const mayDraft = getUserAccResource('storeTransferOrderSaveDraft')

  useLeaveGuard(unsaved, save, async () => {
    if (await confirmLeaving('单据还没有保存，确认要退出调拨？')) unsaved.discard()
  })

  onReturn(clearLocalSortInfo)
  clearLocalSortInfo()

  const deletion = useSave()
  const deleteDraft = (orderNo: string) =>
    deletion.run(async (ticket) => {
      const question = { buttons: ['取消', '确认'], danger: true } as const
      if (!(await showConfirm('您确认要删除该调拨单?', question))) return
      try {
        // The mark is set on failure too, since a request whose answer was lost may still have
        // deleted the draft.
        await withSpinner(deleteTransfer(orderNo, ticket)).finally(() => markStale('documents'))
      } catch (error) {
        // A refusal ends here with the unsaved work still open; any other error goes on to
        // `deletion.run`.
        if (isRefused(error)) return showAlert('删除失败')
        throw error
      }
      unsaved.close()
      await showAlert('删除成功')
      await back()
    })

  const selection = useSelection({ rows: lines.entries, key: ({ goodsSn }) => goodsSn })

  function removeSelected() {
    for (const { goodsSn } of selection.selected.value) lines.document.removeGoods(goodsSn)
    selection.stop()
  }

  function openMenu(tap: Event) {
    const items = editorMenuItems({ ...edited, save }, unsaved)
    const orderNo = order.saved.value?.ordersSn
    // A condition that fails leaves a falsy value in place of its item. Turning the transfer into
    // a sale saves a draft first, hence the draft right; it is offered once the transfer has a
    // number, or when it was opened as a copy.
    return showMenu(tap, [
      items.newDocument,
      lines.entries.value.length > 0 && { text: '批量移除', icon: 'passed', run: selection.start },
      mayDraft &&
        (!!orderNo || !!opening.isCopy) && { text: '转销售单', icon: 'exchange', run: save.sell },
      items.printDraft((sn) => goBluetoothPrintList({ orderType: TRANSFER.orderType, sn })),
      orderNo !== undefined &&
        getUserAccResource('storeTransferOrderDelete') && {
          text: '删 除',
          icon: 'delete-o',
          danger: true,
          run: () => deleteDraft(orderNo),
        },
    ])
  }

  return {
    ...order,
    save,
    openMenu,
    mayDraft,
    selection,
    removeSelected,
    mayCommit: getUserAccResource('storeTransferOrderConfirm'),
    mayStoreOut: setting('woutOrWinStore') && getUserAccResource('storeOutOrderApproval'),
  }
}

export type TransferEditor = ReturnType<typeof useTransferEditor>
