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

/** Gives false where there is nothing to do, so that another history is the same. */
export type Step<History> = (history: History, inAdvance: number) => unknown
type Steps<History> = Record<string, Step<History>>

interface Plan<History> {
  owedBefore: number
  /** The sale or purchase itself, and what happens since. */
  steps: [Steps<History>, Steps<History>]
  begin(): History
}

/**
 * Plays every history of a sale or purchase whose goods then go back in one, two or three parts, and names those in
 * which something is wrong. Unless `ALL_HISTORIES=1` is in the environment, it plays one of eleven.
 */
export async function playHistories<
  History extends { sendAllBack(parts: number): Promise<string | undefined> },
>({ owedBefore, steps: [orders, since], begin }: Plan<History>): Promise<string[]> {
  const histories = Object.entries(orders).flatMap(([first, order]) =>
    Object.entries(since).flatMap(([then, happens]) =>
      [1, 2, 3].map((parts) => ({
        name: `${first}; ${then}; back in ${parts}`,
        order,
        happens,
        parts,
      })),
    ),
  )
  const step = process.env.ALL_HISTORIES ? 1 : 11
  const broken: string[] = []
  for (const { name, order, happens, parts } of histories.filter((_, at) => at % step === 0)) {
    const history = begin()
    if ((await order(history, -owedBefore)) === false) continue
    if ((await happens(history, -owedBefore)) === false) continue
    const objection = await history.sendAllBack(parts)
    if (objection) broken.push(`${name}: ${objection}`)
  }
  return broken
}
