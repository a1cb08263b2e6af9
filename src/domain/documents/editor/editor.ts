import type { EditedDocument, LineOwner } from './types'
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

/** For a component that only shows lines, of whatever they are part. */
export type WithLines<Name extends keyof LineList> = LineOwner & {
  lines: Pick<LineList, Name>
}

/** For a component that also serves kinds with a list of lines of their own. */
export type EditorWithLines<Name extends keyof LineList> = EditedDocument & {
  lines: Pick<LineList, Name>
}

export type EditorWith<Name extends keyof Parts> = EditedDocument & Pick<Parts, Name>
