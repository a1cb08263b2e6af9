import { AppContext } from '@/foundation/core/appContext'
import { go, restart, toastShow, useSave, withSpinner } from '@/foundation/platform'
import { saveQuotation } from './quotations/api'
import type { SentQuotationLine } from './quotations/types'
import { quotationObjection } from './rules/quotations'
import type { SaleClient } from './types'

/** Back leads from the new quotation to the list of all, and not to what it was made of. */
async function showNewQuotation(priceOrderId: number) {
  toastShow('生成报价单成功', { duration: 'short' })
  if (!(await restart('eventmenu.main'))) return
  await go('eventmenu.orderQuotation', { isSaleQuotation: true, priceOrderId })
}

/** Makes a quotation of a document's lines. The document itself stays as it is. */
export function useQuotationMaker() {
  const { run } = useSave()

  return (requestPriceOrderDts: SentQuotationLine[], client: Pick<SaleClient, 'val' | 'text'>) =>
    run(async (ticket) => {
      const objection = quotationObjection(requestPriceOrderDts)
      if (objection) return toastShow(objection)
      const quotation = {
        ...{ clientId: client.val || ('' as const), remark: '', requestPriceOrderDts },
        clientName: client.text || AppContext.noClientName,
      }
      await showNewQuotation(await withSpinner(saveQuotation(quotation, ticket)))
    })
}

export type QuotationMaker = ReturnType<typeof useQuotationMaker>
