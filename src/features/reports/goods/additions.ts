declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    /** The overview names the kind of its period, and hands over its ends. Its figures are all stores'. */
    'eventmenu.unmarketableOrHotGoods': {
      tabKey?: string
      selectPeriod?: { key: string; name: string }
      beginTime?: number
      endTime?: number
      storeId?: null
    }
    'eventmenu.goodsAnalyse': object
    'eventmenu.profitContribution': object
  }
}

export {}
