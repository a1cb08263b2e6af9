import { getObject } from '../collections/collections'

export interface Area {
  /** The six-digit code of the administrative division. */
  id: string
  areaName: string
  children: Area[]
}

interface AreaOption {
  value: string
  text: string
  children?: AreaOption[]
}

function toArea({ value, text, children = [] }: AreaOption): Area {
  return { id: value, areaName: text, children: children.map(toArea) }
}

let provinces: Area[] | undefined

/** The provinces with their cities and counties. The table is large, so it loads on first use. */
export async function loadAreas(): Promise<Area[]> {
  provinces ??= (await import('@vant/area-data')).useCascaderAreaData().map(toArea)
  return provinces
}

/** The names of province, city and county; empty where unknown, or when the table cannot load. */
export async function getAreaByCode(
  codes: readonly (string | number | null | undefined)[],
): Promise<[province: string, city: string, county: string]> {
  const areas = await loadAreas().catch((error: unknown) => console.error(error))
  const province = getObject(areas ?? [], 'id', codes[0])
  const city = getObject(province?.children, 'id', codes[1])
  const county = getObject(city?.children, 'id', codes[2])
  return [province?.areaName ?? '', city?.areaName ?? '', county?.areaName ?? '']
}
