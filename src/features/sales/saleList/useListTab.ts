/*
 * Holds the state tab of an order list in a ref and, for sales only, carries it between visits
 * through a key made for the user. The stored value is read once, at setup; nothing is written
 * until the caller runs rememberTab.
 */
import { setting } from '@/domain/company/settings'
import { userKey } from '@/foundation/core/accountStore'
import { ref } from 'vue'
import { localStore } from '@/foundation/core/keyValueStore'
import type { OrderKind } from '../orderKinds'
import { LIST_STATE, ORDER_STATE } from '@/domain/documents/types'

/** The state that the list shows. The sale list opens on the one that its user looked at last. */
export function useListTab(kind: OrderKind, queryState?: number) {
  const tabs: { state: number; text: string }[] = [
    { state: LIST_STATE.notRevoked, text: '有效' },
    { state: ORDER_STATE.sold, text: kind.texts.booked },
    { state: ORDER_STATE.draft, text: '草稿' },
    { state: ORDER_STATE.revoked, text: '已撤销' },
    { state: LIST_STATE.all, text: '全部' },
  ]
  const key = userKey('saleListQueryState_')
  const isRemembered = !kind.isReturn && !setting('isDisabledSaleListTabState')
  const last = isRemembered
    ? tabs.find(({ state }) => String(state) === localStore.get(key))
    : undefined
  // With `??` a passed state of 0 still wins over the remembered one. A stored text that matches
  // no tab counts as none.
  const tab = ref(queryState ?? last?.state ?? LIST_STATE.notRevoked)

  function rememberTab() {
    if (isRemembered) localStore.set(key, String(tab.value))
  }

  return { tabs, tab, rememberTab }
}
