/*
 * Holds how much of each line passes now, and changes it by step, keypad, scan or fill. Single
 * changes go through `set`, which also takes the filled mark off the goods, while `fill` writes
 * many lines at once and sets or clears the mark. `all` keeps the document's lines even after some
 * are removed from `lines`, so a fresh read can still be compared with them. The lines are
 * reactive objects that are changed in place.
 */
import { computed, reactive, ref, shallowRef } from 'vue'
import { shortName } from '@/domain/lines/lineKeypad'
import { roundHalfUp, sum } from '@/foundation/core/numbers/exact'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { showAlert } from '@/foundation/platform'
import { openKeyBoard } from '@/foundation/widgets'
import type { Door } from '../doors'
import {
  type FillMode,
  fillByStock,
  linesOfGoods,
  plusOne,
  totalOf,
  whyRefused,
  withinPending,
} from '../rules/quantities'
import { withAdditions } from '../rules/records'
import type { StoreLine } from '../types'

/** The lines of a pending document, and every way of saying how much of them passes now. */
export function useQuantities(door: Door, opened: StoreLine[]) {
  const { word } = door
  const all = opened.map((line) => reactive(line))
  const lines = shallowRef(all)
  const mode = ref<FillMode>('waitFull')
  const unfilled = withAdditions(all).filter((line) => line.quantity !== line.pending)
  /** The goods that stand as a fill has left them. */
  const filled = reactive(new Set(unfilled.length > 0 ? [] : all.map((line) => line.goodsSn)))
  const isAllFilled = computed(() => lines.value.every(({ goodsSn }) => filled.has(goodsSn)))

  function unfill(line: StoreLine) {
    const owner = line.role ? all.find(({ additions }) => additions.includes(line)) : line
    if (owner) filled.delete(owner.goodsSn)
  }

  function set(line: StoreLine, quantity: number) {
    if (quantity === line.quantity) return
    line.quantity = quantity
    unfill(line)
  }

  /** Answers whether the line had room for one more. */
  function addOne(line: StoreLine): boolean {
    const more = plusOne(line, ServerConfig.quantityPrecision)
    if (more !== undefined) set(line, more)
    return more !== undefined
  }

  function step(line: StoreLine, isUp: boolean) {
    if (isUp) {
      const text = `${word}数量不能大于待${word}数量！`
      return addOne(line) || showAlert(text, { button: '我知道了' })
    }
    const less = sum([line.quantity, -1])
    // The check keeps a step from going below 0: 1 becomes 0, while 0.5 stays as it is.
    return line.quantity >= 1 && set(line, roundHalfUp(less, ServerConfig.quantityPrecision))
  }

  async function type(line: StoreLine) {
    const { name, goodsSn, unit, pending } = line
    const typed = await openKeyBoard({
      title: `商品${shortName(name)}(${goodsSn})`,
      hint: `待${word} ${pending}${unit}`,
      value: line.quantity,
      unit,
      places: ServerConfig.quantityPrecision,
      negative: pending <= 0,
      rule: (value) => whyRefused(door, value, pending),
      takesOnBack: true,
    })
    if (typed !== undefined) set(line, typed)
  }

  function fill(some: readonly StoreLine[], isOn: boolean) {
    const byStock = mode.value === 'storeFull' && fillByStock(some)
    for (const line of withAdditions(some)) {
      line.quantity = isOn ? (byStock ? (byStock.get(line) ?? 0) : line.pending) : 0
    }
    // The mark says that a fill was done, not that the quantity is full: in `storeFull` mode the
    // stock may give 3 of 5 waiting, and the goods still count as filled.
    for (const { goodsSn } of some) filled[isOn ? 'add' : 'delete'](goodsSn)
  }

  const isFilledBy = (asked: FillMode) => mode.value === asked && isAllFilled.value

  function toggleFill(asked: FillMode) {
    // Has to be worked out before `mode` changes, since `isFilledBy` reads it. Asking again for
    // the mode that is already filled empties the lines; asking for the other one fills them anew.
    const isOn = !isFilledBy(asked)
    mode.value = asked
    fill(lines.value, isOn)
  }

  /**
   * A colleague may have stored some meanwhile. What was entered stays, as far as it still waits. Names
   * what is not as it was.
   */
  function takePending(fresh: StoreLine[]): string[] {
    const byKey = new Map(withAdditions(fresh).map((line) => [line.key, line]))
    const changed = new Set<string>()
    for (const line of withAdditions(all)) {
      // A line that the fresh read does not contain waits for nothing any more, so `pending`
      // becomes 0, while stock and remark stay.
      const { pending = 0, stock = line.stock, remark = line.remark } = byKey.get(line.key) ?? {}
      // Of 5 entered with 5 waiting, 5 stay when 8 now wait, so the goods are no longer filled.
      // When 3 now wait, the quantity is cut to 3 and the mark can stay.
      if (pending > line.pending) unfill(line)
      const isAsBefore = pending === line.pending
      const quantity = isAsBefore ? line.quantity : withinPending(line.quantity, pending)
      if (!isAsBefore) changed.add(`待${word}数量`)
      if (remark !== line.remark) changed.add('商品备注')
      Object.assign(line, { pending, stock, remark, quantity })
    }
    // Taken from `all`, so a line that the user removed is not mistaken for a new one and does not
    // come back.
    const known = new Set(all.map(({ key }) => key))
    const added = fresh.filter(({ key }) => !known.has(key)).map((line) => reactive(line))
    fill(added, false)
    all.push(...added)
    // `lines` starts as the very array `all`, so the push may already have put the new lines in.
    // The Set drops doubles, and the new array is what makes the shallow ref notify.
    lines.value = [...new Set([...lines.value, ...added])]
    if (added.length > 0) changed.add(`待${word}数量`)
    return [...changed]
  }

  return {
    lines,
    goodsQuantity: computed(() => totalOf(lines.value, 'quantity', ServerConfig.quantityPrecision)),
    /** Of the whole document, also when lines were taken out of the editor. */
    goodsSum: computed(() =>
      totalOf([...new Set([...all, ...lines.value])], 'pending', ServerConfig.quantityPrecision),
    ),
    addOne,
    step,
    type,
    isFilledBy,
    toggleFill,
    isFilled: (goodsSn: string) => filled.has(goodsSn),
    toggleGoods: (goodsSn: string) =>
      fill(linesOfGoods(lines.value, goodsSn), !filled.has(goodsSn)),
    setZero: () => fill(lines.value, false),
    remove: (gone: StoreLine[]) =>
      (lines.value = lines.value.filter((line) => !gone.includes(line))),
    takePending,
  }
}

export type Quantities = ReturnType<typeof useQuantities>
