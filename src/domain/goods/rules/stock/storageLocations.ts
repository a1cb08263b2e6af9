import type { StorageLocations } from '../../types/stock'

export const MAX_LOCATIONS = 3

/** Without blank and repeated names, and without the warehouses that have none left. */
export function namedLocations(entries: StorageLocations[]): StorageLocations[] {
  return entries
    .map(({ storehouseId, storageLocationNames: names }) => ({
      storehouseId,
      storageLocationNames: [...new Set(names.map((name) => name.trim()).filter(Boolean))],
    }))
    .filter((entry) => entry.storageLocationNames.length > 0)
}

/** `edited` are those in the warehouses that a user sees. Those in others are not hers to drop. */
export const withUnseen = (
  edited: StorageLocations[],
  before: StorageLocations[],
  seen: readonly { id: number }[],
) => [
  ...edited,
  ...before.filter(({ storehouseId }) => seen.every(({ id }) => id !== storehouseId)),
]

export const locationNamesOf = (entries: StorageLocations[]) =>
  entries.flatMap((entry) => entry.storageLocationNames)
