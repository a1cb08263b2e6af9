import { add } from './books/amounts'

/**
 * What a clerk writes down of one sale or purchase, from common sense alone, to hold the app's figures against. An
 * amount owed is below 0 where money is held in advance.
 */
export function openNotebook(owedBefore: number) {
  const owed = { before: owedBefore, forIt: 0, since: 0 }
  const book = {
    owed,
    /** What was paid for it and has not been paid back. */
    paid: 0,
  }

  function note({ paid = 0, owes = 0 }) {
    book.paid = add(book.paid, paid)
    owed.forIt = add(owed.forIt, owes)
  }

  /** Names no order: it pays the oldest debt first, unless money in advance covers that. The rest is in advance. */
  function noteUnnamed(amount: number, isMoney = true) {
    const forOlder = Math.min(amount, Math.max(owed.before, 0))
    const notCovered = add(owed.forIt, Math.min(owed.before, 0))
    const forIt = Math.min(add(amount, -forOlder), Math.max(notCovered, 0))
    owed.before = add(owed.before, -forOlder)
    owed.since = add(owed.since, -amount, forOlder, forIt)
    note({ paid: isMoney ? forIt : 0, owes: -forIt })
  }

  /**
   * What is wrong once all has gone back, but for goods that were `kept` in exchange. What was paid may then only
   * stay for what else is owed.
   */
  function objection(kept = 0): string | undefined {
    const more = add(kept, -book.paid, -owed.forIt)
    const owedElse = Math.max(add(owed.before, owed.since), 0)
    const heldBack = add(book.paid, -kept, -owedElse)
    if (more !== 0) return `${more} more than before`
    return heldBack > 0 ? `${heldBack} is held back` : undefined
  }

  return Object.assign(book, { note, noteUnnamed, objection })
}
