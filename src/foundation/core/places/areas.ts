import { getObject } from '../collections/collections'

export interface Area {
  /** The six-digit code of the administrative division. */
  id: string
  areaName: string
  children: Area[]
  /** Places below it without a code of their own. They stand in the street, and have no id here. */
  uncoded?: Area[]
}

interface AreaOption {
  value: string
  text: string
  children?: AreaOption[]
}

/**
 * The national codes end here, where our table goes on with codes of its own: 台湾省, 香港 and 澳门
 * have no cities, and 东莞市, 中山市, 儋州市 and 嘉峪关市 have no counties.
 */
const LOWEST = ['710000', '810000', '820000', '441900', '442000', '460400', '620200']

const toUncoded = ({ text, children = [] }: AreaOption): Area => ({
  id: '',
  areaName: text,
  children: children.map(toUncoded),
})

function toArea({ value, text, children = [] }: AreaOption): Area {
  const area = { id: value, areaName: text }
  return LOWEST.includes(value)
    ? { ...area, children: [], uncoded: children.map(toUncoded) }
    : { ...area, children: children.map(toArea) }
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
