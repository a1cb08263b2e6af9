import { getFirstLetter } from '@/foundation/core/text/pinyin'

export const initialsOf = (name: string) => name.replace(/\p{Script=Han}/gu, getFirstLetter)

/** No text holds words that were not given. */
export const holds = (text: string, words?: string) =>
  !!words && text.toLowerCase().includes(words.toLowerCase())

export const pinyinOrder = new Intl.Collator('zh-Hans-CN')
