import { setting } from '@/domain/company/settings'
import { stateTabs } from '@/domain/documents/list/useDocumentList'
import { userKey } from '@/foundation/core/accountStore'
import { localStore } from '@/foundation/core/keyValueStore'
import type { OrderKind } from '../orderKinds'

/** The sale list opens on the tab that its user looked at last. */
export function rememberedTab(kind: OrderKind) {
  const key = userKey('saleListQueryState_')
  const isKept = !kind.isReturn && !setting('isDisabledSaleListTabState')
  return {
    read: () =>
      stateTabs(kind).find(({ value }) => isKept && String(value) === localStore.get(key))?.value,
    write(state: number) {
      if (isKept) localStore.set(key, String(state))
    },
  }
}
