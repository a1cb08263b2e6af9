declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.main': { isAutoLogin?: boolean; firstLogin?: boolean; isFromRegister?: boolean }
    'eventmenu.mainUserDefined': object
  }
}

declare module '@/foundation/core/lruPersistCache' {
  interface PersistCacheValues {
    /** JSON text: what the sale report starts with. */
    saleQueryCondition: string
  }
}

export {}
