/**
 * Adds the parameters of two reseller screens and the `commissions` mark to the platform's types.
 */
declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.brdDistribution': object
    'eventmenu.brdDistributionDetail': { orderSn: string; orderId?: number }
  }
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** A commission was paid out. */
    commissions: undefined
  }
}

/**
 * Makes this file a module; otherwise the blocks above would declare new modules instead of
 * extending the existing ones.
 */
export {}
