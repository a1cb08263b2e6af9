import { computed, watch } from 'vue'
import { lbAmount, lbMoney } from '@/foundation/core/numbers/money'
import { defineWindow } from '@/foundation/platform'
import { openKeyBoard } from '@/foundation/widgets'
import { promptOrderDiscount } from '@/domain/lines/lineKeypad'
import { amountPlaces } from '@/domain/lines/rules/lines'
import { limitPriceToast } from '@/domain/lines/limitPriceToast'
import { isTaken } from '@/domain/lines/refusals'
import { type Adjustments, orderTotals } from '../rules/totals'
import { checkWipeZeroValid, type Rounding, wipeZeroOf } from '../rules/wipeZero'
import type { LastChoices } from './lastChoices'
import type { EditedDocument } from './types'

const openOtherCostWindow = defineWindow(() => import('../parts/OtherCostWindow.vue'))

interface AmountRules {
  lastChoices: LastChoices
  /** What the lines come to, where that is not simply their sum. */
  linesAmount?(): number
  /** What is taken off the lines before other cost and wipe-zero. */
  deductions?(): Pick<Adjustments, 'couponPromotionAmount' | 'promotionAmount'>
  rounding: Rounding
  /** The wipe-zero, where it is not simply what was set or rounded. */
  wipeZero?(): number
}

/** From the lines to the amount due: discount on the whole document, other cost and wipe-zero. */
export function useAmounts(
  {
    store,
    header,
    saved,
    booked,
    log,
  }: Pick<EditedDocument, 'store' | 'header' | 'saved' | 'booked' | 'log'>,
  rules: AmountRules,
) {
  const { rounding, linesAmount = () => store.sums.totalAmount } = rules
  const places = amountPlaces(store.policy)
  const money = store.policy.hasCents ? lbMoney : lbAmount
  const totalsWith = (wipeZero: number) =>
    orderTotals(linesAmount(), { ...rules.deductions?.(), otherCost: header.otherCost, wipeZero })

  const beforeWipeZero = computed(() => totalsWith(0).beforeWipeZero)
  const wipeZero = computed(
    rules.wipeZero ?? (() => wipeZeroOf(header.wipeZero, rounding, totalsWith(0))),
  )
  /** Where a line's price is not told, it is not known, and nothing is paid by itself. */
  const totalInvoiceAmount = computed(() =>
    store.tellsAmounts ? totalsWith(wipeZero.value).totalInvoiceAmount : 0,
  )

  const agreed = () => ({ total: beforeWipeZero.value, wipeZero: header.wipeZero })
  /** What was let off a sold document, and of which total: it comes back with that. */
  let sold = booked && agreed()

  // What comes on top of the lines changes it only where the company rounds by itself.
  watch([beforeWipeZero, linesAmount], ([total, lines], [, linesBefore]) => {
    const { amount, by } = header.wipeZero ?? {}
    const isPast = by !== 'user' && (rounding.isOn || lines !== linesBefore)
    if (!isPast && !checkWipeZeroValid(amount, total)) return
    header.wipeZero = total === sold?.total ? sold.wipeZero : undefined
  })

  /** The discount that all lines share, if they do. */
  const wholeOrderDiscount = computed(() => {
    const discounts = new Set(store.lines.map((line) => line.discount))
    return discounts.size === 1 ? [...discounts][0] : undefined
  })
  /** Goods that were added since are without it. */
  let lastDiscount: number | undefined

  function askOrderDiscount() {
    const value = wholeOrderDiscount.value ?? lastDiscount
    if (store.policy.picker.isClassic) return promptOrderDiscount(value)
    return openKeyBoard({
      title: '整单折扣',
      value,
      places: 2,
      unit: '%',
      hint: '95 即九五折，100 为不打折，将用于所有商品',
    })
  }

  async function editOrderDiscount() {
    const typed = await askOrderDiscount()
    if (typed === undefined || !isTaken(store.setOrderDiscount(typed))) return
    lastDiscount = typed
    limitPriceToast(store)
  }

  async function editWipeZero() {
    const typed = await openKeyBoard({
      title: '抹零金额',
      value: wipeZero.value,
      emptied: 0,
      places,
      negative: true,
      hint: `抹零前 ${money(beforeWipeZero.value)}`,
      rule: (amount) => checkWipeZeroValid(amount, beforeWipeZero.value),
    })
    if (typed === undefined) return
    const isOverruled = rounding.isOn && rounding.overrulesTyped
    header.wipeZero = { amount: typed, by: isOverruled ? 'rule' : 'user' }
    if (sold) sold = agreed()
  }

  const otherCostText = computed(() =>
    header.otherCost ? `${header.otherAccountItem?.name ?? ''} ${money(header.otherCost)}` : '',
  )

  async function editOtherCost() {
    const { otherCost, otherAccountItem } = header
    const lastChoices = saved.value ? undefined : rules.lastChoices
    const cost = await openOtherCostWindow({ otherCost, otherAccountItem, lastChoices, places })
    if (!cost) return
    Object.assign(header, cost)
    log('设置其他费用', { isReset: cost.otherCost === 0, ...cost, id: cost.otherAccountItem?.id })
  }

  return {
    places,
    /** Writes an amount of this document. */
    money,
    totalText: computed(() => (store.tellsAmounts ? money(totalInvoiceAmount.value) : '—')),
    linesAmount: computed(linesAmount),
    beforeWipeZero,
    wipeZero,
    otherCostText,
    totalInvoiceAmount,
    wholeOrderDiscount,
    editOrderDiscount,
    editWipeZero,
    editOtherCost,
  }
}

export type Amounts = ReturnType<typeof useAmounts>
