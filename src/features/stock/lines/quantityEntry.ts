/*
 * Carries each quantity the user enters, from a keypad, the unit window or a row's controls, into
 * the stock document. All of them end in changeQuantity, which finds the unit, works out the
 * wanted amount, has it judged by the document's rules and only then stores it. enterQuantity
 * chooses the way in by the number of units, while controlsOf offers one control for each unit.
 */
import type { QuantityControl } from '@/domain/lines/goodsPicker/pickTarget'
import { shortName } from '@/domain/lines/lineKeypad'
import { isTaken } from '@/domain/lines/refusals'
import { GOODS_MAX_NUMBER } from '@/domain/lines/rules/policy'
import { isRefusal } from '@/domain/lines/rules/types'
import { add, cut } from '@/foundation/core/numbers/exact'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { defineWindow, toastShow } from '@/foundation/platform'
import { openKeyBoard } from '@/foundation/widgets'
import { getKeyBoardStatus } from '@/foundation/widgets/keypad/keyBoardStatus'
import { judgeQuantity } from '../rules/quantities'
import type { StockGoods, StockQuantities } from './types'

const openUnitWindow = defineWindow(() => import('./UnitWindow.vue'))

/** Gives a unit the quantity that `change` makes of its present one. Tells why not. */
function changeQuantity(
  document: StockQuantities,
  goodsSn: string,
  unitId: number,
  change: (present: number) => number,
  isTyped = false,
): boolean {
  const units = document.goodsOf(goodsSn)?.unitList ?? []
  const unit = units.find((other) => other.unitId === unitId)
  // An unknown unit changes nothing and gives no message.
  if (!unit) return false
  // Cut before it is judged, so the rules see the amount at the precision that is kept.
  const wanted = cut(change(unit.quantity ?? 0), ServerConfig.quantityPrecision)
  const outcome = judgeQuantity(wanted, unit, units, document.rules)
  if (isRefusal(outcome)) return isTaken(outcome)
  if (outcome.notice) toastShow(outcome.notice)
  // Stores the quantity from the judgement, which need not be the wanted one. The document can
  // still refuse it, and the result tells the caller.
  return isTaken(document.setQuantity(goodsSn, unitId, outcome.quantity, isTyped))
}

export const addQuantity = (
  document: StockQuantities,
  goodsSn: string,
  unitId: number,
  added: number,
) => changeQuantity(document, goodsSn, unitId, (present) => add(present, added))

function promptToAdd({ name, goodsSn, specs, unitList: [unit] }: StockGoods) {
  const shared = { negative: true, confirmText: '添加' }
  if (getKeyBoardStatus()) {
    const title = `${shortName(name)}(${goodsSn}${specs && `/${specs}`})`
    return { ...shared, title, hint: '输入添加到单据商品的数量' }
  }
  // With 5 of the unit "瓶" present, the hint reads "在已有的 5瓶 上添加，负数为减少". Without a quantity there
  // is no hint.
  const present = unit?.quantity
  const hint =
    present === undefined ? undefined : `在已有的 ${present}${unit?.unitName} 上添加，负数为减少`
  return { ...shared, title: `【${shortName(name)}】需要添加的数量`, hint }
}

function promptToReplace({ name, unitList: [unit] }: StockGoods) {
  const words = getKeyBoardStatus()
    ? { title: '修改商品数量', hint: '请输入数量' }
    : { title: '请输入修改的数量', hint: name }
  return { ...words, value: unit?.quantity, emptied: 0, confirmText: '确认' }
}

/** After a tap on goods: the prompt for their quantity, or the window of their units. */
export async function enterQuantity(document: StockQuantities, goodsSn: string): Promise<void> {
  if (!isTaken(await document.prepare?.(goodsSn))) return
  // Read only after prepare has finished, so that goods it brings into the document are found.
  const goods = document.goodsOf(goodsSn)
  const [unit, secondUnit] = goods?.unitList ?? []
  if (!goods || !unit) return
  if (secondUnit) {
    await openUnitWindow({
      // A function and not the goods themselves, so the window can read the quantities again after
      // each change.
      goods: () => document.goodsOf(goodsSn),
      isCount: document.rules.kind === 'count',
      set: (unitId, quantity) => changeQuantity(document, goodsSn, unitId, () => quantity),
    })
    return
  }
  const { replacesQuantity } = document
  const typed = await openKeyBoard({
    ...(replacesQuantity ? promptToReplace : promptToAdd)(goods),
    unit: unit.unitName,
    places: ServerConfig.quantityPrecision,
  })
  // Only undefined means that nothing was entered. A typed 0 goes on, and where quantities are
  // replaced it sets the unit to 0.
  if (typed === undefined) return
  // With 5 present and 3 typed, replacing gives 3 and adding gives 8. Only the replacing path
  // marks the quantity as typed.
  if (replacesQuantity) changeQuantity(document, goodsSn, unit.unitId, () => typed, true)
  else addQuantity(document, goodsSn, unit.unitId, typed)
}

/** One for each unit of the goods, for a row with plus and minus. */
export function controlsOf(document: StockQuantities, goodsSn: string): QuantityControl[] {
  return (document.goodsOf(goodsSn)?.unitList ?? []).map((unit) => ({
    unitName: unit.unitName,
    quantity: unit.quantity,
    min: document.rules.kind === 'count' ? -GOODS_MAX_NUMBER.NINTH : 0,
    // Takes the new total, not a difference: the present quantity is ignored.
    set: (quantity) => changeQuantity(document, goodsSn, unit.unitId, () => quantity),
    ask: () => enterQuantity(document, goodsSn),
    price: unit.price === undefined ? undefined : { price: unit.price, truePrice: unit.price },
  }))
}
