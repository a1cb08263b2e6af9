import type { ScreenName } from '@/foundation/platform/screens'

/** An entry of the hub. */
export interface Tile {
  /** Tells it apart in the usage log. */
  name: string
  title: string
  icon: string
  /** The state that it opens. Without one the hub itself answers. */
  router?: ScreenName
  params?: object
  /** The kind of notice, where the cloud may have retired it. */
  code?: string
  /** Only for shops of this industry: 1 is wholesale, 2 retail. */
  industry?: 1 | 2
}

interface TileGroup {
  title: string
  tiles: Tile[]
}

const automatic = (type: string, title: string, icon: string, more: Partial<Tile> = {}): Tile => ({
  name: type,
  title,
  icon,
  router: 'eventmenu.noticeSetting',
  params: { type },
  ...more,
})

const introduced = (type: string, title: string, icon: string): Tile => ({
  name: type,
  title,
  icon,
  router: 'eventmenu.wechatNoticeMain',
  params: { type },
})

const screen = (router: ScreenName, title: string, icon: string): Tile => ({
  name: router.replace('eventmenu.', ''),
  title,
  icon,
  router,
})

const TILE_GROUPS: TileGroup[] = [
  {
    title: '自动通知客户',
    tiles: [
      automatic('saleOrder', '开单通知', 'notes-o'),
      automatic('outbound_logistics', '发货通知', 'logistics', { industry: 1 }),
      automatic('balance', '余额通知', 'balance-o'),
      automatic('debt', '欠款提醒', 'clock-o', { industry: 1 }),
      automatic('integral', '积分通知', 'points', { code: 'integral' }),
      automatic('couponMaturity', '优惠券到期', 'coupon-o', { code: 'couponMaturity' }),
      automatic('distribution', '分销通知', 'cluster-o', { code: 'distribution' }),
    ],
  },
  {
    title: '主动触达客户',
    tiles: [
      introduced('goods', '商品通知', 'goods-collect-o'),
      introduced('flashSale', '秒杀通知', 'fire-o'),
      introduced('coupon', '优惠券通知', 'gift-o'),
      automatic('discount', '限时折扣', 'discount-o'),
      automatic('live', '直播通知', 'video-o', { code: 'live' }),
      screen('eventmenu.noticeRecord', '通知记录', 'records-o'),
    ],
  },
  {
    title: '公众号',
    tiles: [
      { name: 'inviteAttention', title: '邀请关注', icon: 'qr' },
      screen('eventmenu.fansManagement', '粉丝管理', 'friends-o'),
      screen('eventmenu.autoReply', '自动回复', 'comment-o'),
      screen('eventmenu.wechatMenu', '公众号菜单', 'bars'),
      { name: 'authorizationManagement', title: '授权管理', icon: 'shield-o' },
      screen('eventmenu.guidingScene', '使用场景', 'bulb-o'),
      screen('eventmenu.wechatProgramIndex', '专属小程序', 'apps-o'),
    ],
  },
]

interface Circumstances {
  industry: number
  /** What the cloud still offers. When that is not known, nothing is left out. */
  codes?: readonly unknown[]
}

export function shownTiles({ industry, codes }: Circumstances): TileGroup[] {
  const isShown = ({ code, industry: only }: Tile) =>
    (!only || only === industry) && (!code || !codes || codes.includes(code))
  return TILE_GROUPS.map(({ title, tiles }) => ({ title, tiles: tiles.filter(isShown) })).filter(
    ({ tiles }) => tiles.length > 0,
  )
}
