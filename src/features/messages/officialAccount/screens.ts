/*
 * Ties the names of the official account's screens to their components and, for some of them, to
 * the right that goes with the screen. Each component sits behind a dynamic import, so its code is
 * not fetched before `load` is called. `satisfies` checks the entries against `Screens` while
 * keeping their exact type.
 */
import type { Screens } from '@/foundation/platform'

/** The company's official account and its mini program in WeChat. */
export const officialAccountScreens = {
  'eventmenu.weChatPlatform': {
    load: () => import('./hub/OperationHub.vue'),
    right: 'marketingManagementView',
  },
  'eventmenu.authorizationProcess': {
    load: () => import('./authorization/AuthorizationProcess.vue'),
    right: 'marketingManagementEdit',
  },
  'eventmenu.guidingScene': {
    load: () => import('./guiding/GuidingScene.vue'),
  },
  'eventmenu.fansManagement': {
    load: () => import('./fans/FansManagement.vue'),
    right: 'marketingManagementView',
  },
  'eventmenu.autoReply': {
    load: () => import('./replies/AutoReplies.vue'),
    right: 'marketingManagementView',
  },
  'eventmenu.wechatMenu': {
    load: () => import('./menu/WechatMenu.vue'),
    right: 'marketingManagementView',
  },
  'eventmenu.wechatProgramIndex': {
    load: () => import('./miniProgram/ProgramIndex.vue'),
  },
  'eventmenu.createWechatProgram': {
    load: () => import('./miniProgram/ProgramApplication.vue'),
  },
} satisfies Screens
