declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    /** `openShareModal`: the ways to share the card open at once. */
    'eventmenu.memberCard': { openShareModal?: boolean }
    'eventmenu.brdRecharge': object
    'eventmenu.weChatMemberCard': object
    'eventmenu.receiveMembershipCard': object
  }
}

export {}
