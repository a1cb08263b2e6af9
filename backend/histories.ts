/**
 * The normal run plays one history of so many. Where the rule behind them has changed, play all of them, with the
 * environment variable ALL_HISTORIES=1.
 */
export const someOf = <History>(histories: readonly History[], oneOf: number): History[] =>
  histories.filter((_, place) => process.env.ALL_HISTORIES || place % oneOf === 0)
