import { expect, it } from 'vitest'
import { filled } from './sent'

it('gives a record no members through "__proto__", and leaves blank what is missing or null', () => {
  const sent = JSON.parse('{"__proto__":{"price":1},"name":null,"unit":"箱"}')
  const record = filled<{ name: string; unit: string; price?: number }>(
    { name: '', unit: '' },
    sent,
  )
  expect(record).toEqual({ name: '', unit: '箱' })
  expect(record.price).toBeUndefined()
})
