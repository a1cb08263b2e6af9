import type { ShallowRef } from 'vue'
import type { StepLog } from '@/foundation/core/log'
import type { AccountItem } from '@/domain/accounts/types'
import type { LineStore } from '@/domain/lines/store/lineStore'
import type { Promotions } from '../rules/promotions'
import type { getAllData } from '../startApi'
import type { CombinedPay, OrderDelivery, SaleClient, SaleOrder } from '../types'
import type { AttachedPicture } from '@/foundation/services/attachments/types'
import type { ClientFacts } from './clientFacts'

export type StartLists = Awaited<ReturnType<typeof getAllData>>

/** What the user sets beside client, lines, promotions and payments. */
export interface EditedHeader {
  depotId?: number
  salerId?: number
  businessTime: number
  pickUpTime?: number
  remark: string
  otherCost: number
  otherAccountItem?: Pick<AccountItem, 'id' | 'name'>
  /** Missing while the company's automatic wipe-zero, if any, decides. */
  wipeZero?: number
}

/** An order as the editor finds it: new, copied, saved or restored, with all of it loaded. */
export interface Opening {
  lists: StartLists
  store: LineStore
  saleClient: SaleClient
  clientFacts: ClientFacts
  header: EditedHeader
  promotions: Promotions
  pictures: AttachedPicture[]
  /** None for an order whose payment is still to be worked out. */
  payments: CombinedPay[]
  delivery: OrderDelivery
  saved?: SaleOrder
  /** By goods number, the stock that a sold order has taken already. */
  held?: Map<string, number>
  /** It holds lines that the back end does not have. */
  isUnsaved: boolean
}

/** The order on the screen, which all parts of the editor share. */
export interface EditedOrder {
  opening: Opening
  store: LineStore
  /** Reactive. */
  header: EditedHeader
  /** The order as the back end has it; missing until the first save. */
  saved: ShallowRef<SaleOrder | undefined>
  /** Goes back as it came: a delivery that was entered elsewhere outlives a save from here. */
  delivery: ShallowRef<OrderDelivery>
  /** The sold order that is being changed. */
  sold?: SaleOrder
  log: StepLog
}
