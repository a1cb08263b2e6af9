/*
 * Follows the step log of a spec window from opening to closing, with a quantity change in
 * between.
 */
import { expect, it } from 'vitest'
import { effectScope } from 'vue'
import { useLoggedHost } from './lineLog'
import { LineStore } from './store/lineStore'
import { PLAIN_POLICY } from './rules/policy'
import { sampleLine } from './rules/sampleGoods'

it("logs a window's own lines as it finds and leaves them", () => {
  const store = new LineStore(PLAIN_POLICY)
  const line = sampleLine()
  store.load([line, sampleLine({ goodsSn: 'B', timeStamp: 2 })])
  const steps: unknown[] = []
  const context = { partyId: 0, logStep: (...step: unknown[]) => steps.push(step) }

  // Stopping this scope runs the onScopeDispose callback, which stands for the window closing.
  const window = effectScope()
  window.run(() => useLoggedHost({ store, context }, 'spec', ({ goodsSn }) => goodsSn === 'A'))
  store.setQuantity(line, 3)
  window.stop()

  // Goods B is filtered out of both messages, and the last step appears because the store's
  // revision moved.
  expect(steps).toEqual([
    ['多规格回显弹窗数据', { message: '【A 1瓶 10】' }],
    ['关闭多规格弹窗 closeSpecModal', { message: '【A 3瓶 10】' }],
    ['多规格弹窗关闭specModalhidden', {}],
    ['多规格弹窗关闭specModalhidden,数据有变动', {}],
  ])
})
