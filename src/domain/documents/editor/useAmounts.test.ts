/*
 * Checks how a wipe-zero fares when the total changes after it was set. Each test builds a real
 * store and a reactive header, changes one of them, lets the watcher in `useAmounts` run, and
 * reads the amount due. A wipe-zero is subtracted, so -0.2 turns 7.80 into 8.
 */
import { expect, it } from 'vitest'
import { nextTick, reactive, shallowRef } from 'vue'
import { PLAIN_POLICY } from '@/domain/lines/rules/policy'
import { sampleLine } from '@/domain/lines/rules/sampleGoods'
import { LineStore } from '@/domain/lines/store/lineStore'
import { getOrderWipeZero, type Rounding, storedWipeZero, type WipeZero } from '../rules/wipeZero'
import { lastChoicesOf } from './lastChoices'
import type { EditedHeader } from './types'
import { useAmounts } from './useAmounts'

const of = ({ beforeWipeZero }: { beforeWipeZero: number }) =>
  getOrderWipeZero(beforeWipeZero, { rule: 'upWipeZero', accuracy: 'yuan' })

/** A document of 7.80. */
function edit(wipeZero: WipeZero, rounding: Rounding) {
  // No price is quoted, and the line stays at 7.80 whatever its quantity.
  const store = new LineStore({ ...PLAIN_POLICY, pricing: { quote: () => undefined } })
  store.load([sampleLine({ price: 7.8, truePrice: 7.8 })])
  const header = reactive<EditedHeader>({ businessTime: 0, remark: '', otherCost: 0, wipeZero })
  const order = { store, header, saved: shallowRef(), log: () => undefined }
  const amounts = useAmounts(order, { lastChoices: lastChoicesOf('order'), rounding })
  return { store, header, amounts }
}

it.each([
  ['by the rule, which is off now,', -0.2, false, 15.6],
  ['by the rule', -0.2, true, 16],
  ['by hand', 0.5, false, 15.1],
  ['by hand, which the rule overrules,', 0.5, true, 16],
])('a draft of 7.80 that was rounded %s by %d', async (_how, amount, isOn, due) => {
  const rounding = { isOn, of, overrulesTyped: true }
  const stored = { trueTotalAmount: 7.8, otherCost: 0, wipeZero: amount }
  const { store, amounts } = edit(storedWipeZero(stored, rounding), rounding)
  // Opening alone must leave the stored amount as it is, even where the rule will overrule it
  // later.
  expect(amounts.wipeZero.value).toBe(amount)
  store.setQuantity(store.lines[0]!, 2)
  // The watcher runs only now. Before it, the first case would still come to 15.80, with the old
  // -0.2 on 15.60.
  await nextTick()
  expect(amounts.totalInvoiceAmount.value).toBe(due)
})

it('what was let off the lines of a copy outlasts a freight', async () => {
  const { header, amounts } = edit({ amount: 0.8, by: 'rule' }, { isOn: false, of })
  // The lines stay at 7.80 and rounding is off, so the watcher keeps the 0.80: 7.80 + 5 - 0.80 =
  // 12.
  header.otherCost = 5
  await nextTick()
  expect(amounts.totalInvoiceAmount.value).toBe(12)
})
