/** The key of lines whose goods have no storage location. */
export const NO_LOCATION = ''

/** In the order of the shelves, those without a location last. A line stands at each of its locations. */
export function getGoodsGroupByStorageLocation<Line extends { storageLocations: string[] }>(
  lines: readonly Line[],
): Map<string, Line[]> {
  const groups = new Map<string, Line[]>()
  for (const line of lines) {
    for (const name of line.storageLocations.length > 0 ? line.storageLocations : [NO_LOCATION]) {
      groups.set(name, [...(groups.get(name) ?? []), line])
    }
  }
  const inShelfOrder = [...groups].sort(
    ([a], [b]) => Number(!a) - Number(!b) || a.localeCompare(b, 'zh', { numeric: true }),
  )
  return new Map(inShelfOrder)
}
