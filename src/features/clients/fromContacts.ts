import { AppContext } from '@/foundation/core/appContext'
import type { CreateFromContacts } from '@/foundation/services/contactImport/types'
import { createClients, getUserTerms } from './api'

/** They belong to the user who imports them, and to her store. */
export const clientsFromContacts: CreateFromContacts = async (contacts, ticket) => {
  const userId = AppContext.mainUserInfo?.id
  const { storeId } = await getUserTerms(userId)
  const terms = { discount: 100, showOrder: 100, userId, storeId }
  return createClients(
    contacts.map(({ name, mobile }) => ({ ...terms, clientName: name, cellphone: mobile })),
    ticket,
  )
}
