import type { ShallowRef } from 'vue'
import type { StepLog } from '@/foundation/core/log'
import type { AttachedPicture, StoredPictures } from '@/foundation/services/attachments/types'
import type { AccountItem, SettlementAccount } from '@/domain/accounts/types'
import type { Storehouse } from '@/domain/company/types'
import type { OrderLine } from '@/domain/lines/rules/types'
import type { LineStore } from '@/domain/lines/store/lineStore'
import type { DocumentKind } from '../kinds'
import type { Paying } from '../rules/paying'
import type { CombinedPay } from '../rules/payments'
import type { Held } from '../rules/stockCheck'
import type { SourceMoney } from '../rules/sourceMoney'
import type { WipeZero } from '../rules/wipeZero'
import type { OrderState } from '../types'

/** What every save answers with. A kind whose number has another name maps it to `ordersSn`. */
export interface SavedDocument {
  id: number
  ordersSn: string
  optimisticLockVersion?: number
  /** Missing in a save's answer. */
  updateTime?: number
}

/** What the shared parts need to know of the editor that they stand in. */
export interface EditorKind<Saved extends SavedDocument = SavedDocument> {
  document: DocumentKind
  /** How the keys of its backups on the device begin. */
  backupName: string
  picturesOf(saved: SavedDocument): StoredPictures
  texts: {
    /** The titles of a new document and of a draft. */
    editor: string
    draft: string
    /** The verb that completes it, such as "出售". */
    action: string
    noDepot: string
    /** Follows a goods name, where a sale's advice to buy more does not fit. */
    batchShort?: string
  }
  /** Whether the line takes goods out of the warehouse, and so needs stock. */
  takesStock(line: OrderLine): boolean
  /** Reads a save's reply, also one that is found by its key afterwards. */
  toSaved(reply: unknown): Saved
  /** As the back end has it now. */
  getStanding(
    ordersSn: string,
  ): Promise<Pick<SavedDocument, 'optimisticLockVersion'> & { state: OrderState }>
}

/** What the user sets beside party, lines and payments. A kind may add to it. */
export interface EditedHeader {
  depotId?: number
  businessTime: number
  /** Nobody has chosen its date: until goods are in it, and when it is restored, it is for today. */
  followsClock?: boolean
  remark: string
  otherCost: number
  otherAccountItem?: Pick<AccountItem, 'id' | 'name'>
  /** Missing while the company's automatic wipe-zero, if any, decides. */
  wipeZero?: WipeZero
  /**
   * Of a return: the number of the sale or purchase whose goods go back. Empty where there is none, missing
   * where nothing tells.
   */
  sourceSn?: string
  /** The money of that one, as it was last read. */
  source?: SourceMoney
}

/** What is settled about a document that was completed before and is now being changed. */
export interface Booked {
  /** Whose account it stands on. */
  partyId: number
  depotName: string
  /** What came with it when it was last saved. */
  paid: number
  /** What of that came out of the client's balance. */
  paidFromBalance: number
  /** What it left open then. */
  leftOpen: number
  /** Settled by receipts since. */
  receiptFinished: number
  held: Held
}

/** A document as its editor finds it: new, copied, saved or restored, with all of it loaded. */
export interface Opening {
  lists: { allDept: Storehouse[]; totalAccounts: SettlementAccount[] }
  store: LineStore
  header: EditedHeader
  pictures: AttachedPicture[]
  /** None for a document whose payment is still to be worked out. */
  payments: CombinedPay[]
  /** What was due when these were entered. It can come to something else as it opens. */
  due?: number
  /** Where its money stood, of a document that is restored: more than its payments tell. */
  paying?: Paying
  saved?: SavedDocument
  booked?: Booked
  /** It holds lines that the back end does not have. */
  isUnsaved: boolean
  /** The number of goods whose line window is to open at once. */
  goodsToShow?: string
  /** Runs once the user has answered whether she wants other work back. */
  begin?: () => unknown
}

/** The document on the screen, which all parts of its editor share. */
export interface EditedDocument<Opened extends Opening = Opening> {
  kind: EditorKind
  opening: Opened
  store: Opened['store']
  /** Reactive. */
  header: Opened['header']
  pictures: ShallowRef<AttachedPicture[]>
  /** Missing until the first save. */
  saved: ShallowRef<SavedDocument | undefined>
  /** Reactive: receipts may come in while it is being changed. */
  booked?: Booked
  log: StepLog
}

/** What a list of lines asks of the document that it shows, which need not be one that is booked. */
export type LineOwner = Pick<EditedDocument, 'store' | 'booked'> & {
  kind: Pick<EditorKind, 'takesStock'>
}

/** Tells the user what it has found, and answers whether the save goes on. */
export type Check = (save: { isDraft: boolean }) => Promise<boolean>
