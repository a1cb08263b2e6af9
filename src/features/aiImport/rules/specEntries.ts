import type { ImportSku, SkuIdentity, SkuSpecValue, SpecEntry } from '../types'
import { isSameSku } from './skus'
import { specKeyOf } from './specs'

// The specs of one SKU while the user chooses them.

export const hasValue = (entry: SpecEntry): entry is SkuSpecValue =>
  entry.vid !== undefined && entry.vname !== undefined

/** A value goes to the spec that it belongs to. */
export const withSpecValue = (
  entries: readonly SpecEntry[],
  { id, name, propertyId }: { id: number; name: string; propertyId: number },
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

/** The values of a spec with which the SKU would be one that is there already. */
export function takenValueIds(
  entries: readonly SpecEntry[],
  pid: number,
  unitId: number | undefined,
  taken: readonly Pick<ImportSku, 'propertyKey' | 'unitId'>[],
  values: readonly { id: number; name: string; pid: number }[],
): number[] {
  const isTaken = (sku: SkuIdentity) => taken.some((one) => isSameSku(one, sku))
  return values
    .filter((value) => {
      const specs = entries.map((entry) =>
        value.pid === pid && entry.pid === pid
          ? { ...entry, vid: value.id, vname: value.name }
          : entry,
      )
      return (
        value.pid === pid &&
        specs.every(hasValue) &&
        isTaken({ propertyKey: specKeyOf(specs.filter(hasValue)), unitId })
      )
    })
    .map(({ id }) => id)
}
