import type { OrderDetail } from '../types'

/** A saved sale order or return that is being shared, as its screen shows it. */
export interface SharedOrder {
  ordersSn: string
  /** 1 for a sale, 2 for a return. It is also the type of its prints. */
  type: 1 | 2
  /** With its lines in the order in which they are shown. */
  detail: OrderDetail
}
