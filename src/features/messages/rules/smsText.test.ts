/*
 * Checks how message texts are counted, converted and screened, and which signatures pass.
 */
import { describe, expect, it } from 'vitest'
import {
  contentOf,
  hasKeyWord,
  hasSpecialCharacter,
  isSignature,
  messageCount,
  utf16toEntities,
  variableOf,
  withoutBlanks,
} from './smsText'

describe('a text message', () => {
  // The length counts UTF-16 units: 69 signs and an emoji of two units make 71, one more than a
  // single message holds.
  it.each([
    ['', 0],
    ['好'.repeat(70), 1],
    ['好'.repeat(71), 2],
    [`${'好'.repeat(69)}😀`, 2],
  ])('%s takes %d', (content, count) => expect(messageCount(content)).toBe(count))

  // Half a surrogate pair stays as it is, and so do references below 65536 or beyond the last code
  // point.
  it('shows emoji that are stored as references', () => {
    expect(utf16toEntities('好😀\ud800')).toBe('好&#128512;\ud800')
    expect(contentOf('【好店】上新&#128512;了，回复TD退')).toBe('上新😀了，')
    expect(contentOf('【好店】&#60000;&#9999999;')).toBe('&#60000;&#9999999;')
  })

  // Only what follows the first "】" is searched, so the "$" before it goes unnoticed while the "}"
  // after it counts.
  it.each([
    ['只要9.9$', true],
    ['$】放心', false],
    ['限时【9折】}', true],
    ['【活动】', false],
    ['您好<客户名称>', false],
  ])('%s holds a forbidden character: %s', (content, expected) =>
    expect(hasSpecialCharacter(content)).toBe(expected),
  )

  it('reads a variable from its display name', () => {
    expect(variableOf('客户&lt;客户名称&gt;')).toBe('<客户名称>')
    // Only letters, or nothing, between the braces make a blank, so "no_1" stays.
    expect(withoutBlanks('${name}，单号${no_1}，${}$')).toBe('xx，单号${no_1}，xx$')
  })
})

describe('a signature', () => {
  it.each([
    ['好店123', true],
    ['ABC', true],
    ['AB', false],
    ['好店-1', false],
    ['一二三四五六七八九', false],
  ])('%s is sound: %s', (text, expected) => expect(isSignature(text)).toBe(expected))

  it('is refused for a key word of both lists', () => {
    const keyWords = { sign: ['Bank', '公安'], smsModule: ['bank'] }
    expect(hasKeyWord('好BANK行', keyWords)).toBe(true)
    expect(hasKeyWord('公安局', keyWords)).toBe(false)
  })
})
