/*
 * Ties each card screen's name to a component that is imported only when the screen is loaded.
 * Three ask for the right to view marketing; the claim page names none.
 */
import type { Screens } from '@/foundation/platform'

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
