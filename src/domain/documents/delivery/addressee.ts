import { computed } from 'vue'
import type { AreaFields } from '@/foundation/core/places/areaFields'

/** Who gets a parcel, or sends it, and where. */
export interface Addressee extends AreaFields {
  name?: string
  phone?: string
  street?: string
}

/** A record's own names for these fields. */
export type AddresseeKeys<Held> = Record<keyof Addressee, keyof Held>

/** The model of an `AddresseeForm`: it reads and writes a reactive record under its own names. */
export function useAddressee<Held extends object>(record: () => Held, keys: AddresseeKeys<Held>) {
  const pairs = Object.entries(keys) as [keyof Addressee, keyof Held][]
  return computed<Addressee>({
    get: () => Object.fromEntries(pairs.map(([field, key]) => [field, record()[key] ?? undefined])),
    set(addressee) {
      const given = pairs.filter(([field]) => addressee[field] !== undefined)
      Object.assign(
        record(),
        Object.fromEntries(given.map(([field, key]) => [key, addressee[field]])),
      )
    },
  })
}
