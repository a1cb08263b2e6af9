import { computed, ref } from 'vue'
import { useLoad, useScreen } from '@/foundation/platform'
import { getOrderPrintCounts } from '@/domain/printing/BluetoothPrintService'
import { getOrder, getOrderImages } from '../api'
import { getPostilList } from '@/domain/documents/notes/notesApi'
import { getOperationLogs } from '@/domain/documents/operationRecords/operationsApi'
import { kindOfState } from '../orderKinds'
import { getClientBanlance } from '@/features/clients/api'
import type { SaleOrder } from '../types'
import { ORDER_STATE } from '@/domain/documents/types'
import { useBesides } from './useBesides'

/** The order of this visit with all that is shown beside it. It is fresh on every entry. */
export function useShownOrder() {
  const screen = useScreen<'eventmenu.saleDetail'>()
  const kind = kindOfState(screen.name)
  const { ordersSn } = screen.params

  const detail = useLoad(() => getOrder(ordersSn, kind.itemType))
  screen.onReturn(detail.reload)
  const order = computed(() => detail.data.value?.order)

  const notes = useBesides(order, () => getPostilList(ordersSn))
  const images = useBesides(order, ({ id }) => getOrderImages(id))
  const balance = useBesides(order, ({ clientId }) => clientId > 0 && getClientBanlance(clientId))
  const revoke = useBesides(
    order,
    ({ state }) => state === ORDER_STATE.revoked && getOperationLogs(ordersSn),
  )

  // Kept apart, since a load that set out before the print was counted may answer after it.
  const countedPrints = ref(0)
  const printCounts = computed(() => Math.max(order.value?.printCounts ?? 0, countedPrints.value))
  screen.on('refreshSaleOrderPrintCounts', async ({ sn }) => {
    if (sn === ordersSn) countedPrints.value = (await getOrderPrintCounts([sn])).get(sn) ?? 0
  })

  /** Shows what the back end has just accepted. */
  function change(header: Partial<SaleOrder>) {
    const shown = detail.data.value
    if (shown) detail.data.value = { ...shown, order: { ...shown.order, ...header } }
  }

  return { kind, ordersSn, detail, order, notes, images, balance, revoke, printCounts, change }
}

export type ShownOrder = ReturnType<typeof useShownOrder>
