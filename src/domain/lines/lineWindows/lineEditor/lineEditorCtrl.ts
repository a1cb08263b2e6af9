/*
 * Drives the editor of one order line: what it shows of price, discount and amount, and what the
 * user may type, choose or toggle. Figures are read from the line itself and no copy is kept here;
 * a new value goes through enter to the store, whose answer goes to take. Steps the store takes
 * are reported to the host's onStep with the line as it then stands, while asking for a figure is
 * reported beforehand.
 */
import { computed } from 'vue'
import { lbCurrency, linePrice } from '@/foundation/core/numbers/money'
import { toastHint } from '@/foundation/platform'
import { showMenu } from '@/foundation/widgets'
import type { EditorHost, LineStep } from '../../lineLog'
import { isTaken } from '../../refusals'
import { GIFT_HAS_NO_PRICE, mayEnter } from '../../rules/entry'
import { amountPlaces, isFreeGift, isPicked, knownAmount } from '../../rules/lines'
import type { Answer } from '../../store/lineStore'
import { askLineFigure, typeQuantity } from '../../lineKeypad'
import { isLessLimitPrice, priceChoices } from '../../rules/prices'
import type { Figure, OrderLine } from '../../rules/types'

const FIGURE_NAMES = { discount: '折扣', truePrice: '折后价', trueAmount: '折后金额' }

/**
 * Clearing the field means no discount, so its 100 replaces the 0 that askLineFigure would
 * otherwise give.
 */
const DISCOUNT_FORMAT = { places: 2, emptied: 100, unit: '%', hint: '100 为不打折，95 为九五折' }

export function useLineEditor(props: { host: EditorHost; line: OrderLine }) {
  const { store, onStep } = props.host
  const { policy } = store
  const isGift = computed(() => isFreeGift(props.line, policy))

  const nameOf = (figure: Figure) =>
    figure === 'price' ? policy.texts.price : FIGURE_NAMES[figure]
  function valueOf(figure: Figure): number | undefined {
    if (figure === 'trueAmount') return knownAmount(props.line, policy)
    // The price of an unpriced line must not pass for a real one, so it reads as undefined; its
    // discount is still given.
    return props.line.isUnpriced && figure !== 'discount' ? undefined : props.line[figure]
  }
  const placesOf = (figure: Figure) =>
    figure === 'trueAmount' ? amountPlaces(policy) : policy.pricePrecision
  function textOf(figure: Figure): string {
    const value = valueOf(figure)
    if (figure === 'discount') return `${value}%`
    const text =
      figure === 'trueAmount' ? lbCurrency(value, undefined, placesOf(figure)) : linePrice(value)
    return text || '—'
  }

  /** Without a discount there is only one price, and changing it should not make up a discount. */
  const shownPrice = computed((): Figure => {
    const isPlain = props.line.discount === 100 && mayEnter('price', policy)
    return isPlain ? 'price' : 'truePrice'
  })

  function take(step: LineStep, answer: Answer) {
    // A line no longer found in the store is reported with a quantity of 0, as the editor's own
    // line may still carry the old one.
    if (isTaken(answer)) onStep?.(step, store.lineOf(props.line) ?? { ...props.line, quantity: 0 })
  }

  function enter(figure: Figure, value: number | undefined, notes?: object) {
    // Giving up and entering the present value both end here, so neither reaches the store or the
    // log.
    if (value === undefined || value === valueOf(figure)) return
    take(figure, store.enter(props.line, figure, value, notes))
  }

  async function askFigure(figure: Figure) {
    if (isGift.value) return isTaken(GIFT_HAS_NO_PRICE)
    if (figure === 'trueAmount' && !isPicked(props.line)) return toastHint('请先输入数量')
    const format = figure === 'discount' ? DISCOUNT_FORMAT : { places: placesOf(figure) }
    // Logged once the checks are passed, even if the user then gives up.
    onStep?.(`${figure}Focus`, props.line)
    enter(
      figure,
      await askLineFigure(props.line, nameOf(figure), { value: valueOf(figure), ...format }),
    )
  }

  const choicesOf = (figure: Figure) =>
    mayEnter(figure, policy) ? priceChoices(props.line, figure, store) : []

  async function chooseFigure(figure: Figure, tap: Event) {
    if (isGift.value) return isTaken(GIFT_HAS_NO_PRICE)
    const items = choicesOf(figure).map((choice) => ({
      ...choice,
      note: lbCurrency(choice.value),
      checked: !choice.disabled && choice.value === valueOf(figure),
    }))
    // Without a choice, enter gets undefined and changes nothing.
    const chosen = await showMenu(tap, items)
    enter(figure, chosen?.value, chosen?.notes)
  }

  function toggleGift() {
    if (!isPicked(props.line)) return toastHint('请先输入数量')
    take('gift', store.setGoodsToGift(props.line, !isGift.value))
  }

  const setQuantity = (quantity: number) =>
    take('quantity', store.setQuantity(props.line, quantity))

  async function askQuantity() {
    onStep?.('quantityFocus', props.line)
    // The 0 makes an emptied classic prompt count as a quantity of 0; without it, emptying would
    // mean giving up.
    const quantity = await typeQuantity(store, props.line, 0)
    if (quantity !== undefined) setQuantity(quantity)
  }

  return {
    hasPrices: store.pricing !== undefined,
    nameOf,
    isGift,
    shownPrice,
    isBelowLimit: computed(() => isLessLimitPrice(props.line, store)),
    mayChange: (figure: Figure) => mayEnter(figure, policy),
    textOf,
    askFigure,
    choicesOf,
    chooseFigure,
    toggleGift,
    setQuantity,
    askQuantity,
  }
}

export type LineEditor = ReturnType<typeof useLineEditor>
