export interface Named {
  id: number
  name: string
}

/**
 * What a stored id stands for. One that no list names is kept, so that a save does not lose it: the
 * list could not be read, or leaves out what belongs to another store than this user's.
 */
export function chosenIn(list: readonly Named[] | undefined, id?: number | ''): Named | undefined {
  if (!id) return undefined
  return list?.find((entry) => entry.id === id) ?? { id, name: '—' }
}
