import type { Supplier } from './types'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.supplierList': object
    'eventmenu.supplierDetail': { id: number }
    'eventmenu.supplierEdit': {
      /** The supplier to change. Without it, one is added. */
      id?: number
      /** What a new supplier is called at first. */
      name?: string
      /** Hears of the saved supplier once the editor has been left. */
      onSaved?: (supplier: Supplier) => unknown
    }
    'eventmenu.supplierAcc': object
    'eventmenu.supplierDebtDetail': {
      oppositeSideId: number
      supplierName: string
      /** Shown until it has been read. */
      balance?: number
    }
  }
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** A supplier was added, changed or deleted. */
    suppliers: undefined
    /** The supplier with this id is gone: his detail leaves. */
    deletedSupplier: number
  }
}
