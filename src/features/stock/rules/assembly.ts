/*
 * Works out what goods put together into kits cost, and turns a kit and its components into the
 * lines of a save. Each unit cost is cut to four places before it is multiplied, so a line's total
 * agrees with the unit cost sent beside it. `linesToSend` checks both sides first and answers with
 * a string instead of lines when they cannot go, so callers must tell the two apart.
 */
import { cut, type Numeric, product, quotient, sumBy, toBig } from '@/foundation/core/numbers/exact'
import { ASSEMBLY_TYPE, type AssemblyType, type SentAssemblyLine, SIDE } from '../assembly/types'

export const COST_PLACES = 4

export const TYPE_TEXTS = {
  [ASSEMBLY_TYPE.assemble]: { name: '组装单', action: '组装' },
  [ASSEMBLY_TYPE.disassemble]: { name: '拆卸单', action: '拆卸' },
}

export type Side = keyof typeof SIDE

export const SIDE_NAMES: Record<Side, string> = { kit: '组合件', component: '子件' }

/** What leaves the warehouse, then what comes in. */
export const sidesOf = (type: AssemblyType): [taken: Side, given: Side] =>
  type === ASSEMBLY_TYPE.disassemble ? ['kit', 'component'] : ['component', 'kit']

export interface Part {
  goodsSn: string
  quantity: number
  unitCost?: Numeric
}

/**
 * A missing cost gives '0.0000'. As the cut comes first, `toFixed` only pads and cannot round up.
 */
export const fixNum4 = (cost: Numeric) => toBig(cut(cost, COST_PLACES)).toFixed(COST_PLACES)

export const totalCostOf = (parts: readonly Part[]) =>
  sumBy(parts, ({ unitCost, quantity }) => product(fixNum4(unitCost), quantity))

/** What one assembled kit costs: its share of all that goes into them. */
export const assembledCost = (components: readonly Part[], kitQuantity: number) =>
  kitQuantity > 0 ? cut(quotient(totalCostOf(components), kitQuantity), COST_PLACES) : 0

function toSent(part: Part, side: Side): SentAssemblyLine {
  const { goodsSn, quantity, unitCost } = part
  const totalCost = totalCostOf([part]).toNumber()
  return { goodsSn, quantity, unitCost: fixNum4(unitCost), totalCost, type: SIDE[side] }
}

/** The lines of a save, or what is wrong with them. */
export function linesToSend([kit]: readonly Part[], components: readonly Part[]) {
  // Without a kit this compares with undefined and matches no component, so the next check
  // answers.
  if (components.some(({ goodsSn }) => goodsSn === kit?.goodsSn)) {
    return '组合件和子件中的商品不允许相同！'
  }
  if (!kit || components.length === 0) return '请检查商品信息'
  return {
    assemblyGoods: toSent(kit, 'kit'),
    subGoods: components.map((part) => toSent(part, 'component')),
  }
}
