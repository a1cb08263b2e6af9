import { uniqueArray } from '@/foundation/core/collections/collections'
import type {
  CompanySpecValue,
  ImportSku,
  ImportSpecValue,
  SkuSpecValue,
  SpecEntry,
} from '../types'
import { isSameSku } from './skus'
import { specKeyOf } from './specs'

// The specs of one SKU while the user chooses them.

export const hasValue = (entry: SpecEntry): entry is SkuSpecValue =>
  entry.vid !== undefined && entry.vname !== undefined

/** A value goes to the spec that it belongs to. */
export const withSpecValue = (
  entries: readonly SpecEntry[],
  { id, name, propertyId }: CompanySpecValue,
): SpecEntry[] =>
  entries.map((entry) => (entry.pid === propertyId ? { ...entry, vid: id, vname: name } : entry))

/** The spec takes the place of `replaced`, or comes last. */
export function withSpec(
  entries: readonly SpecEntry[],
  { id, name }: { id: number; name: string },
  replaced?: SpecEntry,
): SpecEntry[] {
  if (entries.some(({ pid }) => pid === id)) return [...entries]
  const fresh: SpecEntry = { pid: id, pname: name }
  return replaced
    ? entries.map((entry) => (entry.pid === replaced.pid ? fresh : entry))
    : [...entries, fresh]
}

/** The values of a spec with which the SKU would be one of `skus`. */
export const takenValueIds = (
  entries: readonly SpecEntry[],
  { pid, unitId }: { pid: number; unitId?: number },
  { skuList, skuPropertyValue }: { skuList: ImportSku[]; skuPropertyValue: ImportSpecValue[] },
): number[] =>
  skuPropertyValue.flatMap(({ id, name, pid: propertyId }) => {
    if (propertyId !== pid) return []
    const specs = withSpecValue(entries, { id, name, propertyId })
    const sku = { propertyKey: specKeyOf(specs.filter(hasValue)), unitId }
    return specs.every(hasValue) && skuList.some((one) => isSameSku(one, sku)) ? id : []
  })

export type NewSpecValue = Omit<CompanySpecValue, 'id'>

/**
 * Gives the specs without a value the one that the paper names. A name that the company does not
 * know becomes a new value of the next spec that still lacks one.
 */
export function readSpecNames(
  entries: readonly SpecEntry[],
  names: readonly string[],
  known: readonly CompanySpecValue[],
): { entries: SpecEntry[]; newValues: NewSpecValue[] } {
  const read = entries.map((entry) => {
    const value = known.find(
      ({ name, propertyId }) => propertyId === entry.pid && names.includes(name),
    )
    return hasValue(entry) || !value ? entry : { ...entry, vid: value.id, vname: value.name }
  })
  const unknown = uniqueArray(names).filter(
    (name) => name && !known.some((value) => value.name === name),
  )
  const bare = read.filter((entry) => !hasValue(entry))
  return {
    entries: read,
    newValues: bare.flatMap(({ pid }, place) => {
      const name = unknown[place]
      return name ? { name, propertyId: pid } : []
    }),
  }
}
