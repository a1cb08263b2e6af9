import type { EshopArea, EshopConsignee } from '../types'

type Named = Pick<EshopConsignee, 'province' | 'city' | 'district'>
type Chosen = Partial<Record<keyof Named, EshopArea>>

/** In the list of areas, this is above all provinces. */
const COUNTRY = 1

export const LEVELS = [
  { key: 'province', label: '省份', parentOf: () => COUNTRY },
  { key: 'city', label: '城市', parentOf: ({ province }: Chosen) => province?.id },
  { key: 'district', label: '区县', parentOf: ({ city }: Chosen) => city?.id },
] as const

export type Level = (typeof LEVELS)[number]

/** The areas that a consignee's names mean, each sought within the one above. */
export function chosenAreas(areas: readonly EshopArea[], names: Named): Chosen {
  return LEVELS.reduce<Chosen>((chosen, { key, parentOf }) => {
    const pid = parentOf(chosen)
    const area = areas.find((each) => each.pid === pid && each.areaName === names[key])
    return { ...chosen, [key]: area }
  }, {})
}

/** Another province has other cities, and another city other districts. */
export function withArea(key: keyof Named, areaName: string): Partial<Named> {
  const below = LEVELS.slice(LEVELS.findIndex((level) => level.key === key) + 1)
  return { ...Object.fromEntries(below.map((level) => [level.key, ''])), [key]: areaName }
}
