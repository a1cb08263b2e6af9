/*
 * Tests how cards are read from replies, both while the text is still arriving and once it is
 * stored.
 */
import { expect, it } from 'vitest'
import { BUSY_REPLY, getCardContent, handleReply } from './replyText'

/**
 * Quotation marks, a line break, a backslash and an empty text: the first three are escaped in
 * JSON.
 */
const CARDS = ['他说"好"\n明天见', 'C:\\店', '']
const REPLY = JSON.stringify({
  document_summary: '共三条',
  relevant_sections: CARDS.map((content_excerpt) => ({ content_excerpt })),
})

it('finds each card as soon as it is whole, wherever the text is cut', () => {
  for (let length = 0; length <= REPLY.length; length++) {
    // Cuts fall inside escapes too. Whatever is found must equal the first cards in full, so a
    // half-arrived card fails the test.
    const found = getCardContent(REPLY.slice(0, length))
    expect(found).toEqual(CARDS.slice(0, found.length))
  }
  expect(getCardContent(REPLY)).toEqual(CARDS)
})

it.each([
  [REPLY, { text: '共三条', cards: CARDS }],
  ['{"relevant_sections":[{"CONTENT_EXCERPT" : "一"}]}', { text: '', cards: ['一'] }],
  ['{"error":"次数已用完"}', { text: '次数已用完', cards: [] }],
  ['<h1>error 502</h1>', { text: BUSY_REPLY, cards: [] }],
  ['您好', { text: '您好', cards: [] }],
  ['', { text: '', cards: [] }],
])('reads the stored reply %s', (stored, reply) => expect(handleReply(stored)).toEqual(reply))
