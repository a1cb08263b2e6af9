import type { Ref } from 'vue'
import { useQuotationMaker } from '@/features/sales/useQuotationMaker'
import { defineWindow, toastShow } from '@/foundation/platform'
import type { SharedGoods } from '../types'
import { quotedGoods } from '../../rules/batchPrices'

const openQuotationMade = defineWindow(() => import('./QuotationMadeWindow.vue'))

/** Makes a quotation of the goods at their temporary prices, which can then be exported. */
export function useSharedQuotation(
  selectedGoods: Readonly<Ref<readonly SharedGoods[]>>,
  { clientId, clientName }: { clientId?: number; clientName?: string },
) {
  const makeQuotation = useQuotationMaker(
    (priceOrderId) => priceOrderId && openQuotationMade({ priceOrderId }),
  )
  return () => {
    if (selectedGoods.value.length === 0) return toastShow('你没有选择商品')
    const client = clientId ? { val: clientId, text: clientName ?? '' } : undefined
    return makeQuotation(quotedGoods(selectedGoods.value), client)
  }
}
