import { getObject } from '../collections/collections'
import { loadAreas, type Area } from './areas'

type AreaId = string | number | null | undefined

export interface Address {
  provinceId?: AreaId
  cityId?: AreaId
  countyId?: AreaId
  /** The part below the county. */
  address?: string | null
}

function pathTo(areas: readonly Area[], id: string): Area[] {
  for (const area of areas) {
    if (area.id === id) return [area]
    const below = pathTo(area.children, id)
    if (below.length > 0) return [area, ...below]
  }
  return []
}

/** From the province down to the first of these ids that the table knows. */
export function findArea(areas: readonly Area[], ids: readonly AreaId[]): Area[] {
  const paths = ids.filter(Boolean).map((id) => pathTo(areas, String(id)))
  return paths.find((path) => path.length > 0) ?? []
}

/**
 * Province, city, county and the rest in one text, as records keep it. It fails without the table of
 * areas, or a save would cut the address down to the rest.
 */
export async function spellAddress({ provinceId, cityId, countyId, address }: Address) {
  const ids = [countyId, cityId, provinceId].filter(Boolean)
  const path = ids.length > 0 ? findArea(await loadAreas(), ids) : []
  return path.map(({ areaName }) => areaName).join('') + (address?.trim() ?? '')
}

/** The same for the reader, who gets the rest alone where the table cannot be had. */
export const getAddressName = (place: Address): Promise<string> =>
  spellAddress(place).catch(() => place.address?.trim() ?? '')

/** For the reader. 北京市, 天津市, 上海市 and 重庆市 are province and city in one, and stand there once. */
export const cityOnce = (address?: string | null) => (address ?? '').replace(/^(\S+?市) ?\1/, '$1')

/** What to tell the user when an area stops above a level that exists. */
export function missingAreaLevel(
  areas: readonly Area[],
  [provinceId, cityId, countyId]: readonly AreaId[],
): string | undefined {
  const cities = getObject(areas, 'id', provinceId)?.children ?? []
  if (cities.length > 0 && !cityId) return '地区城市不能为空'
  const counties = getObject(cities, 'id', cityId)?.children ?? []
  return counties.length > 0 && !countyId ? '地区区县不能为空' : undefined
}
