import { groupBy } from '@/foundation/core/collections/collections'
import { roundHalfUp, sumBy, toNumber } from '@/foundation/core/numbers/exact'
import type { OrderGood } from '../../types'

const CUT_AFTER = 13

/** A goods name as a card has room for it. A Chinese character is as wide as two others. */
export function substringSaleCanvasGoodsName(name: string): string {
  const characters = [...name]
  if (characters.length <= CUT_AFTER) return name
  let room = CUT_AFTER
  let cut = ''
  for (const character of characters) {
    room -= /[\u4e00-\u9fa5]/.test(character) ? 1 : 0.5
    if (room < 0.6) return `${cut}...`
    cut += character
  }
  return cut
}

type Line = Pick<
  OrderGood,
  'goodsSn' | 'goodName' | 'specs' | 'quantity' | 'trueAmount' | 'unit' | 'mainUnitName'
>

export interface TicketRow {
  goodsSn: string
  name: string
  /** In the main unit. */
  quantity: string
  amount: number
  mark: string
}

/** The most that a company can set. What lies beyond comes from a unit's rate, such as a third. */
const MOST_QUANTITY_PLACES = 4

/** One row for each goods item and mark, with its quantity and amount over all of its lines. */
export function ticketRows<Counted extends Line>(
  lines: readonly Counted[],
  markOf: (line: Counted) => string,
): TicketRow[] {
  const counted = lines.filter((line) => line.goodsSn && line.quantity > 0)
  const groups = groupBy(counted, (line) => `${line.goodsSn} ${markOf(line)}`)
  return [...groups.values()].flatMap((group) => {
    const [first] = group
    if (!first) return []
    const quantity = roundHalfUp(
      sumBy(group, (line) => line.quantity),
      MOST_QUANTITY_PLACES,
    )
    return {
      goodsSn: first.goodsSn,
      name: [first.goodName, first.specs].filter(Boolean).join(' '),
      quantity: `${quantity}${first.mainUnitName || first.unit}`,
      amount: toNumber(sumBy(group, (line) => line.trueAmount)),
      mark: markOf(first),
    }
  })
}
