import { lbCurrency } from '@/foundation/core/numbers/money'
import type { Numeric } from '@/foundation/core/numbers/exact'

/** A label with its text or its amount of money. */
export interface Detail {
  label: string
  text?: string | number | null
  amount?: Numeric
  owed?: boolean
  strong?: boolean
  onTap?: () => unknown
}

/** A list in which `condition && entry` may stand for an entry. */
export type WithGaps<Entry> = readonly (Entry | false | null | undefined | '' | 0)[]

export function withoutGaps<Entry extends object>(entries: WithGaps<Entry>): Entry[] {
  return entries.filter((entry): entry is Entry => !!entry)
}

export const detailText = ({ text, amount }: Detail) => lbCurrency(amount) || String(text ?? '')
