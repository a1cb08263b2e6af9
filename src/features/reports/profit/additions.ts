/**
 * Adds the parameters of the profit analysis screen to the platform's `ScreenParams`.
 */
declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.profitAnalysis': { beginTime?: number; endTime?: number; storeId?: null }
  }
}

/**
 * Keeps this a module, so that the block above extends the other one.
 */
export {}
