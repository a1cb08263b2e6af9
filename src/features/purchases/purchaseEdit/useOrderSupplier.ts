/*
 * Keeps the supplier of an order together with his balance and his pricing. A change of supplier
 * flows two ways: the watch fetches the new balance, while choose loads his offers for the lines
 * and sets them in the store.
 */
import { shallowRef, watch } from 'vue'
import { setting } from '@/domain/company/settings'
import type { EditedDocument } from '@/domain/documents/editor/types'
import { offersForAll } from '@/domain/lines/lineDocument'
import { getSupplierBalance } from '@/features/suppliers/api'
import { pickSupplier } from '@/features/suppliers/pickers/suppliers'
import { showConfirm, useScreen, withSpinner } from '@/foundation/platform'
import { pricingFor } from '../linePolicy'
import type { PurchaseEditorKind } from './editorKind'
import type { PurchaseOpening } from './types'

const wantsHisPrices = () =>
  showConfirm('供应商重新做了选择，是否需要重新刷新明细价格等信息？', {
    buttons: ['保留当前', '刷新折扣'],
  })

/** The order's supplier, what he is owed, and his prices on the lines. */
export function useOrderSupplier(
  { opening, store }: EditedDocument<PurchaseOpening>,
  { document, lastChoices }: PurchaseEditorKind,
) {
  const supplier = shallowRef(opening.supplier)
  /** Missing while it is not known, and where the company does not show it. */
  const balance = shallowRef<number>()

  async function querySupplierBanlance() {
    // Remembers for whom the balance is asked. If the supplier changes during the request, the
    // late answer is dropped and cannot appear beside the wrong name.
    const asked = supplier.value
    balance.value = undefined
    if (!asked || !setting('showDebtAfterSelectingSupplier')) return
    // A failed request leaves the balance unknown and does not disturb the order.
    const owed = await getSupplierBalance(asked.id).catch(() => undefined)
    if (supplier.value === asked) balance.value = owed
  }
  watch(supplier, querySupplierBanlance, { immediate: true })
  useScreen().onStale('balances', querySupplierBanlance)

  async function choose() {
    const selectedId = supplier.value?.id
    const chosen = await pickSupplier({ forOrder: true, selectedId })
    // Cancelling, or picking the same supplier again, changes nothing.
    if (!chosen || chosen.id === selectedId) return
    const pricing = pricingFor(document, chosen)
    // The offers are fetched before anything is changed, so if this fails the old supplier and his
    // pricing stay together.
    const offers = await withSpinner(offersForAll(store, pricing))
    supplier.value = chosen
    store.setPricing(pricing, offers)
    lastChoices.remember({ supplier: chosen })
    // The new pricing is already in force here. The question decides only whether the lines at
    // hand are refreshed too, so an empty order is not asked about.
    if (store.sums.lineCount > 0 && (await wantsHisPrices()))
      store.setPricing(pricing, undefined, true)
  }

  return { supplier, balance, choose }
}

export type OrderSupplier = ReturnType<typeof useOrderSupplier>
