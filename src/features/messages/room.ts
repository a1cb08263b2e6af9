import chatsCircle from '@phosphor-icons/core/duotone/chats-circle-duotone.svg?raw'
import envelope from '@phosphor-icons/core/duotone/envelope-simple-duotone.svg?raw'
import storefront from '@phosphor-icons/core/duotone/storefront-duotone.svg?raw'
import { AppContext } from '@/foundation/core/appContext'
import { baseMarketing, brdShopType } from '@/foundation/core/constants/menuType'
import type { Room } from '@/foundation/platform'
import { batchShareScreens } from './batchShare/screens'
import { chatScreens } from './chat/screens'
import { noticeScreens } from './notices/screens'
import { officialAccountScreens } from './officialAccount/screens'
import { offersSms, smsScreens } from './sms/screens'

export default {
  screens: {
    ...batchShareScreens,
    ...chatScreens,
    ...noticeScreens,
    ...officialAccountScreens,
    ...smsScreens,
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
