import type { SaveTicket } from '@/foundation/core/http'
import type { Collection } from '../online/useCollection'
import type { SaveType } from '../types'
import type { Check, EditedDocument, EditorKind, SavedDocument } from './types'
import type { Amounts } from './useAmounts'
import type { Heading } from './useHeading'
import type { LineList } from './useLineList'
import type { Payments } from './usePayments'

/** What a save needs of the editor. */
export type SavableDocument = EditedDocument & {
  lines: Pick<LineList, 'lateCodes' | 'isScanning' | 'takeCode'> &
    Partial<Pick<LineList, 'giveDefaultBatches'>>
  heading: Pick<Heading, 'readDepotsAgain'>
  amounts?: Amounts
  paying?: Pick<Payments, 'readAccountsAgain'>
}

/** What a kind does at each step of a save, in this order. */
export interface SaveSteps<Saved extends SavedDocument> {
  kind: EditorKind<Saved>
  /** Somebody has ordered this very document, so its draft never becomes another beside it. */
  isOrdered?: boolean
  /** Settles what is still being typed or looked up. False ends the save. */
  prepare?(save: { isDraft: boolean }): Promise<boolean>
  checks: readonly Check[]
  /**
   * A last question that may still change the document, such as a checkout's payment panel. It may
   * say yes with a pay code that was scanned meanwhile.
   */
  confirm?(save: { isDraft: boolean; payCode?: string }): Promise<boolean | { payCode?: string }>
  /** Gives the back end's reply, which `kind.toSaved` reads. */
  send(saveType: SaveType, ticket: SaveTicket, payCode?: string): Promise<unknown>
  /** Reads again what the back end may have refused because somebody else has changed it. */
  afterRefusal?(): Promise<void>
  /** Collects scan and card payments. Such a document stays a draft until they have come. */
  online?: Collection & {
    /** A draft that was opened, and paid without another save, as a save would have given it. */
    asSaved(opened: SavedDocument): Saved
  }
  /** Takes what the back end has given the document. It runs after every save that was booked. */
  take?(saved: Saved, save: { isDraft: boolean }): void
  /** Follows a draft save, in place of staying on the draft. */
  afterDraft?(saved: Saved): Promise<unknown>
  /** Comes between completing and leaving. It runs once, and its failure holds nobody back. */
  afterComplete?(saved: Saved): Promise<unknown>
  doneText(saved: Saved): string
  /** The editor stays until the document has its pictures, as its detail takes none. */
  waitsForPictures?: boolean
  /** Replaces the editor, and tells whether it did. Without it the document's detail follows. */
  showNext?(saved: Saved): Promise<boolean>
}
