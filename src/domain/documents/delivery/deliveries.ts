import { loadAreas } from '@/foundation/core/places/areas'
import { defineWindow, keepBothInParts } from '@/foundation/platform'
import { goesByCompany, SELF_PICK_UP, withCompany } from '../rules/delivery'
import { getClientDelivery, getDeliveryCompany } from './api'
import type { Delivery } from './types'

/** Answers the changed delivery once it has passed the host's checks. */
export const openDeliveryWindow = defineWindow(() => import('./DeliveryWindow.vue'))

/** With its company and net point as they are now. One that was deleted is left out. */
export async function reloadDeliveryCompany(delivery: Delivery): Promise<Delivery> {
  const { deliveryId } = delivery
  if (!deliveryId || !goesByCompany(delivery)) return delivery
  return { ...delivery, ...withCompany(delivery, await getDeliveryCompany(deliveryId)) }
}

const PLACE = ['recipientProvincesId', 'recipientCityId', 'recipientCountyId', 'toPoint'] as const
const COMPANY = ['deliveryId', 'deliveryNetId', 'deliveryNetPhone'] as const

/** Company and net point are stored by their ids alone. */
const withoutRecords = ({ deliveryCompany, deliveryNet, ...stored }: Delivery): Delivery => stored

/** What `keepBoth` does, for a delivery that a colleague may have changed since the window was opened. */
export async function keepBothDeliveries(
  stored: Delivery,
  opened: Delivery,
  edited: Delivery,
): Promise<Delivery> {
  const { lay, ask } = keepBothInParts()
  const { id, optimisticLockVersion, ...entered } = withoutRecords({ ...opened, ...edited })
  // A waybill number or an address would go unsaid with goods that are picked up now.
  const isOtherKind = stored.deliveryType !== opened.deliveryType
  const whole = lay(
    withoutRecords(stored),
    withoutRecords(opened),
    withoutRecords(edited),
    isOtherKind ? [Object.keys(entered) as (keyof typeof entered)[]] : [PLACE, COMPANY],
    opened,
  )
  await ask()
  return reloadDeliveryCompany(whole)
}

/** How goods usually reach this client. */
export async function getClientDeliveryInfo(clientId: number): Promise<Delivery> {
  const { deliveryType, ...stored } = (await getClientDelivery(clientId)) ?? {}
  return deliveryType ? reloadDeliveryCompany({ ...stored, deliveryType }) : SELF_PICK_UP
}

/** The table is large, and only a delivery by a company needs it to be checked and sent. */
export const areasFor = async (delivery: Delivery) => (goesByCompany(delivery) ? loadAreas() : [])
