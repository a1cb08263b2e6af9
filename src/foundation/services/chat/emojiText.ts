export interface EmojiFile {
  /** Where the pictures are. */
  emojiUrl: string
  /** From a code, such as "[呲牙]", to its picture's file. */
  emojiMap: Record<string, string>
  /** The codes in the order of a picker. */
  emojiName: string[]
}

const escaped = (text: string) => text.replace(/[<>&"']/g, (sign) => `&#${sign.charCodeAt(0)};`)

/** A customer's message as markup: known codes become pictures, and all else stays text. */
export function parseEmojiText(text: string, { emojiUrl, emojiMap }: EmojiFile): string {
  return escaped(text).replace(/\[[^[\]]*\]/g, (code) => {
    const picture = emojiMap[code]
    if (!picture) return code
    const image = `<img src="${escaped(emojiUrl + picture)}" alt="${code}" width="20" height="20">`
    return `<span class="lb-tim-emoji">${image}</span>`
  })
}
