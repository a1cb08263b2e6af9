import { getCompanyDocument, getExpressCompanies } from '@/domain/documents/delivery/api'
import { type CompanyDocument, DeliveryServiceType } from '@/domain/documents/delivery/types'
import { getDefaultSender, getSender } from '../senderApi'

export type CompanyDraft = CompanyDocument['deliveryCompany']

/** A saved company, or a new one of that kind. One without a sender starts with the default one. */
export async function loadCompany(id?: number, deliveryType: number = DeliveryServiceType.normal) {
  const fresh: CompanyDocument = { deliveryCompany: { name: '', deliveryType, siteUrl: '' } }
  const [document, carriers, defaultSender] = await Promise.all([
    id ? getCompanyDocument(id) : fresh,
    getExpressCompanies(),
    getDefaultSender(),
  ])
  const { deliverySenderId } = document.deliveryCompany
  const ownSender = deliverySenderId ? await getSender(deliverySenderId) : undefined
  return { document, carriers, sender: ownSender ?? defaultSender }
}

export type LoadedCompany = Awaited<ReturnType<typeof loadCompany>>
