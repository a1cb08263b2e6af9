import type { SmsDocument } from '../sms/types'

const ENDING = '回复TD退'
const CHARACTERS_PER_MESSAGE = 70
const LONGEST_WITH_SIGNATURE = 128
/** With the number of a goods item in place of "xxx", it becomes the link to that item's page. */
export const GOODS_LINK = '<商品Brindle详情页短链接（货号）：xxx>'

export const SIGNATURE_RULE = '签名请输入中文、字母、数字，长度为3到8个字'

export const isSignature = (text: string) => /^[a-zA-Z\d\u4e00-\u9fa5]{3,8}$/.test(text)

/** Found in both lists, in whatever case. */
export function hasKeyWord(signature: string, { sign, smsModule }: SmsDocument['keyWords']) {
  const text = signature.toLowerCase()
  const holds = (words: string[]) => words.some((word) => word && text.includes(word.toLowerCase()))
  return holds(sign) && holds(smsModule)
}

/** Emoji are stored as references to their characters, such as "&#128512;". */
export const utf16toEntities = (text: string) =>
  text.replace(/[\ud800-\udbff][\udc00-\udfff]/g, (pair) => `&#${pair.codePointAt(0)};`)

const withEmoji = (text: string) =>
  text.replace(/&#(\d{5,7});/g, (reference, code) =>
    Number(code) > 0xffff && Number(code) <= 0x10ffff
      ? String.fromCodePoint(Number(code))
      : reference,
  )

/** What stands between signature and ending. */
export const contentOf = (templateContent: string) =>
  withEmoji(templateContent.slice(templateContent.indexOf('】') + 1).replace(ENDING, ''))

export const wholeText = (signature: string, content: string) =>
  `【${signature}】${content}${ENDING}`

/** A template as it is shown. */
export const templateText = (templateContent: string) => withEmoji(templateContent)

/** An emoji counts twice. Signature and ending do not count. */
export const messageCount = (content: string) => Math.ceil(content.length / CHARACTERS_PER_MESSAGE)

export const longestContent = (signature: string) => LONGEST_WITH_SIGNATURE - signature.length

export const hasSpecialCharacter = (content: string) =>
  /[${}[\]【】]/.test(content.slice(content.indexOf('】') + 1))

/** The variable that a display name holds between "&lt;" and "&gt;". */
export const variableOf = (displayName: string) =>
  `<${displayName.split('&lt;')[1]?.split('&gt;')[0] ?? ''}>`

/** The blanks of an older template, as they are shown. */
export const withoutBlanks = (templateContent: string) =>
  templateContent.replace(/\$\{[a-zA-Z]*\}/g, 'xx')
