import type { Area } from '@/foundation/core/places/areas'
import type { WheelSet } from './wheelSet'

/** Province, city and district, as far as the tree goes. */
export interface ChosenArea {
  areaDataId: string[]
  areaData: string[]
}

/** Each level is asked for by id or name. One that is not found there becomes the first. */
export function fitAreaWheels(tree: readonly Area[], wanted: readonly string[]): WheelSet {
  const wheels: WheelSet = { columns: [], values: [] }
  let level = tree
  for (const part of [wanted[0], wanted[1], wanted[2]]) {
    const area = level.find(({ id, areaName }) => id === part || areaName === part) ?? level[0]
    if (!area) break
    wheels.columns.push(level.map(({ id, areaName }) => ({ value: id, text: areaName })))
    wheels.values.push(area.id)
    level = area.children
  }
  return wheels
}

export function areaOfWheels({ columns, values }: WheelSet): ChosenArea {
  const nameOf = (id: string, level: number) => columns[level]?.find((item) => item.value === id)
  return { areaDataId: values, areaData: values.map((id, level) => nameOf(id, level)?.text ?? '') }
}
