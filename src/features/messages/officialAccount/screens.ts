import type { Screens } from '@/foundation/platform'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.weChatPlatform': object
    'eventmenu.authorizationProcess': object
    'eventmenu.guidingScene': object
    'eventmenu.fansManagement': {
      /** With `useIdSearch`, the id of the one fan that is shown at first. */
      keyWord?: number | string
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
