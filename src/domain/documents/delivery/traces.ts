import { defineWindow, toastShow, whileHere, withSpinner } from '@/foundation/platform'
import { getCompanyDocument, getDeliveryCompany, getTrace, saveCompanyDocument } from './api'
import { pickExpressCompany } from './companies'
import type { Delivery } from './types'

const openTraceWindow = defineWindow(() => import('./TraceWindow.vue'))

interface Parcel {
  kdnCode?: string
  companyName?: string
  deliverySn?: string
  phone?: string
}

/** The way of a parcel whose carrier is known. The window also tells when there is none yet. */
export async function showTraces({ kdnCode, companyName, deliverySn, phone }: Parcel) {
  if (!kdnCode || !deliverySn) return toastShow('单据异常,无法查询物流')
  const { object, content } = await whileHere(getTrace(kdnCode, deliverySn, { phone }))
  await openTraceWindow({ companyName, deliverySn, trace: object, content })
}

/** The link serves every later parcel of that company too. */
async function linkCompany(id: number, logisticsCompanyId: number) {
  const document = await getCompanyDocument(id)
  const deliveryCompany = { ...document.deliveryCompany, logisticsCompanyId }
  await saveCompanyDocument({ ...document, deliveryCompany })
}

/**
 * The way of a document's goods. Where its company has no carrier yet, the user names it first.
 * Carriers that ask for the receiver's phone get it, unless `withoutPhone`.
 */
export async function showDeliveryTraces(
  delivery: Pick<Delivery, 'deliveryId' | 'deliverySn' | 'contactNumber'>,
  { withoutPhone = false } = {},
): Promise<void> {
  const { deliveryId, deliverySn = '', contactNumber: phone } = delivery
  const receiver = withoutPhone ? undefined : { phone }
  const company = deliveryId && (await whileHere(getDeliveryCompany(deliveryId)))
  if (!company) return
  if (!company.kdnCode) {
    const carrier = await pickExpressCompany()
    if (!carrier) return
    await withSpinner(linkCompany(company.id, carrier.id))
    return showDeliveryTraces(delivery, { withoutPhone })
  }
  const { object, content } = await whileHere(getTrace(company.kdnCode, deliverySn, receiver))
  if (!object) return toastShow(content || '暂无物流轨迹')
  await openTraceWindow({ companyName: company.name, deliverySn, trace: object, content })
}
