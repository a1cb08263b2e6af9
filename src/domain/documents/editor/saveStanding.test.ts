/*
 * Checks the two pure functions that carry a save from one tap to the next, with short strings
 * standing for the editor's contents. `fateOf` is given one attempt and what was found under its
 * key, and must name what became of it. `savedAsDraft` is run over a series of saves, each
 * starting from the standing that the last one returned.
 */
import { expect, test } from 'vitest'
import {
  fateOf,
  type Found,
  savedAsDraft,
  type SavePurpose,
  type SaveStanding,
} from './saveStanding'

type Order = 'XS01'
const draft = { saved: 'XS01', isDraft: true } as const
const completed = { saved: 'XS01', isDraft: false } as const
const OPEN_KEY = 'a'

/** The editor holds "chips" when the user taps again. */
test.each<[string, sent: string | undefined, key: string | undefined, Found<Order>?, string?]>([
  ['that was never made', undefined, undefined, undefined, 'notBooked'],
  ['that is known to have failed', 'chips', undefined, undefined, 'notBooked'],
  ['of which the back end cannot tell', 'chips', OPEN_KEY, undefined, 'unknown'],
  ['that was booked without an answer', 'chips', OPEN_KEY, completed, 'completed'],
  [
    'that was booked before more was entered',
    'chi',
    OPEN_KEY,
    completed,
    'completedWithoutChanges',
  ],
  ['that another tab has made', undefined, undefined, completed, 'completed'],
  ['that left a draft, to which more was entered', 'chi', OPEN_KEY, draft, 'draft'],
])('an attempt %s', (_name, contents, pendingKey, found, fate) => {
  const sent = contents === undefined ? undefined : ({ purpose: 'complete', contents } as const)
  // With nothing found, the key alone decides between "unknown" and "notBooked". A completed
  // document is compared with what was sent: "chi" is not "chips", so changes are missing from it.
  // A draft is reported before any comparison.
  expect(fateOf({ pendingKey }, found, { sent }, 'chips').is).toBe(fate)
})

/** Each save sends what the editor holds; what it holds afterwards may differ by the answer. */
test.each<[string, [SavePurpose, sent: string, held?: string][], charged?: string]>([
  ['was never charged', [['draft', 'chips', 'chips']]],
  ['is being paid', [['charge', 'chips', 'chips at 9:00']], 'chips at 9:00'],
  ['was changed while it was saved', [['charge', 'chips']]],
  [
    'is only saved again',
    [
      ['charge', 'chips', 'chips at 9:00'],
      ['draft', 'chips at 9:00', 'chips at 9:01'],
    ],
    'chips at 9:01',
  ],
  [
    'was changed and saved since',
    [
      ['charge', 'chips', 'chips'],
      ['draft', 'water', 'water'],
      ['draft', 'chips', 'chips'],
    ],
  ],
])('what the client was charged for, of a draft that %s', (_name, saves, charged) => {
  // `charged` must survive from save to save. Sending "chips at 9:00", just as charged, moves it
  // on to "chips at 9:01". Sending "water" clears it, and going back to "chips" does not restore
  // it.
  const standing = saves.reduce<SaveStanding<Order>>(
    (before, [purpose, contents, held]) =>
      savedAsDraft({ ...before, sent: { purpose, contents } }, 'XS01', held),
    {},
  )
  expect(standing.charged).toBe(charged)
})
