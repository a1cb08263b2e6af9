/*
 * Joins the parts of an open purchase or return into the editor that its page uses. The parts come
 * first, the record of unsaved changes watches over them, and saving needs both, so the three are
 * made in this order. Leaving and the menu then work on the same three objects.
 */
import type { BackupPlace } from '@/domain/documents/editor/backup'
import { editorMenuItems } from '@/domain/documents/editor/menuItems'
import { useLeaveGuard } from '@/domain/documents/editor/useLeaveQuestion'
import { useUnsaved } from '@/domain/documents/editor/useUnsaved'
import type { NewGoods } from '@/domain/goods/additions'
import { getUserAccResource } from '@/foundation/core/appContext'
import { confirmLeaving, go, useScreen } from '@/foundation/platform'
import { clearLocalSortInfo } from '@/foundation/services/rememberedStates'
import { showMenu } from '@/foundation/widgets'
import { addGoodsById } from './addGoodsById'
import type { PurchaseEditorKind } from './editorKind'
import { goScanImport } from './scanImportTip'
import type { PurchaseBackup, PurchaseOpening } from './types'
import { usePurchaseParts } from './usePurchaseParts'
import { usePurchaseSave } from './usePurchaseSave'

export function usePurchaseEditor(
  kind: PurchaseEditorKind,
  opening: PurchaseOpening,
  place: BackupPlace,
) {
  const order = usePurchaseParts(kind, opening)
  const { supplier } = order.party
  const unsaved = useUnsaved(order, place, {
    partyName: () => supplier.value?.text ?? '',
    own: (): PurchaseBackup => ({ supplier: supplier.value }),
  })
  const save = usePurchaseSave(order, unsaved)

  useLeaveGuard(unsaved, save, async () => {
    // The changes are thrown away only after a yes; with a no they stay as they are.
    if (await confirmLeaving('单据还没有保存，确认要退出开单？')) unsaved.discard()
  })

  useScreen().onReturn(clearLocalSortInfo)
  // Cleared at the start as well as on each return to the screen.
  clearLocalSortInfo()

  // Supplier and depot are read when the new goods arrive, not when the menu was opened, so the
  // goods go by what is chosen by then.
  function takeCreated({ id, num }: NewGoods) {
    const context = { partyId: supplier.value?.id ?? 0, storehouseId: order.header.depotId }
    return addGoodsById({ store: order.store, context }, id, num)
  }

  function openMenu(tap: Event) {
    const items = editorMenuItems({ ...order, save }, unsaved)
    const isPurchase = !kind.document.isReturn
    // Entries that do not apply come out as false. New goods and the scan are for purchases only,
    // and new goods also need the right to edit them.
    return showMenu(tap, [
      items.newDocument,
      isPurchase &&
        getUserAccResource('goodsManEdit') && {
          text: '新增商品',
          icon: 'goods-collect-o',
          run: () => go('eventmenu.addGoodsForPurchase', { onSaved: takeCreated }),
        },
      isPurchase && { text: '扫码导入', icon: 'qr', run: goScanImport },
      items.scanSettings,
    ])
  }

  return { ...order, save, openMenu }
}

export type PurchaseEditor = ReturnType<typeof usePurchaseEditor>
