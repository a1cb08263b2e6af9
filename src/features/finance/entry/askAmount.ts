/*
 * Opens the keyboard on an entry's present amount and writes to that same object, on input and
 * again with the final answer. An undefined answer leaves whatever `onInput` wrote last.
 */
import { LIMITAMOUNT } from '@/domain/accounts/rules/entries'
import { moneyPlaces } from '@/foundation/core/numbers/money'
import { openKeyBoard } from '@/foundation/widgets'

/** Lets the user type an entry's amount, which follows her keys. */
export async function askAmount(entry: { amount?: number }, title: string, places = moneyPlaces()) {
  const value = entry.amount
  const onInput = (typed?: number) => void (entry.amount = typed)
  const typed = await openKeyBoard({
    title,
    value,
    places,
    max: LIMITAMOUNT,
    emptied: 0,
    takesOnBack: true,
    onInput,
  })
  if (typed !== undefined) entry.amount = typed
}
