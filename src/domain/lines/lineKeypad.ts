import { openKeyBoard } from '@/foundation/widgets'
import { isTaken } from './refusals'
import { GOODS_MAX_NUMBER } from './rules/policy'
import type { OrderLine } from './rules/types'
import type { LineStore } from './store/lineStore'

type KeypadOptions = NonNullable<Parameters<typeof openKeyBoard>[0]>

const NAME_ROOM = 10

/** The end of a name holds the spec values, so a long one loses its middle. */
function shortName(name: string): string {
  const letters = [...name]
  if (letters.length <= NAME_ROOM) return name
  return `${letters.slice(0, 4).join('')}…${letters.slice(-5).join('')}`
}

/** The keypad covers the line, so its title says which one it is for: "矿泉水（箱）折扣". */
export function askLineFigure(
  { name, unitName }: OrderLine,
  figure: string,
  options: KeypadOptions,
) {
  const title = `${shortName(name)}${unitName ? `（${unitName}）` : ' '}${figure}`
  return openKeyBoard({
    title,
    hint: shortName(name) === name ? undefined : name,
    takesOnBack: true,
    ...options,
  })
}

/** The quantity that the user types for a line, or nothing when she gives up. */
export const typeQuantity = ({ policy }: LineStore, line: OrderLine) =>
  askLineFigure(line, '数量', {
    value: line.quantity,
    unit: line.unitName,
    places: policy.quantityPrecision,
    max: GOODS_MAX_NUMBER.NINTH,
  })

export async function askQuantity(store: LineStore, line: OrderLine): Promise<void> {
  const quantity = await typeQuantity(store, line)
  if (quantity !== undefined) isTaken(store.setQuantity(line, quantity))
}
