import { setting } from '@/domain/company/settings'
import { stateTabs } from '@/domain/documents/list/useDocumentList'
import { remembered } from '@/foundation/core/remembered'
import type { OrderKind } from '../orderKinds'

const lastState = remembered('saleListQueryState_', { for: 'user' })

/** The sale list opens on the tab that its user looked at last. */
export function rememberedTab(kind: OrderKind) {
  const isKept = !kind.isReturn && !setting('isDisabledSaleListTabState')
  return {
    read: () =>
      stateTabs(kind).find(({ value }) => isKept && String(value) === lastState.value)?.value,
    write(state: number) {
      if (isKept) lastState.value = String(state)
    },
  }
}
