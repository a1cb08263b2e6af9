/*
 * Narrows a list of parties to a range of balances and sums such a list up. A balance above zero
 * is a debt, one below zero is money paid in advance.
 */
import { add } from '../books/amounts'
import type { Input } from '../frame/input'

interface Owing {
  balance: number
}

/** Those within the request's bounds. Who owes or is owed most comes first. */
export function debtsWithinBounds<Row extends Owing>(input: Input, parties: Row[]): Row[] {
  // A missing bound is open, and both bounds are inclusive.
  const least = input.number('balanceFrom') ?? -Infinity
  const most = input.number('balanceTo') ?? Infinity
  return parties
    .filter(({ balance }) => least <= balance && balance <= most)
    .sort((a, b) => b.balance - a.balance)
}

/**
 * Balances of 100, -30 and 0 give a total of 70, one debtor, 100 owed and 30 prepaid.
 */
export function sumsOfDebts(parties: Owing[]) {
  const balances = parties.map(({ balance }) => balance)
  const owed = balances.filter((balance) => balance > 0)
  return {
    total: add(...balances),
    debtors: owed.length,
    owed: add(...owed),
    prepaid: add(...balances.map((balance) => Math.max(0, -balance))),
  }
}
