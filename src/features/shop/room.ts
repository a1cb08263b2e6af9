import storefront from '@phosphor-icons/core/duotone/storefront-duotone.svg?raw'
import wallet from '@phosphor-icons/core/duotone/wallet-duotone.svg?raw'
import { brdShopType } from '@/foundation/core/constants/menuType'
import type { Room } from '@/foundation/platform'
import { goodsScreens } from './goodsScreens'
import { settingsScreens } from './settingsScreens'

export default {
  screens: { ...goodsScreens, ...settingsScreens },
  // prettier-ignore
  functions: [
    { key: 'BRDHOME', hashValue: '34', name: '我的Brindle', hint: '访客、订单、分享', drawing: storefront, state: 'eventmenu.brdMain', heading: brdShopType, place: 250 },
    { key: 'PAYMENTSETTINGS', hashValue: '37', name: '支付设置', hint: '顾客怎么付款', drawing: wallet, state: 'eventmenu.brdPaymentSet', heading: brdShopType, place: 280 },
  ],
} satisfies Room
