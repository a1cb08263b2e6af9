/**
 * Adds the goods summary screen to the platform's typed screen parameters.
 */
declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.goodsSummaryReport': object
  }
}

/**
 * Makes this a module, so that the block above extends the platform's declarations.
 */
export {}
