import { AppContext } from '@/foundation/core/appContext'
import { go, toastShow, useSave, useScreen, withSpinner } from '@/foundation/platform'
import { saveQuotation } from './quotations/api'
import type { SentQuotationLine } from './quotations/types'
import { quotationObjection } from './rules/quotations'
import type { SaleClient } from './types'

/**
 * Makes a quotation of a document's lines, and then goes to it unless `show` does something else.
 * The document itself stays as it is: what is unsaved of it is on the device.
 */
export function useQuotationMaker(show?: (priceOrderId?: number) => unknown) {
  const { home } = useScreen()
  const { run } = useSave()

  /** Back leads from the new quotation to the list of all, and not to what it was made of. */
  async function showNewQuotation(priceOrderId?: number) {
    if (!(await home({ asksItself: false }))) return
    await go('eventmenu.orderQuotation', { isSaleQuotation: true, priceOrderId })
  }

  /** A document without a client has one without a name; what is no document has none. */
  return (requestPriceOrderDts: SentQuotationLine[], client?: Pick<SaleClient, 'val' | 'text'>) =>
    run(async (ticket) => {
      const objection = quotationObjection(requestPriceOrderDts)
      if (objection) return toastShow(objection)
      const quotation = {
        clientId: client?.val || ('' as const),
        remark: '',
        requestPriceOrderDts,
        clientName: client ? client.text || AppContext.noClientName : '',
      }
      const priceOrderId = await withSpinner(saveQuotation(quotation, ticket))
      toastShow('生成报价单成功', { duration: 'short' })
      await (show ?? showNewQuotation)(priceOrderId)
    })
}

export type QuotationMaker = ReturnType<typeof useQuotationMaker>
