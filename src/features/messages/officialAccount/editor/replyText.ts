import { includeEmoji } from '@/foundation/core/text/texts'

/** A link inside a reply: to a web page, or to a page of a mini program. */
export interface ReplyLink {
  name: string
  /** For a mini program, where a WeChat without them leads. */
  href: string
  appid?: string
  path?: string
}

/** The one form in which the cloud knows a link. */
export function anchorOf({ name, href, appid, path }: ReplyLink): string {
  const page = appid
    ? ` data-miniprogram-appid="${appid}" data-miniprogram-path="${path ?? ''}"`
    : ''
  return `<a${page} href="${href}">${name}</a>`
}

const ANCHOR =
  /<a(?: data-miniprogram-appid="([^"\s]*)")?(?: data-miniprogram-path="([^"\s]*)")? href="([^"\s]*)"(?: class="[^"\s]*")?>([^\s<]*)<\/a>/

const escaped = (text: string) => text.replace(/[<>&"']/g, (sign) => `&#${sign.charCodeAt(0)};`)

const markupOfText = (text: string) => escaped(text).replace(/\n/g, '<br>')

/** What a reply looks like while it is edited. Only its links are markup; all else stays text. */
export function markupOf(content: string): string {
  const parts = content.replace(/<br\/>/g, '\n').split(ANCHOR)
  let markup = ''
  // Between two texts stand the four groups of an anchor.
  for (let at = 0; at < parts.length; at += 5) {
    markup += markupOfText(parts[at] ?? '')
    const [appid = '', path = '', href = '', name] = parts
      .slice(at + 1, at + 5)
      .map((part) => escaped(part ?? ''))
    if (name !== undefined) markup += anchorOf({ name, href, appid, path })
  }
  return markup
}

/** Its words in one line, for a list. */
export const wordsOf = (content: string) =>
  content
    .replace(/<br\/>/g, ' ')
    .split(ANCHOR)
    .filter((_, place) => place % 5 === 0 || place % 5 === 4)
    .join('')

function textInRow(node: Node): string {
  if (node.nodeName === 'BR') return '\n'
  return node instanceof HTMLElement ? node.innerText : (node.textContent ?? '')
}

function linesOf(parent: Node): string[] {
  const lines: string[] = []
  /** What stands between two blocks. */
  let row = ''
  function endRow() {
    // The last line break of a row only holds its line open.
    if (row) lines.push(row.replace(/\n$/, ''))
    row = ''
  }
  for (const node of Array.from(parent.childNodes)) {
    if (/^(DIV|P)$/.test(node.nodeName)) {
      endRow()
      lines.push(...linesOf(node))
    } else row += textInRow(node)
  }
  endRow()
  return lines
}

/**
 * The text of the edited area, in which a browser makes each new line a block. Its own `innerText`
 * counts an empty line twice.
 */
export const textOf = (area: Node) => linesOf(area).join('\n')

/** What the name of a link may be in the cloud's form of it. */
const ANCHOR_NAME = /^[^\s<]+$/

/**
 * The edited area as a reply: its text, in which each link takes the next place where its name
 * stands. Where that was deleted or holds a blank now, the link is dropped, and its words stay.
 */
export function contentOf(text: string, links: readonly ReplyLink[]): string {
  let content = ''
  let remaining = text
  for (const link of links) {
    const place = ANCHOR_NAME.test(link.name) ? remaining.indexOf(link.name) : -1
    if (place < 0) continue
    content += remaining.slice(0, place) + anchorOf(link)
    remaining = remaining.slice(place + link.name.length)
  }
  return (content + remaining).replace(/\n/g, '<br/>')
}

/** These would end the attribute or the element that they are written into. */
const BREAKS_MARKUP = /["'<>\s]/

export function webLinkObjection({ href, name }: Pick<ReplyLink, 'href' | 'name'>) {
  if (!href) return '请填写超链接地址'
  if (!/^https?:\/\//.test(href)) return '请输入http://或https://开头的链接！'
  if (BREAKS_MARKUP.test(href)) return '超链接地址不能包含引号、尖括号和空格'
  if (!name) return '请填写超链接名称'
  if (includeEmoji(name)) return '超链接名称不能包含特殊字符！'
  return BREAKS_MARKUP.test(name) ? '超链接名称不能包含引号、尖括号和空格' : undefined
}

const isLatin = (text: string) => [...text].every((sign) => sign.charCodeAt(0) <= 0xff)

export function pageLinkObjection({ appid, name, path }: Omit<ReplyLink, 'href'>) {
  if (!appid) return '请填写小程序APPID'
  if (includeEmoji(appid)) return '小程序APPID不能包含特殊字符！'
  if (!isLatin(appid)) return '小程序APPID不能包含中文'
  if (BREAKS_MARKUP.test(appid)) return '小程序APPID不能包含引号、尖括号和空格'
  if (!name) return '请填写文字内容'
  if (includeEmoji(name)) return '文字内容不能包含特殊字符！'
  if (BREAKS_MARKUP.test(name)) return '文字内容不能包含引号、尖括号和空格'
  return path ? undefined : '请选择小程序路径'
}

/** Chinese characters take the room of two Latin ones. */
export const widthOf = (text: string) =>
  text.split('').reduce((width, sign) => width + (sign.charCodeAt(0) > 0xff ? 2 : 1), 0)

const MOST_KEYWORD_WIDTH = 60

export function keywordObjection(keyword: string | undefined): string | undefined {
  if (!keyword) return '请输入关键词名称'
  if (includeEmoji(keyword)) return '关键词名称不能包含特殊字符！'
  const isLong = widthOf(keyword) > MOST_KEYWORD_WIDTH
  return isLong ? '关键词名称最多可设置30个汉字，60字符！' : undefined
}

export function contentObjection(content: string): string | undefined {
  if (!content) return '请输入消息内容'
  return includeEmoji(content) ? '消息内容称不能包含特殊字符！' : undefined
}
