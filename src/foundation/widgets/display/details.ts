import { lbCurrency, lbMoney } from '@/foundation/core/numbers/money'
import type { Numeric } from '@/foundation/core/numbers/exact'

/** A label with its text or its amount of money. */
export interface Detail {
  label: string
  text?: string | number | null
  amount?: Numeric
  /** It is held, owed or paid, and has cents also where prices have none. */
  money?: boolean
  owed?: boolean
  strong?: boolean
  onTap?: () => unknown
}

/** A list in which `condition && entry` may stand for an entry. */
export type WithGaps<Entry> = readonly (Entry | false | null | undefined | '' | 0)[]

export function withoutGaps<Entry extends object>(entries: WithGaps<Entry>): Entry[] {
  return entries.filter((entry): entry is Entry => !!entry)
}

export const detailText = ({ text, amount, money }: Detail) =>
  (money ? lbMoney : lbCurrency)(amount) || String(text ?? '')
