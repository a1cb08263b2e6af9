export interface Named {
  id: number
  name: string
}

/**
 * What a stored id stands for. Without the list that names it, the choice is kept, so that a save
 * does not lose it.
 */
export function chosenIn(list: readonly Named[] | undefined, id?: number | ''): Named | undefined {
  if (!id) return undefined
  return list?.length ? list.find((entry) => entry.id === id) : { id, name: '—' }
}
