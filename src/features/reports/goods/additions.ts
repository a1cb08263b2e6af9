declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    /** The overview names the kind of its period, and hands over its ends. */
    'eventmenu.unmarketableOrHotGoods': {
      tabKey?: string
      selectPeriod?: { key: string; name: string }
      beginTime?: number
      endTime?: number
    }
    'eventmenu.goodsAnalyse': object
    'eventmenu.profitContribution': object
  }
}

export {}
