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
    load: () => import('./memberCard/MemberCard.vue'),
    right: 'marketingManagementView',
  },
  'eventmenu.brdRecharge': {
    load: () => import('./topUpRules/TopUpRules.vue'),
    right: 'marketingManagementView',
  },
  'eventmenu.weChatMemberCard': {
    load: () => import('./wechatCard/WechatMemberCard.vue'),
    right: 'marketingManagementView',
  },
  'eventmenu.receiveMembershipCard': { load: () => import('./claim/ClaimPage.vue') },
} satisfies Screens
