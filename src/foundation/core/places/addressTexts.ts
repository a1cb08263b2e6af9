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

/** Province, city, county and the rest in one text. Without the table of areas, the rest alone. */
export async function getAddressName({ provinceId, cityId, countyId, address }: Address) {
  const path = findArea(await loadAreas().catch(() => []), [countyId, cityId, provinceId])
  return path.map(({ areaName }) => areaName).join('') + (address?.trim() ?? '')
}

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
