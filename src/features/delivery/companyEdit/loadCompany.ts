import { getCompanyDocument, getExpressCompanies } from '@/domain/documents/delivery/api'
import { type CompanyDocument, DeliveryServiceType } from '@/domain/documents/delivery/types'
import { unlessFailed } from '@/foundation/core/http'
import { getDefaultSender, getSender } from '../senderApi'

export type CompanyDraft = CompanyDocument['deliveryCompany']

/** The company's own sender. One without a sender, or whose sender is gone, gets the default one. */
export const senderOf = async (id?: number | null) =>
  (id ? await getSender(id) : undefined) ?? getDefaultSender()

/** A saved company, or a new one of that kind. */
export async function loadCompany(id?: number, deliveryType: number = DeliveryServiceType.normal) {
  const fresh: CompanyDocument = {
    deliveryCompany: { name: '', deliveryType, siteUrl: '' },
    netPoints: [],
  }
  const [document, carriers] = await Promise.all([
    id ? getCompanyDocument(id) : fresh,
    unlessFailed(getExpressCompanies()),
  ])
  const sender = await unlessFailed(senderOf(document.deliveryCompany.deliverySenderId))
  return { document, carriers, sender }
}

export type LoadedCompany = Awaited<ReturnType<typeof loadCompany>>
