/*
 * Keeps the menu of the official account and checks a new one before it is published. The whole
 * menu is one JSON value in a single row, replaced as a unit by storeMenu and read back by
 * readMenu. Saving first tests the account, then size and content, and stores the menu with fresh
 * ids. The pages a button can open come from a fixed list.
 */
import type { AccountMenuItem, ShopPage } from '@/features/messages/officialAccount/types'
import { type Call, endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, refuse } from '../../frame/replies'
import type { Shape } from '../../frame/shapes'
import { isAccountAuthorized } from '../../session/officialAccount'

export const menuSchema = 'CREATE TABLE accountMenu (json TEXT NOT NULL);'

const SHOP_PAGES: ShopPage[] = [
  { pageType: 'home', pageName: '店铺首页', pagePath: 'pages/start/index' },
  { pageType: 'user', pageName: '会员中心', pagePath: 'pages/start/index?goPage=user' },
  { pageType: 'orderList', pageName: '我的订单', pagePath: 'pages/start/index?goPage=orderList' },
  { pageType: 'shopPost', pageName: '商品云相册', pagePath: 'pages/start/index?goPage=shopPost' },
]

/**
 * A button either acts itself or holds children. The ids run on from button to entry, as saveMenus
 * numbers them.
 */
const FIRST_MENU: AccountMenuItem[] = [
  { id: 1, name: '进店选购', type: 'miniprogram', pageType: 'home' },
  {
    id: 2,
    name: '联系我们',
    children: [
      {
        id: 3,
        name: '门店地址',
        type: 'click',
        replyContent: '城东批发市场 A 区 12 号\n7:00–18:00',
      },
    ],
  },
]

/**
 * With nothing stored the menu is an empty list, so callers need no test for null.
 */
export function readMenu(db: Database): AccountMenuItem[] {
  const json = db.value<string>('SELECT json FROM accountMenu')
  return json ? (JSON.parse(json) as AccountMenuItem[]) : []
}

/**
 * The old row has to go first: readMenu asks for no particular row and relies on there being at
 * most one.
 */
function storeMenu(db: Database, menu: AccountMenuItem[]): void {
  db.run('DELETE FROM accountMenu')
  db.insert('accountMenu', { json: JSON.stringify(menu) })
}

export const seedMenu = (db: Database) => storeMenu(db, FIRST_MENU)

/**
 * Used for buttons and for their entries alike. The entries have no children field, which limits
 * the menu to two levels.
 */
const ITEM = {
  id: 'number',
  name: 'text',
  type: 'text',
  url: 'text',
  replyContent: 'text',
  key: 'text',
  appid: 'text',
  pageType: 'text',
} as const
const SHAPE = { ...ITEM, children: [ITEM] } as Shape<AccountMenuItem>

/** WeChat takes three buttons with five entries each, and counts a Chinese character as two. */
const LIMITS = { buttons: 3, entries: 5 }

/**
 * Returns the first problem as a message for the user, or undefined when the menu can be
 * published.
 */
function objection(items: AccountMenuItem[]): string | undefined {
  if (items.length > LIMITS.buttons) return '一级菜单最多3个'
  for (const { name, children } of items) {
    if ((children?.length ?? 0) > LIMITS.entries) return `“${name}”的子菜单最多5个`
  }
  // A button with entries is replaced by them, so its own content is not required. An empty
  // children list counts as none.
  const all = items.flatMap((item) => (item.children?.length ? item.children : [item]))
  // A view needs a url, a click needs a replyContent, and any other type, even a missing one,
  // needs a pageType. A click with an empty reply is therefore reported by name.
  const empty = all.find(
    ({ type, url, replyContent, pageType }) =>
      !(type === 'view' ? url : type === 'click' ? replyContent : pageType),
  )
  return empty && `请完善菜单“${empty.name}”的内容`
}

/**
 * All refusals come before storeMenu, so a rejected menu leaves the published one in place.
 */
function saveMenus({ db, input }: Call) {
  const items = input.jsonList<AccountMenuItem>(SHAPE)
  if (!isAccountAuthorized(db)) refuse('公众号未授权，无法发布菜单')
  const problem = objection(items)
  if (problem) refuse(problem)
  // Ids sent with the request are overwritten. Each button is numbered before its entries, so a
  // plain button followed by one with two entries gives 1, 2, 3 and 4.
  let id = 0
  storeMenu(
    db,
    items.map((item) => ({
      ...item,
      id: ++id,
      children: (item.children ?? []).map((child) => ({ ...child, id: ++id })),
    })),
  )
  return ok()
}

const PATH = '/push/wechat/zel/componentMenu'

/**
 * Reading and saving the menu each name a right, while the two fixed lists below are offered
 * without one.
 */
export const menuEndpoints = [
  endpoint(`${PATH}/getTreeMenus.ac`, 'marketingManagementView', ({ db }) => ok(readMenu(db))),
  endpoint(`${PATH}/saveMenus.ac`, 'marketingManagementEdit', saveMenus),
  endpoint('/push/wechat/zel/shopPage/getShopPageList.ac', () => ok(SHOP_PAGES)),
  // All kinds of notice work here, and none has been retired.
  endpoint(
    '/push/wechat/zel/componentWxaBusinessTemplate/getVisibleHistoryAbandonedNotificationTypes.ac',
    () => ok(['integral', 'couponMaturity', 'distribution', 'live']),
  ),
]
