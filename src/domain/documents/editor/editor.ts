import type { EditedDocument } from './types'
import type { Amounts } from './useAmounts'
import type { Heading } from './useHeading'
import type { LineList } from './useLineList'
import type { Payments } from './usePayments'
import type { SaveFlow } from './useSaveFlow'

/** The names under which the components look for the parts. Each asks only for those it shows. */
interface Parts {
  heading: Heading
  lines: LineList
  amounts: Amounts
  paying: Payments
  save: SaveFlow
}

export type EditorWith<Name extends keyof Parts> = EditedDocument & Pick<Parts, Name>
