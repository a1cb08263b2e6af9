/** Chance that repeats itself: one seed always gives the same shop, or the same test run. */
export function seededRandom(seed: number) {
  let state = seed >>> 0

  function fraction(): number {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0
    return state / 2 ** 32
  }

  /** Both bounds included. */
  const integer = (least: number, most: number) =>
    least + Math.floor(fraction() * (most - least + 1))

  return {
    integer,
    chance: (probability: number) => fraction() < probability,
    pick: <Item>(items: readonly Item[]) => items[integer(0, items.length - 1)] as Item,
  }
}

export type Random = ReturnType<typeof seededRandom>
