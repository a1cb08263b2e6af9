import { expect, it } from 'vitest'
import { nextTick, reactive, shallowRef } from 'vue'
import { PLAIN_POLICY } from '@/domain/lines/rules/policy'
import { sampleLine } from '@/domain/lines/rules/sampleGoods'
import { LineStore } from '@/domain/lines/store/lineStore'
import { getOrderWipeZero } from '../rules/wipeZero'
import { lastChoicesOf } from './lastChoices'
import type { EditedHeader } from './types'
import { useAmounts } from './useAmounts'

const wipeZeroRule = ({ beforeWipeZero }: { beforeWipeZero: number }) =>
  getOrderWipeZero(beforeWipeZero, { rule: 'upWipeZero', accuracy: 'yuan' })

it.each([
  ['by the rule, which is off now,', -0.2, undefined, 15.6],
  ['by the rule', -0.2, wipeZeroRule, 16],
  ['by hand', 0.5, undefined, 15.1],
])('a draft of 7.80 that was rounded %s by %d', async (_how, wipeZero, autoWipeZero, due) => {
  const store = new LineStore(PLAIN_POLICY)
  store.load([sampleLine({ price: 7.8, truePrice: 7.8 })])
  const header = reactive<EditedHeader>({ businessTime: 0, remark: '', otherCost: 0, wipeZero })
  const order = { store, header, saved: shallowRef(), log: () => undefined }
  const amounts = useAmounts(order, {
    lastChoices: lastChoicesOf('order'),
    wipeZeroRule,
    autoWipeZero,
  })
  expect(amounts.wipeZero.value).toBe(wipeZero)
  store.setQuantity(store.lines[0]!, 2)
  await nextTick()
  expect(amounts.totalInvoiceAmount.value).toBe(due)
})
