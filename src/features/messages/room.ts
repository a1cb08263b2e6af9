/*
 * Describes the message features to the platform: their screens, the pieces they lend to other
 * places, and their entries among the functions. It is mostly data, with components and helpers
 * behind dynamic imports, so that reading this description does not load the screens. Where
 * another place needs a value and not a component, the loader picks the one export out of the
 * imported module. Conditions that depend on the user or the company are given as functions and
 * read `AppContext` only when called.
 */
import chatsCircle from '@phosphor-icons/core/duotone/chats-circle-duotone.svg?raw'
import envelope from '@phosphor-icons/core/duotone/envelope-simple-duotone.svg?raw'
import storefront from '@phosphor-icons/core/duotone/storefront-duotone.svg?raw'
import { AppContext } from '@/foundation/core/appContext'
import { baseMarketing, brdShopType } from '@/foundation/core/constants/menuType'
import type { Room } from '@/foundation/platform'

/** The maker's own demonstration companies send no text messages. */
const COMPANIES_WITHOUT_SMS = [1, 8]

/**
 * The flag must be set and the company must not be on the list. With the flag set, company 8 gets
 * false and company 5 true; a missing `cid` counts as 0, which is not listed, so it does not
 * exclude anyone.
 */
const offersSms = () =>
  AppContext.isShowSmartSms && !COMPANIES_WITHOUT_SMS.includes(AppContext.mainUserConfig?.cid ?? 0)

export default {
  screens: {
    // Many goods at once, sent to customers at prices of their own.
    'eventmenu.wechatSelfOrderPageView': {
      // The introduction names no right, while the selection of goods and the prices after it ask
      // for 'commodityManView'.
      load: () => import('./batchShare/introduction/BatchShareIntroduction.vue'),
    },
    'eventmenu.wechatSelectGoodsList': {
      load: () => import('./batchShare/selection/GoodsSelection.vue'),
      right: 'commodityManView',
    },
    'eventmenu.modifyPriceSharing': {
      load: () => import('./batchShare/prices/PriceSharing.vue'),
      right: 'commodityManView',
    },
    // Where the micro-shop's customers are answered.
    'eventmenu.timMessageList': { load: () => import('./chat/conversations/ConversationList.vue') },
    'eventmenu.timChartList': {
      // Of the screens here, only this one and the SMS detail are marked with `needsParams`.
      load: () => import('./chat/window/ChatWindow.vue'),
      needsParams: true,
    },
    'eventmenu.timSetUp': { load: () => import('./chat/settings/ChatSettings.vue') },
    // Notices to clients and fans through the company's official account.
    'eventmenu.noticeSetting': {
      // Changing the settings of a notice asks for the edit right; the records and the
      // introduction to notices below ask only for the view right.
      load: () => import('./notices/editor/NoticeSetting.vue'),
      right: 'marketingManagementEdit',
    },
    'eventmenu.noticeRecord': {
      load: () => import('./notices/records/NoticeRecords.vue'),
      right: 'marketingManagementView',
    },
    'eventmenu.wechatNoticeMain': {
      load: () => import('./notices/WechatNoticeMain.vue'),
      right: 'marketingManagementView',
    },
    // The company's official account and its mini program in WeChat.
    'eventmenu.weChatPlatform': {
      // The view right is enough to open the hub. A tap on one of its tiles goes through
      // `mayOperate`, which asks for the edit right as well.
      load: () => import('./officialAccount/hub/OperationHub.vue'),
      right: 'marketingManagementView',
    },
    'eventmenu.authorizationProcess': {
      // The hub checks the rights before it goes here. The right named here belongs to the screen
      // itself, whichever way leads to it.
      load: () => import('./officialAccount/authorization/AuthorizationProcess.vue'),
      right: 'marketingManagementEdit',
    },
    'eventmenu.guidingScene': {
      // Names no right of its own, yet a tap on its tile in the hub still has to pass
      // `mayOperate`.
      load: () => import('./officialAccount/guiding/GuidingScene.vue'),
    },
    'eventmenu.fansManagement': {
      // May be opened for one client through `clientObj`; it then goes back once a fan has been
      // linked.
      load: () => import('./officialAccount/fans/FansManagement.vue'),
      right: 'marketingManagementView',
    },
    'eventmenu.autoReply': {
      load: () => import('./officialAccount/replies/AutoReplies.vue'),
      right: 'marketingManagementView',
    },
    'eventmenu.wechatMenu': {
      load: () => import('./officialAccount/menu/WechatMenu.vue'),
      right: 'marketingManagementView',
    },
    'eventmenu.wechatProgramIndex': {
      load: () => import('./officialAccount/miniProgram/ProgramIndex.vue'),
    },
    'eventmenu.createWechatProgram': {
      load: () => import('./officialAccount/miniProgram/ProgramApplication.vue'),
    },
    'eventmenu.smsSetting': {
      // The four SMS screens share the right 'smConfigView'. `offersSms` is a separate matter: it
      // decides on the listing of the function that leads here, not on the screens themselves.
      load: () => import('./sms/centre/SmsCentre.vue'),
      right: 'smConfigView',
    },
    'eventmenu.smsDetail': {
      load: () => import('./sms/records/SmsDetail.vue'),
      right: 'smConfigView',
      needsParams: true,
    },
    'eventmenu.smBatchSending': {
      load: () => import('./sms/batch/SmBatchSending.vue'),
      right: 'smConfigView',
    },
    'eventmenu.smsService': {
      load: () => import('./sms/service/SmsService.vue'),
      right: 'smConfigView',
    },
  },
  orderSmsTip: [() => import('./sms/tip/OrderSmsTip.vue')],
  officialAccountPopups: [
    async () => (await import('./officialAccount/popups')).officialAccountPopups,
  ],
  batchShareIntroduction: [
    async () => (await import('./batchShare/introduction/introduce')).introduceOverGoodsList,
  ],
  // prettier-ignore
  functions: [
    { key: 'WECHATSELFORDER', hashValue: '36', name: '微信自助下单', hint: '客户自己下单', drawing: storefront, state: 'eventmenu.wechatSelfOrderPageView', heading: brdShopType, place: 270, authority: 'shop', entranceHide: () => AppContext.isRetailAttributeType },
    { key: 'SMSERVICE', hashValue: '45', name: '智能短信', hint: '给客户发短信', drawing: envelope, state: 'eventmenu.smsSetting', heading: baseMarketing, place: 370, isListed: offersSms },
    { key: 'WECHATPLATFORM', hashValue: '47', name: '微信公众号', hint: '给客户发通知', drawing: chatsCircle, state: 'eventmenu.weChatPlatform', heading: baseMarketing, place: 390 },
  ],
} satisfies Room
