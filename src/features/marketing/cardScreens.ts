/*
 * Ties the names of the marketing card screens to lazily imported pages, and through module
 * augmentation to the parameters that each screen takes. `satisfies Screens` checks the table
 * without widening its keys. The claim page is the one entry that asks for no right.
 */
import type { Screens } from '@/foundation/platform'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    /** `openShareModal`: the ways to share the card open at once. */
    'eventmenu.memberCard': { openShareModal?: boolean }
    'eventmenu.brdRecharge': object
    'eventmenu.weChatMemberCard': object
    'eventmenu.receiveMembershipCard': object
  }
}

export const cardScreens = {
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
} satisfies Screens
