/*
 * Declares the shop's screens and its two menu functions for the platform. A screen is found under
 * its state name and gives a loader, in many cases with the right it asks for and whether it needs
 * parameters. The functions lead to screens by the same state names. "satisfies Room" checks the
 * shape without widening the types.
 */
import storefront from '@phosphor-icons/core/duotone/storefront-duotone.svg?raw'
import wallet from '@phosphor-icons/core/duotone/wallet-duotone.svg?raw'
import { brdShopType } from '@/foundation/core/constants/menuType'
import type { Room } from '@/foundation/platform'

/**
 * The state names are used as they are spelled. A key changed here must also change where it is
 * named, as functions does with brdMain and brdPaymentSet.
 */
export default {
  screens: {
    // The micro-shop's goods and what their delivery costs.
    'eventmenu.brdGoodsList': {
      // The import stands inside a function, so a screen's code is fetched only when load is
      // called.
      load: () => import('./goodsList/ShopGoodsList.vue'),
      right: 'commodityManView',
    },
    'eventmenu.brdGoodsEdit': {
      load: () => import('./goodsEdit/ShopGoodsEdit.vue'),
      right: 'commodityManView',
      needsParams: true,
    },
    'eventmenu.brdGoodsVideoBind': {
      // Asks for the edit right, while the goods list and the goods editor ask for the view right.
      load: () => import('./goodsVideo/VideoBind.vue'),
      right: 'commodityManEdit',
      needsParams: true,
    },
    'eventmenu.brdShippingSet': {
      load: () => import('./freight/FreightSettings.vue'),
      right: 'freightConfig',
    },
    'eventmenu.brdFreightgEdit': {
      // Unlike the goods editor, this one does not declare that it needs parameters.
      load: () => import('./freight/FreightEdit.vue'),
      right: 'freightConfig',
    },
    // The micro-shop's home and settings.
    'eventmenu.brdMain': { load: () => import('./home/ShopHome.vue'), right: 'shop' },
    'eventmenu.brdChart': { load: () => import('./home/ShopChart.vue'), right: 'shopOrderView' },
    'eventmenu.shopDetail': { load: () => import('./settings/ShopDetail.vue') },
    'eventmenu.brdPaymentSet': {
      // The PAYMENTSETTINGS function below leads here.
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
      // Asks for shopConfigEdit, where the banners, decoration, notice and guarantee screens ask
      // for shopConfigView.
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
      // Opens the visitor's information in spite of its key; the member editor is the entry above.
      load: () => import('./members/VisitorInfo.vue'),
      right: 'clientView',
      needsParams: true,
    },
  },
  // prettier-ignore
  functions: [
    { key: 'BRDHOME', hashValue: '34', name: '我的Brindle', hint: '访客、订单、分享', drawing: storefront, state: 'eventmenu.brdMain', heading: brdShopType, place: 250 },
    { key: 'PAYMENTSETTINGS', hashValue: '37', name: '支付设置', hint: '顾客怎么付款', drawing: wallet, state: 'eventmenu.brdPaymentSet', heading: brdShopType, place: 280 },
  ],
} satisfies Room
