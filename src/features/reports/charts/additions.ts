/**
 * Declares the chart screens and their parameters for the platform.
 */
declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.saleVolumeChart': object
    'eventmenu.statisticalChartProfit': object
    'eventmenu.turnOverRateChart': object
  }
}

/**
 * Makes this a module, so the declaration extends the platform's types.
 */
export {}
