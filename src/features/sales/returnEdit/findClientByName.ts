/*
 * Resolves a typed name to a client, or throws a RequestError whose message names the client, the
 * store and at most six leading characters of the phone.
 */
import { getClientIsOtherSalerOrStore } from '@/features/clients/api'
import { getClientsByClientName } from '@/features/clients/searchApi'
import { RequestError } from '@/foundation/core/http'
import type { NameCheck } from '../orderClient/useOrderClient'

/** A client whom the search has not listed may be another shop's, and is then refused. */
export const findClientByName: NameCheck = async (name, { clientId, isListed }) => {
  const named = await getClientsByClientName(name)
  // Names may be shared, so the client already chosen wins over the first match.
  const client = named.find(({ val }) => val === clientId) ?? named[0]
  const hidden = client && !isListed && (await getClientIsOtherSalerOrStore(name))
  if (!hidden) return client
  const phone = hidden.cellphone ? `${hidden.cellphone.slice(0, 6)}****，` : ''
  const who = `名称为${hidden.clientName}（${phone}${hidden.storeName}）的客户`
  const message = `${who}你无法查看，无法创建该客户的销售单，请联系管理员处理`
  throw new RequestError('refused', { message })
}
