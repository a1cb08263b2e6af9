import { isRecord } from '@/foundation/core/keyValueStore'
import { parseJson } from '@/foundation/core/text/texts'

export const BUSY_REPLY = '功能太火了，被大量用户使用，请您稍后再试'

const ESCAPES: Record<string, string> = { n: '\n', t: '\t', r: '' }

const unescaped = (value: string) =>
  value.replace(/\\(?:u([\da-f]{4})|([^]))/gi, (_, code?: string, sign = '') =>
    code ? String.fromCharCode(parseInt(code, 16)) : (ESCAPES[sign] ?? sign),
  )

/** The closed values of a member. One whose closing quotation mark is still on its way is none. */
function valuesOf(member: string, text: string): string[] {
  const pattern = new RegExp(`${member}"\\s*:\\s*"((?:[^"\\\\]|\\\\[^])*)"`, 'gi')
  const values: string[] = []
  for (let found = pattern.exec(text); found; found = pattern.exec(text)) {
    values.push(unescaped(found[1] ?? ''))
  }
  return values
}

/** The cards of a reply that may have arrived only in part: it is JSON text, cut anywhere. */
export const getCardContent = (text: string) => valuesOf('content_excerpt', text)

/** A stored reply, with its summary as the text where it has cards. */
export function handleReply(text: string): { text: string; cards: string[] } {
  const cards = getCardContent(text)
  if (cards.length > 0) return { text: valuesOf('document_summary', text)[0] ?? '', cards }
  if (!text.includes('error')) return { text, cards }
  const reply = parseJson(text)
  return { text: isRecord(reply) ? String(reply.error ?? '') : BUSY_REPLY, cards }
}
