import { openKeyBoard } from '@/foundation/widgets'
import { isTaken } from './refusals'
import { GOODS_MAX_NUMBER } from './rules/policy'
import type { OrderLine } from './rules/types'
import type { LineStore } from './store/lineStore'

type KeypadOptions = NonNullable<Parameters<typeof openKeyBoard>[0]>

/** The keypad covers the line, so its title says which one it is for: "矿泉水（箱）折扣". */
export function askLineFigure(
  { name, unitName }: OrderLine,
  figure: string,
  options: KeypadOptions,
) {
  const title = `${name}${unitName ? `（${unitName}）` : ' '}${figure}`
  return openKeyBoard({ title, takesOnBack: true, ...options })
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
