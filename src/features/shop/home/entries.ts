import { checkRight, currentState, go } from '@/foundation/platform'
import type { ScreenName } from '@/foundation/platform/screens'
import { setAliLog } from '@/foundation/core/log'
import type { Right } from '@/foundation/core/constants/rights'
import { goBrdShopPage } from '@/foundation/services/links/destinations'
import { Menu, type MenuEntry } from '@/foundation/session/menu'

type Target = Pick<MenuEntry, 'state' | 'authority'>

interface ShopEntry {
  text: string
  /** The name of one of Vant's icons. */
  icon: string
  target: Target
}

const screen = (state: ScreenName, authority?: Right): Target => ({ state, authority })

export const openShopPage = (target: Target, orderStatus?: number) =>
  goBrdShopPage(target, orderStatus, '')

/** The days behind the figures. */
export function gotoBrdPage({ state, authority }: Target) {
  const isAllowed = checkRight(authority)
  setAliLog(currentState() ?? '', `brd_${state}_${isAllowed ? 'openChart' : 'noAcc'}`)
  return isAllowed && go('eventmenu.brdChart')
}

export const GROUPS: { title: string; entries: ShopEntry[] }[] = [
  {
    title: '经营',
    entries: [
      { text: '商城订单', icon: 'orders-o', target: Menu.BRDORDER },
      {
        text: '售后',
        icon: 'after-sale',
        target: screen('eventmenu.brdReturnOrderList', 'shopOrderView'),
      },
      {
        text: '店铺商品',
        icon: 'goods-collect-o',
        target: screen('eventmenu.brdGoodsList', 'commodityManView'),
      },
      {
        text: '访客记录',
        icon: 'eye-o',
        target: screen('eventmenu.brdVisitorRecordList', 'clientView'),
      },
      { text: '营销', icon: 'gift-o', target: screen('eventmenu.brdMarketing') },
      { text: '分销', icon: 'cluster-o', target: screen('eventmenu.brdDistribution') },
    ],
  },
  {
    title: '店面',
    entries: [
      {
        text: '店铺装修',
        icon: 'brush-o',
        target: screen('eventmenu.brdShopDecoration', 'shopConfigView'),
      },
      {
        text: '轮播图',
        icon: 'photo-o',
        target: screen('eventmenu.brdShopMainImageEdit', 'shopConfigView'),
      },
      {
        text: '店铺公告',
        icon: 'volume-o',
        target: screen('eventmenu.wechatShopNotice', 'shopConfigView'),
      },
      {
        text: '服务保障',
        icon: 'shield-o',
        target: screen('eventmenu.brdServiceGuarantee', 'shopConfigView'),
      },
      { text: '页面链接', icon: 'link-o', target: screen('eventmenu.brdPageLinks') },
    ],
  },
  {
    title: '设置',
    entries: [
      { text: '店铺设置', icon: 'shop-o', target: screen('eventmenu.shopDetail') },
      { text: '支付设置', icon: 'card', target: Menu.PAYMENTSETTINGS },
      {
        text: '运费设置',
        icon: 'logistics',
        target: screen('eventmenu.brdShippingSet', 'freightConfig'),
      },
      {
        text: '客服管理',
        icon: 'service-o',
        target: screen('eventmenu.brdCustomerServiceList', 'shopConfigEdit'),
      },
    ],
  },
]
