/*
 * Checks the text helpers with a table of calls and their results, and a table of texts with or
 * without an emoji.
 */
import { expect, test } from 'vitest'
import {
  excludeSpecial,
  getBytesLength,
  getStrByCut,
  hasWideCharacter,
  includeEmoji,
  isInvalidStr,
  parseJson,
  trim,
} from './texts'

// Each call is wrapped, so it runs inside its own test and a throw fails that row alone. "a𠮷" is
// cut to "a" at width 3 because both halves of the surrogate pair count as wide: 1 + 4 = 5.
test.each<[() => unknown, unknown]>([
  [() => getBytesLength('a¥茶'), 4],
  [() => getStrByCut('红茶abc', 4), '红茶...'],
  [() => getStrByCut('红茶abc', 3, true), '红'],
  [() => getStrByCut('红茶', 4), '红茶'],
  [() => getStrByCut('a𠮷', 3, true), 'a'],
  [() => ['é¥', 'a茶'].map(hasWideCharacter), [false, true]],
  [() => [' 红 茶\u3000', null].map(trim), ['红 茶', '']],
  [() => excludeSpecial('../红茶 (1)&x.jpg'), '.红茶1x.jpg'],
  [() => isInvalidStr(' \u3000\u200b\n'), true],
  [() => isInvalidStr(' 0'), false],
  [() => parseJson('{"a":1}'), { a: 1 }],
  [() => parseJson('<html>'), undefined],
])('%s', (work, expected) => {
  expect(work()).toEqual(expected)
})

test.each([
  ['好😀', true],
  ['❤️', true],
  ['1️⃣', true],
  ['🇨🇳', true],
  ['★特价 #1 ®™℃×①𠮷', false],
  [undefined, false],
])('%j holds an emoji: %s', (text, holds) => {
  expect(includeEmoji(text)).toBe(holds)
})
