import { computed } from 'vue'
import { useScanner } from '@/foundation/services'
import { go } from '@/foundation/platform'
import { showMenu } from '@/foundation/widgets'
import { customPictureItem } from '../customPicture'
import { openOrderNotes } from '@/domain/documents/notes/openOrderNotes'
import { SALE } from '../orderKinds'
import { getTotalAmount } from '../rules/savedOrders'
import type { SaleOrder } from '../types'
import { ORDER_STATE } from '@/domain/documents/types'
import { useGoodsOrder } from './useGoodsOrder'
import { useOrderChanges } from './useOrderChanges'
import { useOrderPrinting } from './useOrderPrinting'
import { useShownOrder } from './useShownOrder'
import { hasEditor, useWaysToEditor } from './useWaysToEditor'

export function useSaleDetail() {
  const shown = useShownOrder()
  const { kind, ordersSn, order, notes, balance } = shown
  const goods = useGoodsOrder(shown)
  const printing = useOrderPrinting(shown, goods)
  const changes = useOrderChanges(shown)
  const editor = useWaysToEditor(shown, goods)

  // A code scanned here must not land in the editor that is opened next.
  useScanner(() => undefined)

  const isSold = computed(() => order.value?.state === ORDER_STATE.sold)
  const isRevoked = computed(() => order.value?.state === ORDER_STATE.revoked)

  async function openNotes() {
    await openOrderNotes(ordersSn, kind)
    await notes.reload()
  }

  const showClientReceipt = ({ clientId, clientName }: SaleOrder) =>
    go('eventmenu.clientDebtDetail', {
      oppositeSideId: clientId,
      clientName,
      clientBanlance: balance.data.value?.banlance,
      detailOrdersSn: ordersSn,
    })

  function openMenu(tap: Event) {
    return showMenu(tap, [
      hasEditor(SALE) && { text: '复制为销售单', icon: 'description-o', run: editor.copyForOrder },
      { text: '选择打印机', icon: 'printer', run: printing.bluetooth },
      { text: '打印预览', icon: 'eye-o', run: printing.preview },
      customPictureItem(order.value && getTotalAmount(order.value)),
      {
        text: '操作记录',
        icon: 'clock-o',
        run: () => go('eventmenu.operationRecords', { orderSn: ordersSn }),
      },
      isSold.value && { text: '撤销单据', icon: 'revoke', danger: true, run: changes.destroyOrder },
    ])
  }

  return {
    ...shown,
    ...printing,
    ...changes,
    ...editor,
    goods,
    isRevoked,
    hasEditor: hasEditor(kind),
    openNotes,
    showClientReceipt,
    openMenu,
  }
}

export type SaleDetail = ReturnType<typeof useSaleDetail>
