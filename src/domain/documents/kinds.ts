import type { Right } from '@/foundation/core/constants/rights'
import { goByName, offered } from '@/foundation/platform'
import type { ScreenName } from '@/foundation/platform/screens'

/**
 * All that lists, details and links need to know of a kind of document. It is plain data, since
 * its room offers it with the start. A room may extend it with what only its own screens read.
 */
export interface DocumentKind {
  /** The letters in each of its numbers. */
  prefix: string
  /** What its states and requests call its number, such as `ordersSn` or `purchaseSn`. */
  numberKey: string
  /** Its code in printing, one of `OrderType`. */
  orderType: number
  /** The company's industry may decide on the editor. Empty: nobody begins such a document. */
  states: { list: ScreenName; detail: ScreenName; editor: () => string }
  rights: Record<'view' | 'edit' | 'print', Right>
  paths: { list: string; revoke?: string }
  /** `booked` is the word for one that is neither a draft nor revoked. */
  texts: Record<'name' | 'list' | 'booked', string>
}

/** A company may put letters of its own before the prefix. */
export function kindOfNumber(ordersSn: string): DocumentKind | undefined {
  const kinds = offered('documentKinds')
  return (
    kinds.find(({ prefix }) => ordersSn.startsWith(prefix)) ??
    kinds.find(({ prefix }) => ordersSn.includes(prefix))
  )
}

/** Shows a document of any kind. A number of no known kind opens nothing. */
export async function openDocument(ordersSn: string, open = goByName): Promise<boolean> {
  const kind = kindOfNumber(ordersSn)
  return !!kind && open(kind.states.detail, { [kind.numberKey]: ordersSn })
}
