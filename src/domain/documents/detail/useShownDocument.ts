import { computed } from 'vue'
import { useLoad, useScreen } from '@/foundation/platform'
import type { DocumentKind } from '../kinds'
import { getOperationLogs } from '../operationRecords/operationsApi'
import { ORDER_STATE, type OrderState } from '../types'
import { useBesides } from './useBesides'

export interface SavedDocument {
  order: { state: OrderState; updateTime?: number; printCounts?: number }
}

/** The document whose number this visit was given. It is fresh on every entry. */
export function useShownDocument<Kind extends DocumentKind, Detail extends SavedDocument>(
  kind: Kind,
  load: (ordersSn: string) => Promise<Detail>,
) {
  const screen = useScreen()
  const params = screen.params as Record<string, unknown>
  const ordersSn = String(params[kind.numberKey])

  /** The document as it is stored now, which is not shown: for a save that has to know it. */
  const readAgain = () => load(ordersSn)
  const detail = useLoad(readAgain)
  screen.onReturn(detail.reload)
  const order = computed((): Detail['order'] | undefined => detail.data.value?.order)
  const isBooked = computed(() => order.value?.state === ORDER_STATE.sold)
  const isRevoked = computed(() => order.value?.state === ORDER_STATE.revoked)

  const { data: record } = useBesides(order, () => isRevoked.value && getOperationLogs(ordersSn))
  const revocation = computed(() => ({
    name: record.value?.operateName,
    time: record.value?.operateTime ?? order.value?.updateTime,
  }))

  /** Shows what the back end has just accepted. */
  function change(header: Partial<Detail['order']>) {
    const shown = detail.data.value
    if (shown) detail.data.value = { ...shown, order: { ...shown.order, ...header } }
  }

  return { kind, ordersSn, detail, order, isBooked, isRevoked, revocation, readAgain, change }
}

export type ShownDocument<Detail extends SavedDocument = SavedDocument> = ReturnType<
  typeof useShownDocument<DocumentKind, Detail>
>
