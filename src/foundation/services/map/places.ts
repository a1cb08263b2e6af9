/*
 * Turns what the map service reports about a point into the app's own area ids and a readable
 * description. Replies may lack fields or hold null, so both functions fall back to empty text.
 */
import type { Sent } from '@/foundation/core/http/sent'
import { findArea } from '@/foundation/core/places/addressTexts'
import { areaFields } from '@/foundation/core/places/areaFields'
import type { Area } from '@/foundation/core/places/areas'

export interface Place {
  name: string
  address: string
  /** Longitude, a comma and latitude. */
  lonlat: string
}

type Nearest = 'poi' | 'address' | 'road'

export type AddressComponent = Record<Nearest | 'town' | 'street' | 'name', string> &
  Record<`${Nearest}_distance`, number> &
  Record<`${Nearest}_position` | `${'county' | 'city' | 'province'}_code`, string>

export interface PlaceDetails {
  formatted_address: string
  addressComponent: AddressComponent
}

/** The lowest level that our table knows decides, and the levels above it are our table's. */
export function areaOfPlace(areas: readonly Area[], place: Sent<AddressComponent>) {
  // Lowest level first, cut to six digits: 156330199 becomes 330199, and a missing code becomes
  // empty text.
  const codes = [place.county_code, place.city_code, place.province_code]
  const ids = codes.map((code) => String(code ?? '').slice(-6))
  return areaFields(findArea(areas, ids).map(({ id }) => id))
}

/** The town and the nearest landmark, as in "崇文门外街道崇文门西大街社区西北约5米". */
export function makeFormattedAddress(place: Sent<AddressComponent>): string {
  const town = place.town || place.street || ''
  const names = { poi: place.poi || place.name, address: place.address, road: place.road }
  // The order of kinds decides, not the distances: a named landmark wins even over a closer road.
  const nearest = (['poi', 'address', 'road'] as const).find((kind) => names[kind])
  if (!nearest) return town
  const [distance, direction] = [place[`${nearest}_distance`], place[`${nearest}_position`]]
  // A distance of 0 or a missing direction drops the whole ending.
  return `${town}${names[nearest]}${distance && direction ? `${direction}约${distance}米` : ''}`
}
