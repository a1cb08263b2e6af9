/*
 * Pins down how filled merges a reply into its blank record.
 */
import { expect, it } from 'vitest'
import { filled } from './sent'

it('gives a record no members through "__proto__", and leaves blank what is missing or null', () => {
  // JSON.parse makes "__proto__" an ordinary own member, which an object literal would not.
  const sent = JSON.parse('{"__proto__":{"price":1},"name":null,"unit":"箱"}')
  const record = filled<{ name: string; unit: string; price?: number }>(
    { name: '', unit: '' },
    sent,
  )
  expect(record).toEqual({ name: '', unit: '箱' })
  expect(record.price).toBeUndefined()
})

// The id has 19 digits, more than the 15 that are converted, and code stays text because its blank
// is text.
it('reads figures that came as text, and leaves what no number can hold', () => {
  const blank = { wipeZero: 0, discount: 100, id: 0, code: '' }
  const sent = { wipeZero: '0.00', discount: '95.50', id: '4200001234567890123', code: '1.0' }
  expect(filled<object>(blank, sent)).toEqual({ ...sent, wipeZero: 0, discount: 95.5 })
})
