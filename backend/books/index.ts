/*
 * Adds the books' schema, reset groups, default settings and seeding to the catalogue's area, and
 * exports the two joined as one.
 */
import { type Area, joinAreas } from '../frame/area'
import { ACCOUNTS } from '../session/accounts'
import { catalogueArea } from './catalogue'
import { booksSchema } from './schema'
import { BOOKS_AGE_IN_DAYS, DAY } from './seed/fixed'
import { seedOpeningBooks } from './seed/openingBooks'
import { furnishRegisters, seedRegisters } from './seed/registers'

/** Every document is stored here once. Stock, debts and balances follow from the documents. */
export const booksArea: Area = joinAreas(catalogueArea, {
  schema: booksSchema,
  resets: [
    {
      businessRecord: ['documents', 'documentNumbers', 'operationRecords', 'batches'],
      client: ['clients'],
      supplier: ['suppliers'],
    },
  ],
  settings: { woutOrWinStore: 0, storedNumberJudgeWay: 'currentNumber', saleNegativeStore: 1 },
  furnish: furnishRegisters,
  seed(db) {
    // One past moment, a fixed number of whole days back, serves both steps below. Where an actor
    // carries a `time`, `bookDocument` uses it instead of the clock, for the document's number as
    // well as its dates.
    const time = Date.now() - BOOKS_AGE_IN_DAYS * DAY
    seedRegisters(db, time)
    seedOpeningBooks(db, { id: ACCOUNTS.owner.id, time })
  },
})
