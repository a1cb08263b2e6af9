/*
 * Copies the address of a sale's delivery into the client's record, if the switch kept on this
 * device is on. The copy loads the client, lays the delivery's area and street over her, spells
 * the full address from the result and saves her whole.
 */
import { type Delivery, DeliveryServiceType } from '@/domain/documents/delivery/types'
import { addressFieldOf, recipientAreaIds } from '@/domain/documents/rules/delivery'
import { getClient, updateClient } from '@/features/clients/api'
import { getUserAccResource } from '@/foundation/core/appContext'
import { isRequestFailure } from '@/foundation/core/http'
import { remembered } from '@/foundation/core/remembered'
import { spellAddress } from '@/foundation/core/places/addressTexts'
import { type AreaFields, areaFields } from '@/foundation/core/places/areaFields'
import { showAlert, toastShow } from '@/foundation/platform'

export const isSynClientInfo = remembered('isSynClientInfo', {
  for: 'device',
  as: ['true', 'false'],
})

export async function saveSyncClientInfo(isOn: boolean) {
  isSynClientInfo.value = isOn
  if (!isOn) return
  await showAlert('出售后，单据中发货方式的收件人详细地址、配送说明将会同步至客户地址', {
    title: '您开启了同步至客户地址',
  })
}

/** Area and street are one place: the street of another town never joins the client's old area. */
function areaOf(delivery: Delivery): AreaFields {
  const hasArea = addressFieldOf(delivery) === 'toPoint' && delivery.recipientProvincesId
  // Spread over the client, an empty object leaves her area alone, while an area that ends at the
  // province brings empty city and county ids that replace her old ones.
  return hasArea ? areaFields(recipientAreaIds(delivery)) : {}
}

/** After a sale, where the user has asked for it. */
export async function copyAddressToClient(clientId: number, delivery: Delivery) {
  const address = delivery[addressFieldOf(delivery)]?.trim()
  if (!isSynClientInfo.value || delivery.deliveryType === DeliveryServiceType.selfPickUp) return
  // An id of 0 means there is no record to write to, and a blank street would wipe the one she
  // has.
  if (!clientId || !address || !getUserAccResource('clientEdit')) return
  try {
    const client = await getClient(clientId)
    const moved = { ...client, ...areaOf(delivery), address }
    await updateClient({ ...moved, addressDetail: await spellAddress(moved) })
  } catch (error) {
    // Only a failed request ends in a toast; any other error goes on to the caller.
    if (!isRequestFailure(error)) throw error
    toastShow('同步至客户地址失败！')
  }
}
