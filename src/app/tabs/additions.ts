/**
 * Adds the tabs' screens to the platform's typed list, each taking an object as its parameters.
 */
declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.salesTab': object
    'eventmenu.statisticsTab': object
    'eventmenu.statisticsTabNew': object
  }
}

/**
 * Makes this a module, so that the declaration above extends the existing one instead of replacing
 * it.
 */
export {}
