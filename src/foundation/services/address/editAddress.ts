import type { AreaFields } from '@/foundation/core/places/areaFields'
import { defineWindow } from '@/foundation/platform'

export interface AddressForm extends Required<AreaFields> {
  /** The part below the county. */
  address: string
  lng: number | string
  lat: number | string
  /** A client's or a store's. */
  clientName: string
  cellphone: string
}

export interface EditAddressResult extends AddressForm {
  /** Area and address in one text. */
  addressDetail: string
}

/** Sets an address on the map, by search, by hand or from a pasted text. */
export const showEditAddressPopup = defineWindow(() => import('./AddressPopup.vue'))
