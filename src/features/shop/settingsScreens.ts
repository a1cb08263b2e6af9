/*
 * Maps the names of screens to their components and to what opening them takes. The import() calls
 * sit inside functions, so a component is fetched when its `load` is called and not when this
 * table is read. `right` names a right of the user, and `needsParams` marks the two member
 * screens. `satisfies` checks the entries against Screens but keeps the exact keys in the type.
 * The shop's details name no right here; useShopDetail looks at the user's rights itself.
 */
import type { Screens } from '@/foundation/platform'

/** The micro-shop's home and settings. */
export const settingsScreens = {
  'eventmenu.brdMain': { load: () => import('./home/ShopHome.vue'), right: 'shop' },
  'eventmenu.brdChart': { load: () => import('./home/ShopChart.vue'), right: 'shopOrderView' },
  'eventmenu.shopDetail': { load: () => import('./settings/ShopDetail.vue') },
  'eventmenu.brdPaymentSet': {
    load: () => import('./payments/ShopPayments.vue'),
    right: 'payConfig',
  },
  'eventmenu.brdShopMainImageEdit': {
    load: () => import('./banners/ShopBanners.vue'),
    right: 'shopConfigView',
  },
  'eventmenu.brdShopDecoration': {
    load: () => import('./decoration/ShopDecoration.vue'),
    right: 'shopConfigView',
  },
  'eventmenu.BrdShopLesson': { load: () => import('./decoration/ShopLessons.vue') },
  'eventmenu.brdPageLinks': { load: () => import('./decoration/PageLinks.vue') },
  'eventmenu.brdMarketing': { load: () => import('./decoration/ShopMarketing.vue') },
  'eventmenu.wechatShopNotice': {
    load: () => import('./decoration/ShopNotice.vue'),
    right: 'shopConfigView',
  },
  'eventmenu.brdServiceGuarantee': {
    load: () => import('./decoration/ServiceTags.vue'),
    right: 'shopConfigView',
  },
  'eventmenu.brdCustomerServiceList': {
    // Asks for the right to edit the shop's settings, where the banners, decoration, notice and
    // service tags ask for the right to view them.
    load: () => import('./customerService/CustomerService.vue'),
    right: 'shopConfigEdit',
  },
  'eventmenu.brdVisitorRecordList': {
    load: () => import('./visitors/VisitorRecords.vue'),
    right: 'clientView',
  },
  'eventmenu.memberEdit': {
    load: () => import('./members/MemberEdit.vue'),
    right: 'clientView',
    needsParams: true,
  },
  'eventmenu.brdMemberEdit': {
    // The key differs from the one above only by "brd", but it opens another component.
    load: () => import('./members/VisitorInfo.vue'),
    right: 'clientView',
    needsParams: true,
  },
} satisfies Screens
