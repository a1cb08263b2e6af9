import { seededRandom } from './frame/random'

/** What a test run plays of all short histories. With HISTORIES=all in the environment it plays every one. */
export function someOf<History>(histories: readonly History[], count = 100): readonly History[] {
  if (process.env.HISTORIES === 'all') return histories
  const random = seededRandom(histories.length)
  return Array.from({ length: count }, () => random.pick(histories))
}
