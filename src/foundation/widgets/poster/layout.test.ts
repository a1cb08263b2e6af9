/*
 * Checks where titles break, counting a Chinese character as two units and a Latin one as one.
 */
import { expect, it } from 'vitest'
import { titleLines } from './layout'

const tea = (count: number) => '茶'.repeat(count)
const latin = (count: number) => 'a'.repeat(count)

// At 28 units, a last character that just fits avoids a break.
it.each([
  [tea(14), [tea(14)]],
  [tea(20), [tea(13), tea(7)]],
  [tea(30), [tea(13), `${tea(13)}...`]],
  [latin(20), [latin(20)]],
  [latin(30), [latin(27), latin(3)]],
  [latin(15) + tea(1), [latin(14), 'a茶']],
  [tea(13) + latin(2), [tea(13) + latin(2)]],
])('breaks the title %s', (title, lines) => {
  expect(titleLines(title, 14)).toEqual(lines)
})
