import { defineAsyncComponent, type Component } from 'vue'
import { offered } from '@/foundation/platform'
import type { Client } from '@/features/clients/types'
import type { SaleClient } from './types'

/** What tells whether the client of an order will hear of it by SMS, and helps where she will not. */
export interface OrderSmsTipProps {
  kind: 'sale' | 'saleReturn'
  client: SaleClient
  /** Missing for one who is not on file, and when it could not be read. */
  record?: Client
  /** Opens the client's record, where her number is missing. */
  completePhone(): unknown
}

/** An order is written all the same where the tip cannot be loaded. */
export const OrderSmsTip = defineAsyncComponent<Component<OrderSmsTipProps>>(async () => {
  const tip = await offered('orderSmsTip')[0]?.().catch(() => undefined)
  return tip?.default ?? (() => undefined)
})
