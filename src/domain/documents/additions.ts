/*
 * Adds entries to the platform's interfaces by declaration merging, so that screens, server
 * settings, stale marks and rooms accept these keys with type checks; nothing here runs.
 */
import type { DocumentKind } from './kinds'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.operationRecords': { orderSn?: string }
  }
}

declare module '@/foundation/core/serverConfig' {
  interface BusinessConfig {
    zeroPaid?: number
  }
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** A logistics company was saved or deleted. */
    deliveryCompanies: undefined
  }
}

export {}

declare module '@/foundation/platform/rooms' {
  interface Room {
    documentKinds?: DocumentKind[]
  }
}
