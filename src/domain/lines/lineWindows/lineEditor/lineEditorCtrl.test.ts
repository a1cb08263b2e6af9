/*
 * Checks that small prices are shown unrounded: 100 pieces at 0.0833 make 8.33, while a price cut
 * to ¥0.08 would seem to make 8.00.
 */
import { expect, it } from 'vitest'
import { PLAIN_POLICY } from '../../rules/policy'
import { sampleLine } from '../../rules/sampleGoods'
import { LineStore } from '../../store/lineStore'
import { useLineEditor } from './lineEditorCtrl'

it('shows the whole price that the amount is worked out from', () => {
  const line = sampleLine({ quantity: 100, price: 0.0833, truePrice: 0.0833 })
  const host = { store: new LineStore(PLAIN_POLICY), context: { partyId: 0 } }
  const { textOf } = useLineEditor({ host, line })
  const texts = (['price', 'truePrice', 'trueAmount'] as const).map(textOf)
  expect(texts).toEqual(['¥0.0833', '¥0.0833', '¥8.33'])
})
