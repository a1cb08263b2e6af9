declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.brdOrderList': {
      /** The tab to start on. */
      orderStatus?: number | ''
    }
    'eventmenu.brdOrderEdit': {
      ordersSn: string
      /** The screen of batch conversion that it was opened from. */
      formPage?: string
    }
    'eventmenu.batchProcessOrderBase': {
      /** 1 converts orders one by one, 2 merges those of each buyer. */
      processType?: number | string
      /** What the order list was narrowed to. */
      query?: object
    }
    'eventmenu.brdReturnOrderList': object
    'eventmenu.brdReturnOrderEdit': { afterSalesSn: string }
  }
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** An order of the micro-shop was changed, converted or shipped. */
    shopOrders: undefined
  }
}

export {}
