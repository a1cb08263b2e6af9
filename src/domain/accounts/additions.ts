/**
 * Adds the account screens with their parameters, and two stale marks, to the platform's own
 * interfaces.
 */
declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.accountList': object
    'eventmenu.accountDetailEdit': { id: number }
    'eventmenu.accountEdit': { id?: number }
    'eventmenu.accountItemList': object
    'eventmenu.accountItemEdit': { id?: number }
  }
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    accounts: undefined
    accountItems: undefined
  }
}

/**
 * Makes this a module, so the blocks above extend existing modules.
 */
export {}
