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

export {}
