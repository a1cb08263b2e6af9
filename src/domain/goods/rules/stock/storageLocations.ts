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

export const locationNamesOf = (entries: StorageLocations[]) =>
  entries.flatMap((entry) => entry.storageLocationNames)
