/*
 * Holds the menu of the shop home and the ways from there to other screens. The menu is plain data
 * in titled groups, in which each entry names its target screen. Opening a shop page goes through
 * goBrdShopPage, while a tap on a figure checks a right, logs the tap and opens the chart.
 */
import { checkRight, currentState, go } from '@/foundation/platform'
import { rightOf, type ScreenName } from '@/foundation/platform/screens'
import { setAliLog } from '@/foundation/core/log'
import { goBrdShopPage } from '@/foundation/services/links/destinations'

/**
 * Since the state must be a ScreenName, a misspelt or removed screen shows up when the types are
 * checked.
 */
interface ShopEntry {
  text: string
  /** The name of one of Vant's icons. */
  icon: string
  state: ScreenName
}

export const openShopPage = (state: ScreenName, orderStatus?: number) =>
  goBrdShopPage(state, orderStatus, '')

/** The days behind the figures. */
export function gotoBrdPage(state: ScreenName) {
  // The right asked for is that of the screen the figure belongs to, although the chart is what
  // opens.
  const isAllowed = checkRight(rightOf(state))
  // Logged before the way is barred, so refused taps are counted too. For 'eventmenu.brdOrderList'
  // the text is 'brd_eventmenu.brdOrderList_openChart', or it ends in 'noAcc' when the right is
  // missing.
  setAliLog(currentState() ?? '', `brd_${state}_${isAllowed ? 'openChart' : 'noAcc'}`)
  // Gives false without the right; otherwise the result of the navigation.
  return isAllowed && go('eventmenu.brdChart')
}

/**
 * An entry's group and its place in it are set by its position here.
 */
export const GROUPS: { title: string; entries: ShopEntry[] }[] = [
  {
    title: '经营',
    entries: [
      { text: '商城订单', icon: 'orders-o', state: 'eventmenu.brdOrderList' },
      {
        text: '售后',
        icon: 'after-sale',
        state: 'eventmenu.brdReturnOrderList',
      },
      {
        text: '店铺商品',
        icon: 'goods-collect-o',
        state: 'eventmenu.brdGoodsList',
      },
      {
        text: '访客记录',
        icon: 'eye-o',
        state: 'eventmenu.brdVisitorRecordList',
      },
      { text: '营销', icon: 'gift-o', state: 'eventmenu.brdMarketing' },
      { text: '分销', icon: 'cluster-o', state: 'eventmenu.brdDistribution' },
    ],
  },
  {
    title: '店面',
    entries: [
      {
        text: '店铺装修',
        icon: 'brush-o',
        state: 'eventmenu.brdShopDecoration',
      },
      {
        text: '轮播图',
        icon: 'photo-o',
        state: 'eventmenu.brdShopMainImageEdit',
      },
      {
        text: '店铺公告',
        icon: 'volume-o',
        state: 'eventmenu.wechatShopNotice',
      },
      {
        text: '服务保障',
        icon: 'shield-o',
        state: 'eventmenu.brdServiceGuarantee',
      },
      { text: '页面链接', icon: 'link-o', state: 'eventmenu.brdPageLinks' },
    ],
  },
  {
    title: '设置',
    entries: [
      { text: '店铺设置', icon: 'shop-o', state: 'eventmenu.shopDetail' },
      { text: '支付设置', icon: 'card', state: 'eventmenu.brdPaymentSet' },
      {
        text: '运费设置',
        icon: 'logistics',
        state: 'eventmenu.brdShippingSet',
      },
      {
        text: '客服管理',
        icon: 'service-o',
        state: 'eventmenu.brdCustomerServiceList',
      },
    ],
  },
]
