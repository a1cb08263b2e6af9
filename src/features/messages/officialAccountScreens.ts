/*
 * Declares which parameters the official account's screens take, and ties the same names to
 * components and rights. The first part is merged into the platform's `ScreenParams` and exists
 * only for the type checker; the second is a plain object used at run time. Both parts name the
 * same screens, so a new one belongs in both.
 */
import type { Screens } from '@/foundation/platform'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.weChatPlatform': object
    'eventmenu.authorizationProcess': object
    'eventmenu.guidingScene': object
    'eventmenu.fansManagement': {
      /** With `useIdSearch`, the id of the one fan that is shown at first. */
      keyWord?: number | string
      /**
       * Without this flag `useFans` ignores `keyWord` and starts with all fans.
       */
      useIdSearch?: boolean
      /** The client for whom a fan is chosen. */
      clientObj?: { id: number; clientName: string }
    }
    'eventmenu.autoReply': object
    'eventmenu.wechatMenu': object
    'eventmenu.wechatProgramIndex': object
    'eventmenu.createWechatProgram': { isAuthorise?: boolean }
  }
}

/** The company's official account and its mini program in WeChat. */
export const officialAccountScreens = {
  'eventmenu.weChatPlatform': {
    load: () => import('./officialAccount/hub/OperationHub.vue'),
    right: 'marketingManagementView',
  },
  'eventmenu.authorizationProcess': {
    // The one entry here that names the edit right; the others name the view right or none.
    load: () => import('./officialAccount/authorization/AuthorizationProcess.vue'),
    right: 'marketingManagementEdit',
  },
  'eventmenu.guidingScene': {
    // Names no right, so the entry itself sets no condition.
    load: () => import('./officialAccount/guiding/GuidingScene.vue'),
  },
  'eventmenu.fansManagement': {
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
} satisfies Screens
