/*
 * Runs useGoodsSerialChoice in a bare app with a hand-made window and checks what finish passes to
 * the answer mock. The default choice already breaks its limit, with two numbers chosen for a
 * quantity of 1.
 */
import { createApp, effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { dialogs, windowKey } from '@/foundation/platform/windows/windows'
import { type GoodsSerialChoice, useGoodsSerialChoice } from './goodsSerialCtrl'

const CHOICE: GoodsSerialChoice = {
  mode: 'deleteAndSelect',
  name: '音箱',
  storehouseName: '总仓',
  quantity: 1,
  quantityName: '盘点数量',
  chosen: [{ serialNo: 'A' }, { serialNo: 'B' }],
  list: { here: [], elsewhere: [] },
}

function open(choice: Partial<GoodsSerialChoice> = {}) {
  const answer = vi.fn()
  const window = { id: 1, component: {}, props: {}, opener: null, guards: new Set<never>(), answer }
  // The choice calls useWindow during setup, so the window must be provided before it runs.
  const app = createApp({}).provide(windowKey, window)
  const ctrl = effectScope().run(() =>
    app.runWithContext(() => useGoodsSerialChoice({ ...CHOICE, ...choice }, answer)),
  )
  return { answer, ...ctrl! }
}

it('lets her leave a count’s numbers that colleagues have chosen, but choose no more than she counted', () => {
  const { answer, toggle, finish } = open()
  finish()
  expect(answer).toHaveBeenCalledExactlyOnceWith(undefined)
  // Off and on again leaves the same two marks but counts as a change, so finish now opens an
  // alert and answers nothing more.
  toggle('A')
  toggle('A')
  finish()
  expect([answer.mock.calls.length, dialogs.length]).toEqual([1, 1])
})

it('takes what still stands in the box, and tells once why it does not', () => {
  const { answer, typed, finish } = open({ mode: 'enter', quantity: 3 })
  typed.value = 'A'
  finish()
  expect(answer).not.toHaveBeenCalled()
  // Differs from the refused "A", so finish tries the box again.
  typed.value = 'C 外箱有压痕'
  finish()
  const chosen = [...CHOICE.chosen, { serialNo: 'C', remark: '外箱有压痕' }]
  expect(answer).toHaveBeenCalledExactlyOnceWith({ chosen, listed: chosen })

  const again = open()
  again.typed.value = 'B'
  again.finish()
  // The box still holds the refused "B", so this second call skips it and answers.
  again.finish()
  expect(again.answer).toHaveBeenCalledOnce()
})
