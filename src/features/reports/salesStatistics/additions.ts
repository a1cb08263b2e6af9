/**
 * Declares the sales statistics state, whose params are any object.
 */
declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.salesStatistics': object
  }
}

export {}
