import type { CouponSending } from './couponSending'
import type { MemberCardSharing } from './memberCardSharing'
import type { Client, ClientPointRule, ClientTag } from './types'

export interface ClientEditParams {
  /** The client to change. Without it, one is added. */
  id?: number
  /** What a new client is called at first. */
  name?: string
  /** Hears of the saved client once the editor has been left. */
  onSaved?: (client: Client) => unknown
}

interface ClientDetailParams {
  id: number
  /** The tab to begin with, where the detail has tabs. */
  tabKey?: number
  lastBusinessTime?: number
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    /** With a tag, the list starts filtered by it. */
    'eventmenu.clientList': { tag?: ClientTag }
    'eventmenu.clientDetail': ClientDetailParams
    'eventmenu.newClientDetail': ClientDetailParams
    'eventmenu.clientEdit': ClientEditParams
    'eventmenu.clientLabel': Record<string, never>
    'eventmenu.clientPointList': Record<string, never>
    /** A new rule is stored already, and is deleted again when it is left unsaved. */
    'eventmenu.clientPointEdit': { rule: ClientPointRule; others: ClientPointRule[]; isNew?: true }
    'eventmenu.intelligentCard': object
    'eventmenu.clientDebt': object
    'eventmenu.clientDebtDetail': {
      oppositeSideId: number
      clientName: string
      /** Shown until her balance has been read. */
      clientBanlance?: number
      /** A receipt for this order is opened at once. */
      detailOrdersSn?: string
      createTimeBegin?: number
      createTimeEnd?: number
    }
    'eventmenu.clientDepositRecord': {
      oppositeSideId: number
      clientName: string
      /** As in her ledger. */
      clientBanlance?: number
    }
  }
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    pointRules: undefined
    /** A client was added, changed or deleted, or her points have moved. */
    clients: undefined
    /** The client with this id is gone: her detail goes back. */
    deletedClient: number
    /** The client with this id has a new visit record. */
    clientVisits: number
  }
  interface AppEvents {
    /** The client with this id was deleted: whoever has chosen her drops her. */
    refreshClinentChoosed: number
  }
}

declare module '@/foundation/platform/rooms' {
  interface Room {
    couponSending?: (() => Promise<CouponSending>)[]
    memberCardSharing?: (() => Promise<MemberCardSharing>)[]
  }
}
