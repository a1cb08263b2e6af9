import { shallowReactive, shallowRef } from 'vue'
import { parseEmojiText, type EmojiFile } from './emojiText'

const file = shallowRef<EmojiFile>({ emojiUrl: '', emojiMap: {}, emojiName: [] })
const emojiAllMap = shallowReactive<{ emojiName: string; emojiUrl: string }[]>([])

// Imported and not requested: a phone's web view may not fetch the files of its own package.
void import('./emojiMap.json').then(({ default: shipped }) => {
  const { emojiUrl, emojiMap, emojiName }: EmojiFile = shipped
  file.value = shipped
  emojiAllMap.push(
    ...emojiName.map((code) => ({ emojiName: code, emojiUrl: emojiUrl + emojiMap[code] })),
  )
})

/** The chat's emojis. Until their map has arrived, a code stays text. */
export const TIMemojiMap = {
  emojiAllMap,
  parseText: (payload?: { text?: string }) => parseEmojiText(payload?.text ?? '', file.value),
}
