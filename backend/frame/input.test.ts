/*
 * Checks how `Input` and `readTime` treat JSON bodies: what is refused and under which name, and
 * that several spellings of one moment agree.
 */
import { expect, it } from 'vitest'
import { readTime } from './days'
import { Input } from './input'

const inputOf = (sent: unknown) => new Input(new URLSearchParams(), '', JSON.stringify(sent))

interface Order {
  remark: string
  lines: { id: number; serialNos: string[] }[]
}

const readOrder = (sent: unknown) =>
  inputOf(sent).json<Order>({ remark: 'text', lines: [{ id: 'number', serialNos: ['text'] }] })

// The message names the innermost member without its place: a wrong `id` in the second line is
// reported as just `id`.
it.each([
  [[], 'body'],
  [{ remark: 5 }, 'remark'],
  [{ lines: {} }, 'lines'],
  [{ lines: [null] }, 'lines'],
  [{ lines: [{ id: 1 }, { id: 'one' }] }, 'id'],
  [{ lines: [{ serialNos: [['A']] }] }, 'serialNos'],
])('refuses %j with a 400 that names the member', (sent, member) => {
  const refusal = { status: 400, message: `参数 ${member} 不正确` }
  expect(() => readOrder(sent)).toThrow(expect.objectContaining(refusal))
})

// The time limit fails a check whose work grows steeply with the text's length.
it('refuses a long text of digits and a letter at once', { timeout: 1000 }, () => {
  expect(() => readOrder({ lines: [{ id: `${'1'.repeat(50_000)}a` }] })).toThrow('参数 id 不正确')
})

it('takes members that are missing, null or unknown, but no record for a field', () => {
  expect(() => readOrder({ remark: null, lines: [{}], other: [{}] })).not.toThrow()
  expect(() => inputOf({ name: {} }).text('name')).toThrow('参数 name 不正确')
})

// 00:30 on 2 March by the shop's UTC+8 clock is 16:30 UTC on 1 March; the texts without a zone are
// read by that clock.
it.each([
  '2025-03-02 00:30:00',
  '2025-03-02 00:30:00.0',
  '2025-03-01T16:30:00.000Z',
  '2025-03-01T08:30:00-08:00',
  1740846600000,
])('reads the time %s', (time) => {
  expect(readTime(inputOf({ time }), 'time')).toBe(Date.parse('2025-03-01T16:30Z'))
})
