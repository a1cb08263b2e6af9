import { includeEmoji } from '@/foundation/core/text/texts'
import type { AccountMenuItem } from '../types'
import { widthOf } from '../editor/replyText'

export const ITEM_KINDS = [
  { value: 'click', text: '发送消息' },
  { value: 'view', text: '打开网页' },
  { value: 'miniprogram', text: '打开小程序' },
]

type Content = Pick<AccountMenuItem, 'type' | 'url' | 'replyContent' | 'appid' | 'pageType'>

const NO_CONTENT = { type: null, url: null, replyContent: null, appid: null, pageType: null }

/** The item with this content in place of all that it did before. */
export const withOwnContent = (item: AccountMenuItem, content: Content): AccountMenuItem => ({
  ...item,
  ...(NO_CONTENT as object),
  ...content,
})

/** The cloud gives each item a fresh event key. */
export const withoutKeys = (items: readonly AccountMenuItem[]): AccountMenuItem[] =>
  items.map((item) => ({
    ...item,
    key: null,
    ...(item.children && { children: withoutKeys(item.children) }),
  }))

/** In Latin characters: what fits on a button, and in its list. */
const MOST_WIDTH = { button: 8, entry: 16 }

export function itemObjection(item: AccountMenuItem, isEntry: boolean): string | undefined {
  const { name, type, url, replyContent, pageType, children } = item
  if (!name) return '请输入菜单名称'
  if (includeEmoji(name)) return '菜单名称不能包含特殊字符！'
  const width = MOST_WIDTH[isEntry ? 'entry' : 'button']
  if (widthOf(name) > width) return `菜单名称最多${width / 2}个汉字，${width}字符！`
  if (children?.length) return undefined
  if (type === 'view') {
    return /^https?:\/\/\S+$/.test(url ?? '') ? undefined : '请输入http://或https://开头的链接！'
  }
  if (type === 'click') return replyContent ? undefined : '请输入消息内容'
  return pageType ? undefined : '请选择小程序路径'
}
