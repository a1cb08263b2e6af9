import { setAliLog } from '@/foundation/core/log'
import { dateFormat } from '@/foundation/core/time/dates'
import { showMenu } from '@/foundation/widgets'
import type { BackupPlace } from '@/domain/documents/editor/backup'
import { editorMenuItems } from '@/domain/documents/editor/menuItems'
import { useLeaveQuestion } from '@/domain/documents/editor/useLeaveQuestion'
import { useFastPayment } from '@/domain/documents/online/useFastPayment'
import { goBluetoothPrintList } from '@/domain/printing/BluetoothPrintService'
import { deleteOrder } from '../api'
import { customPictureItem } from '../customPicture'
import { SALE } from '../orderKinds'
import { useUnsavedOrder } from '../useUnsavedOrder'
import type { SaleOpening } from './types'
import { useOrderParts } from './useOrderParts'
import { useSaleSave } from './useSaleSave'

export function useSaleEditor(opening: SaleOpening, place: BackupPlace) {
  const order = useOrderParts(opening)
  const unsaved = useUnsavedOrder(order, place)
  const save = useSaleSave(order, unsaved)
  useLeaveQuestion(order, unsaved, save)
  useFastPayment({ ...order, save })

  function printDraft(sn: string) {
    const key = `sale_order_set_print_counts_${dateFormat(Date.now(), 'yyyy-MM-dd_hh:mm:ss')}`
    setAliLog(key, `单号：${sn}上次打印次数：${opening.saved?.printCounts || ''}`)
    return goBluetoothPrintList({ orderType: SALE.orderType, sn })
  }

  function openMenu(tap: Event) {
    const items = editorMenuItems({ ...order, save }, unsaved)
    return showMenu(tap, [
      items.newDocument,
      items.scanSettings,
      items.notes,
      items.printDraft(printDraft),
      customPictureItem(order.amounts.totalInvoiceAmount.value),
      items.deleteDraft('wholesaleOrderDelete', deleteOrder),
    ])
  }

  return { ...order, save, openMenu }
}

export type SaleEditor = ReturnType<typeof useSaleEditor>
