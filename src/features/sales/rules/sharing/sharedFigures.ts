import { groupBy } from '@/foundation/core/collections/collections'
import { roundHalfUp, sumBy } from '@/foundation/core/numbers/exact'
import type { OrderGood } from '../../types'
import { isSold } from '../exchange'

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
  'goodsSn' | 'goodName' | 'specs' | 'type' | 'quantity' | 'trueAmount' | 'unit' | 'mainUnitName'
>

export interface TicketRow {
  goodsSn: string
  name: string
  /** In the main unit. */
  quantity: string
  amount: number
  /** In a return: it goes to the client in exchange. */
  isExchanged: boolean
}

/** One row for each goods item, with its quantity and amount over all of its lines. */
export function ticketRows(
  lines: readonly Line[],
  isReturn: boolean,
  precision: { quantity: number; price: number },
): TicketRow[] {
  const counted = lines.filter((line) => line.goodsSn && line.quantity > 0)
  const isExchanged = (line: Line) => isReturn && isSold(line)
  const groups = groupBy(counted, (line) => `${line.goodsSn} ${isExchanged(line)}`)
  return [...groups.values()].flatMap((group) => {
    const [first] = group
    if (!first) return []
    const quantity = roundHalfUp(
      sumBy(group, (line) => line.quantity),
      precision.quantity,
    )
    return {
      goodsSn: first.goodsSn,
      name: [first.goodName, first.specs].filter(Boolean).join(' '),
      quantity: `${quantity}${first.mainUnitName || first.unit}`,
      amount: roundHalfUp(
        sumBy(group, (line) => line.trueAmount),
        precision.price,
      ),
      isExchanged: isExchanged(first),
    }
  })
}
