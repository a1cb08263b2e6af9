/*
 * Puts together the editor of a return: document, heading, client, delivery, lines, promotions and
 * money, in an order in which each part gets the earlier ones it reads. It also remembers the
 * depot and the first payment for the next return. Where both change in the same flush, only the
 * depot is remembered, as the account may just have followed it.
 */
import { watch } from 'vue'
import { editDocument } from '@/domain/documents/editor/editedDocument'
import { useHeading } from '@/domain/documents/editor/useHeading'
import { getClientIsOtherSalerOrStore } from '@/features/clients/api'
import { getClientsByClientName } from '@/features/clients/searchApi'
import { RequestError } from '@/foundation/core/http'
import { useOrderDelivery } from '../orderDelivery/useOrderDelivery'
import { lastReturnChoices } from '../lastOrder'
import { type NameCheck, useOrderClient } from '../orderClient/useOrderClient'
import { useOrderPromotions } from '../promotions/useOrderPromotions'
import { RETURN_EDITOR, type ReturnOpening } from './opening'
import { useReturnable } from './useReturnable'
import { useReturnLines } from './useReturnLines'
import { useReturnMoney } from './useReturnMoney'

/** A client whom the search has not listed may be another shop's, and is then refused. */
const findClientByName: NameCheck = async (name, { clientId, isListed }) => {
  const named = await getClientsByClientName(name)
  // Several clients can share a name, so the one with the known id goes before the first match.
  const client = named.find(({ val }) => val === clientId) ?? named[0]
  // Asked only for a client who was found but not listed. A name that finds nobody returns
  // undefined without a second request.
  const hidden = client && !isListed && (await getClientIsOtherSalerOrStore(name))
  if (!hidden) return client
  // Only the first six characters of the number are shown, and nothing where there is none.
  const phone = hidden.cellphone ? `${hidden.cellphone.slice(0, 6)}****，` : ''
  const who = `名称为${hidden.clientName}（${phone}${hidden.storeName}）的客户`
  const message = `${who}你无法查看，无法创建该客户的销售单，请联系管理员处理`
  throw new RequestError('refused', { message })
}

/** The return with the parts that fill it in. Each builds on those before it. */
export function useReturnParts(opening: ReturnOpening) {
  const order = editDocument(RETURN_EDITOR, opening, 'sale_return_edit')
  const heading = useHeading(order)
  const client = useOrderClient(order, findClientByName)
  const delivery = useOrderDelivery(order, client, { isReturn: true })
  // Passed on as a function, so that the parts read the client chosen at the moment and can watch
  // for a change.
  const clientId = () => client.saleClient.value.val
  const returnable = useReturnable(order, clientId)
  const lines = useReturnLines({ ...order, heading, returnable }, clientId)
  const offers = useOrderPromotions(order, client, { takesCoupons: false, pointsGrow: false })
  const money = useReturnMoney({ ...order, heading }, client, offers)

  // An account that merely follows the warehouse was not chosen, and is not remembered.
  watch(
    [heading.depot, () => money.paying.payments.value[0]?.accountId],
    ([depot], [depotBefore]) =>
      lastReturnChoices.remember(
        depot === depotBefore ? { payments: money.paying.payments.value.slice(0, 1) } : { depot },
      ),
    { flush: 'post' },
  )

  // The money parts are spread out, so the save code reads paying and isDueToShop directly from
  // the result.
  return { ...order, heading, client, delivery, returnable, lines, offers, ...money }
}

export type ReturnParts = ReturnType<typeof useReturnParts>
