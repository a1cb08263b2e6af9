/*
 * Builds the menu entry that moves a line's goods to another unit. Running it offers the units not
 * yet picked, finds a quantity for the chosen one, and only then empties the old line. Parked
 * quantities live as long as the returned command, so one command must serve the whole order.
 */
import { isTaken } from '@/domain/lines/refusals'
import { askLineFigure } from '@/domain/lines/lineKeypad'
import { isPicked } from '@/domain/lines/rules/lines'
import type { OrderLine } from '@/domain/lines/rules/types'
import type { LineStore } from '@/domain/lines/store/lineStore'
import { toastShow } from '@/foundation/platform'
import { chooseOption } from '@/foundation/widgets'

/** Gives the command that puts a line's goods on in another unit, where there is one. */
export function unitSwitchOf(store: LineStore) {
  const { policy } = store
  /** By line, the quantity that it had when its goods went on in another unit. */
  const parked = new Map<number, number>()
  const freeUnitsOf = ({ goodsSn }: OrderLine) =>
    store.entryOf(goodsSn)?.unitList.filter((unit) => !isPicked(unit)) ?? []

  const askQuantity = (line: OrderLine) =>
    askLineFigure(line, '数量', { unit: line.unitName, places: policy.quantityPrecision })

  async function goodsChooseChange(line: OrderLine) {
    const options = freeUnitsOf(line).map((unit) => ({ value: unit.unitId, text: unit.unitName }))
    const chosen = await chooseOption('切换单位', options, line.unitId)
    const other = freeUnitsOf(line).find((unit) => unit.unitId === chosen?.value)
    // A parked quantity is used without asking. No choice, no quantity or a quantity of zero ends
    // the switch here.
    const quantity = other && (parked.get(other.timeStamp) ?? (await askQuantity(other)))
    // The new line is filled before the old one is emptied, so a refused quantity leaves the order
    // as it was.
    if (!other || !quantity || !isTaken(store.setQuantity(other, quantity))) return
    store.setBatch(other, line.batch)
    store.setQuantity(line, 0)
    parked.set(line.timeStamp, line.quantity)
    toastShow('一个单据同时只能选择一个单位的商品，已为您切换成当前单位！')
  }

  return (line: OrderLine) =>
    freeUnitsOf(line).length > 0 && {
      text: '切换单位',
      icon: 'exchange',
      run: () => goodsChooseChange(line),
    }
}
