import { createApp, effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { dialogs, windowKey } from '@/foundation/platform/windows/windows'
import { type GoodsSerialChoice, useGoodsSerialChoice } from './goodsSerialCtrl'

const CHOICE: GoodsSerialChoice = {
  mode: 'deleteAndSelect',
  ...{ name: '音箱', storehouseName: '总仓', quantity: 1, quantityName: '盘点数量' },
  chosen: [{ serialNo: 'A' }, { serialNo: 'B' }],
  list: { here: [], elsewhere: [] },
}

function open() {
  const answer = vi.fn()
  const window = { id: 1, component: {}, props: {}, opener: null, guards: new Set<never>(), answer }
  const app = createApp({}).provide(windowKey, window)
  const ctrl = effectScope().run(() =>
    app.runWithContext(() => useGoodsSerialChoice(CHOICE, answer)),
  )
  return { answer, ...ctrl! }
}

it('lets her leave a count’s numbers that colleagues have chosen, but choose no more than she counted', () => {
  const { answer, toggle, finish } = open()
  finish()
  expect(answer).toHaveBeenCalledExactlyOnceWith(undefined)
  toggle('A')
  toggle('A')
  finish()
  expect([answer.mock.calls.length, dialogs.length]).toEqual([1, 1])
})
