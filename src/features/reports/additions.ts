declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    /** `tabIndex` "1" opens the details. */
    'eventmenu.businessStatistical': { tabIndex?: string }
    'eventmenu.operateDetail': object
    'eventmenu.customerAnalysis': { tabKey?: string; storeId?: null }
    'eventmenu.returnVisitRecord': object
    'eventmenu.revenueReport': object
    /** With a document's number, its trades; without `tradeSn` the newest is shown at once. */
    'eventmenu.paymentRecord': { ordersSn?: string; tradeSn?: string }
  }
}

declare module '@/foundation/core/lruPersistCache' {
  interface PersistCacheValues {
    /** JSON text: what the purchase report starts with. */
    purchaseQueryCondition: string
    /** JSON texts: the days with which these reports open again. */
    outStoreQueryCondition: string
    inStoreQueryCondition: string
    goodsSummaryQueryCondition: string
  }
}

export {}
