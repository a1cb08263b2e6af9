import { AppContext } from '@/foundation/core/appContext'
import { setAliLog } from '@/foundation/core/log'
import { dateFormat } from '@/foundation/core/time/dates'
import { showMenu } from '@/foundation/widgets'
import type { BackupPlace } from '@/domain/documents/editor/backup'
import { editorMenuItems } from '@/domain/documents/editor/menuItems'
import { useLeaveQuestion } from '@/domain/documents/editor/useLeaveQuestion'
import { useUnsaved } from '@/domain/documents/editor/useUnsaved'
import { useFastPayment } from '@/domain/documents/online/useFastPayment'
import { goBluetoothPrintList } from '@/domain/printing/BluetoothPrintService'
import { deleteOrder } from '../api'
import { customPictureItem } from '../customPicture'
import { SALE } from '../orderKinds'
import type { SaleBackup, SaleOpening } from './types'
import { useOrderParts } from './useOrderParts'
import { useSaleSave } from './useSaleSave'

export function useSaleEditor(opening: SaleOpening, place: BackupPlace) {
  const order = useOrderParts(opening)
  const { saleClient } = order.client
  const { promotions } = order.offers
  const unsaved = useUnsaved(order, place, {
    partyName: () => saleClient.value.text || AppContext.noClientName,
    own: (): SaleBackup => ({ saleClient: saleClient.value, promotions: promotions.value }),
    compared() {
      const { coupon, pointCash } = promotions.value
      return [saleClient.value.val, saleClient.value.text, coupon?.couponId, pointCash]
    },
  })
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
