/*
 * Describes the marketing area to the platform in one object: pieces that others can ask for, a
 * table of screens, and the entries of the function menu. Entries and screens are joined by the
 * state name, so a state in functions has to match a key in screens. An entry may bring its own
 * open function, as the marketing centre does to log the click and live selling does because it
 * has no state. Components are imported inside functions and load when called, while the drawings
 * are imported at once as raw SVG text.
 */
import broadcast from '@phosphor-icons/core/duotone/broadcast-duotone.svg?raw'
import chatsCircle from '@phosphor-icons/core/duotone/chats-circle-duotone.svg?raw'
import coins from '@phosphor-icons/core/duotone/coins-duotone.svg?raw'
import identificationCard from '@phosphor-icons/core/duotone/identification-card-duotone.svg?raw'
import lightning from '@phosphor-icons/core/duotone/lightning-duotone.svg?raw'
import megaphone from '@phosphor-icons/core/duotone/megaphone-duotone.svg?raw'
import percent from '@phosphor-icons/core/duotone/percent-duotone.svg?raw'
import ticket from '@phosphor-icons/core/duotone/ticket-duotone.svg?raw'
import { getUserAccResource } from '@/foundation/core/appContext'
import { baseMarketing, vipMarketing } from '@/foundation/core/constants/menuType'
import { setAliLog } from '@/foundation/core/log'
import { go, type Room } from '@/foundation/platform'
import { RESELLER_RIGHTS } from './resellers/rights'

/**
 * Serves as the open function of the marketing centre entry. The click is logged before the screen
 * changes; going to the state by other means does not pass through here.
 */
function openMarketingCenter() {
  setAliLog('more_cilent_marketing_center_click')
  return go('eventmenu.marketingCenter')
}

/**
 * The satisfies at the end checks the object against Room yet keeps its literal types. In
 * functions, places 300 to 330 stand under vipMarketing and 340 to 410 under baseMarketing; the
 * gaps leave room to insert an entry without renumbering.
 */
export default {
  couponSending: [async () => (await import('./coupons/sending/giveCoupons')).couponSending],
  orderAssistant: [() => import('./activityCard/OrderAssistant.vue')],
  memberCardSharing: [() => import('./card/sharing')],
  screens: {
    'eventmenu.memberCard': {
      load: () => import('./card/memberCard/MemberCard.vue'),
      right: 'marketingManagementView',
    },
    'eventmenu.brdRecharge': {
      load: () => import('./card/topUpRules/TopUpRules.vue'),
      right: 'marketingManagementView',
    },
    'eventmenu.weChatMemberCard': {
      load: () => import('./card/wechatCard/WechatMemberCard.vue'),
      right: 'marketingManagementView',
    },
    'eventmenu.receiveMembershipCard': { load: () => import('./card/claim/ClaimPage.vue') },
    'eventmenu.brdCouponList': {
      load: () => import('./coupons/list/CouponList.vue'),
      right: 'marketingManagementView',
    },
    'eventmenu.brdCouponEdit': {
      // Asks for the edit right, while the coupon list, detail and posters ask for the view right.
      // A user with only the latter can look at coupons but not come here.
      load: () => import('./coupons/edit/CouponEdit.vue'),
      right: 'marketingManagementEdit',
    },
    'eventmenu.brdCouponDetail': {
      // Marked needsParams, as are the posters, the crowd detail and the reseller order detail.
      // The coupon edit screen has no such mark.
      load: () => import('./coupons/detail/CouponDetail.vue'),
      right: 'marketingManagementView',
      needsParams: true,
    },
    'eventmenu.couponPoster': {
      load: () => import('./coupons/share/CouponPosters.vue'),
      right: 'marketingManagementView',
      needsParams: true,
    },
    'eventmenu.marketingCenter': {
      // Both crowd screens ask for marketingManagement, a right of its own beside the View and
      // Edit ones used around it.
      load: () => import('./crowds/crowdList/CrowdList.vue'),
      right: 'marketingManagement',
    },
    'eventmenu.salePeopleDetail': {
      load: () => import('./crowds/crowdDetail/CrowdDetail.vue'),
      right: 'marketingManagement',
      needsParams: true,
    },
    // The menu of marketing tools, and the limited-time discounts.
    'eventmenu.marketingTools': { load: () => import('./tools/MarketingTools.vue') },
    'eventmenu.promotionActivity': {
      load: () => import('./discounts/list/DiscountList.vue'),
      right: 'viewPromotionActivity',
    },
    'eventmenu.promotionEdit': {
      // Asks for the same right as the list of discounts. The flash sales below do likewise, with
      // the general view right for both their screens.
      load: () => import('./discounts/edit/DiscountEdit.vue'),
      right: 'viewPromotionActivity',
    },
    'eventmenu.flashSale': {
      load: () => import('./flashSales/list/FlashSaleList.vue'),
      right: 'marketingManagementView',
    },
    'eventmenu.flashSaleEdit': {
      load: () => import('./flashSales/edit/FlashSaleEdit.vue'),
      right: 'marketingManagementView',
    },
    'eventmenu.brdDistribution': {
      // The right is a function because it depends on the user. With ruleView it returns undefined
      // and nothing more is asked; without it, listView is named and decides. A user with either
      // one gets in, and a user with neither is measured against listView.
      load: () => import('./resellers/ResellerScreen.vue'),
      // Either of its halves is reason enough to come.
      right: () =>
        getUserAccResource(RESELLER_RIGHTS.ruleView) ? undefined : RESELLER_RIGHTS.listView,
    },
    'eventmenu.brdDistributionDetail': {
      // The detail belongs to the order half of the reseller screen, so ruleView alone does not
      // open it.
      load: () => import('./resellers/orderDetail/ResellerOrderDetail.vue'),
      right: RESELLER_RIGHTS.listView,
      needsParams: true,
    },
  },
  // prettier-ignore
  functions: [
    { key: 'MEMBERCARD', hashValue: '40', name: '会员卡', hint: '开卡、发卡', drawing: identificationCard, state: 'eventmenu.memberCard', heading: vipMarketing, place: 300 },
    { key: 'WECHATMEMBERCARD', hashValue: '41', name: '微信会员卡', hint: '收进微信卡包', drawing: chatsCircle, state: 'eventmenu.weChatMemberCard', heading: vipMarketing, place: 310 },
    { key: 'RECHARGE', hashValue: '49', name: '充值设置', hint: '充多少送多少', drawing: coins, state: 'eventmenu.brdRecharge', heading: vipMarketing, place: 320 },
    { key: 'MARKETINGCENTER', hashValue: '79', name: '营销中心', hint: '留住老客户', drawing: megaphone, state: 'eventmenu.marketingCenter', heading: vipMarketing, place: 330, open: openMarketingCenter },
    { key: 'COUPON', hashValue: '42', name: '优惠券', hint: '发券、领券', drawing: ticket, state: 'eventmenu.brdCouponList', heading: baseMarketing, place: 340 },
    { key: 'FLASHSALE', hashValue: '43', name: '限时秒杀', hint: '限时特价', drawing: lightning, state: 'eventmenu.flashSale', heading: baseMarketing, place: 350 },
    { key: 'PROMOTIONDISCOUNT', hashValue: '44', name: '限时折扣', hint: '这几天打折', drawing: percent, state: 'eventmenu.promotionActivity', heading: baseMarketing, place: 360 },
    { key: 'MARKETINGTOOLS', hashValue: '39', name: '营销工具', hint: '折扣、秒杀、券', drawing: megaphone, state: 'eventmenu.marketingTools', heading: baseMarketing, place: 400 },
    { key: 'LIVESELLING', hashValue: '48', name: '直播卖货', hint: '在小程序直播', drawing: broadcast, heading: baseMarketing, place: 410, open: async () => (await import('./tools/liveSelling')).setUpLiveSelling() },
  ],
} satisfies Room
