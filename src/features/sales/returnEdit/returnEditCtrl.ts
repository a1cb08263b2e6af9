/*
 * Puts the return editor together for one opened return and adds its menu. The order's parts come
 * first, the watch over unsaved changes builds on them, saving needs both, and the question on
 * leaving needs all three, so the calls have to keep this order.
 */
import { toastShow, useScreen, withSpinner } from '@/foundation/platform'
import { clearLocalSortInfo } from '@/foundation/services/rememberedStates'
import { showMenu } from '@/foundation/widgets'
import type { BackupPlace } from '@/domain/documents/editor/backup'
import { editorMenuItems } from '@/domain/documents/editor/menuItems'
import { useLeaveQuestion } from '@/domain/documents/editor/useLeaveQuestion'
import { useUnsavedOrder } from '../editing/useUnsavedOrder'
import type { ReturnOpening } from './opening'
import { useReturnParts } from './useReturnParts'
import { useReturnSave } from './useReturnSave'

export function useReturnEditor(opening: ReturnOpening, place: BackupPlace) {
  const order = useReturnParts(opening)
  const unsaved = useUnsavedOrder(order, place)
  const save = useReturnSave(order, unsaved)
  useLeaveQuestion(order, unsaved, save)

  // The remembered sorting is dropped at the start and again whenever the user comes back to this
  // screen.
  useScreen().onReturn(clearLocalSortInfo)
  clearLocalSortInfo()

  async function reloadGoodsBatch() {
    const lost = await withSpinner(order.lines.recheckBatches())
    toastShow(lost ? `${lost} 行商品的批次在当前仓库不可用，已移除` : '已按当前仓库核对批次')
  }

  function openMenu(tap: Event) {
    const items = editorMenuItems({ ...order, save }, unsaved)
    // Looked up at each tap, so the entry follows the lines as they are then.
    const hasBatches = order.store.lines.some((line) => line.batch)
    return showMenu(tap, [
      items.newDocument,
      items.scanSettings,
      hasBatches && { text: '核对批次', icon: 'replay', run: reloadGoodsBatch },
    ])
  }

  return { ...order, save, openMenu }
}

export type ReturnEditor = ReturnType<typeof useReturnEditor>
