import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'

/**
 * The normal run plays one history of so many. Where the rule behind them has changed, play all of them, with the
 * environment variable ALL_HISTORIES=1.
 */
export const someOf = <History>(histories: readonly History[], oneOf: number): History[] =>
  histories.filter((_, place) => process.env.ALL_HISTORIES || place % oneOf === 0)

/**
 * For `afterEach`, where every history has a shop of its own: the engine does not see how large one in memory is, and
 * would keep thousands of them.
 */
export async function freeShops(): Promise<void> {
  if (!process.env.ALL_HISTORIES) return
  setFlagsFromString('--expose_gc')
  runInNewContext('gc')()
  // What that has found is freed in a pause.
  await new Promise((resolve) => setTimeout(resolve))
}
