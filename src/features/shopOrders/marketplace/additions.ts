declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.ecommerce': Record<string, never>
    'eventmenu.eshopList': Record<string, never>
    'eventmenu.eshopInfo': {
      /** None for a new shop. */
      id?: number
    }
    'eventmenu.taoBaoOrderList': Record<string, never>
    'eventmenu.eshopOrderEdit': {
      id: number
      /** Called when the order has been shipped. */
      onSent?: () => void
    }
  }
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** A linked shop was saved or deleted. */
    eshops: undefined
    /** Marketplace orders have changed. Those ticked in the list may stay so after some changes. */
    eshopOrders: { keepsTicks: boolean } | undefined
  }
}

export {}
