const WIDE_CHARACTER = /[\u0100-\uffff]/g
const EMOJI = /\p{Emoji_Presentation}|[\u{1f000}-\u{1faff}]|[\u2600-\u27bf]\ufe0f?|\ufe0f|\u20e3/gu

/** Marks that Chinese keyboards offer as plain text, though they lie among the pictographs. */
const PLAIN_MARKS = /^[★☆♀♂✓✕✗✘❶-➓]$/

/** The width in receipt columns: a Chinese character fills two. */
export function getBytesLength(text: string): number {
  return text.length + (text.match(WIDE_CHARACTER)?.length ?? 0)
}

/** The longest beginning that fits the width. The "..." after it does not count. */
export function getStrByCut(text: string, width: number, isIgnoreEllipsis = false): string {
  let kept = ''
  let used = 0
  for (const character of text) {
    used += getBytesLength(character)
    if (used > width) return isIgnoreEllipsis ? kept : `${kept}...`
    kept += character
  }
  return text
}

/** Whether the text holds Chinese, or any other character beyond Latin-1. */
export function hasWideCharacter(text: string): boolean {
  return getBytesLength(text) > text.length
}

export function trim(text: string | null | undefined): string {
  return text?.trim() ?? ''
}

/** Keeps what is safe in a file name or a query: letters, digits, Chinese and single dots. */
export function excludeSpecial(text: string): string {
  return text.replace(/[^\p{L}\p{N}.]/gu, '').replace(/\.{2,}/g, '.')
}

export function includeEmoji(text: string | null | undefined): boolean {
  return !!text?.match(EMOJI)?.some((found) => !PLAIN_MARKS.test(found))
}

/** Whether nothing of the text can be seen. */
export function isInvalidStr(text: string | null | undefined): boolean {
  return /^[\s\p{Cc}\p{Default_Ignorable_Code_Point}]*$/u.test(text ?? '')
}

/** Undefined when the text is missing or no JSON. The caller checks the shape. */
export function parseJson(text: string | null | undefined): unknown {
  try {
    return text ? JSON.parse(text) : undefined
  } catch {
    return undefined
  }
}

/** The facts of a note on one line, without those that are missing. */
export function joinFacts(...facts: (string | number | false | null | undefined)[]): string {
  return facts.filter(Boolean).join(' · ')
}
