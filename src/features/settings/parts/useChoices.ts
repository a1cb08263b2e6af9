import { useLoad, whileHere } from '@/foundation/platform'
import { chooseMany } from '@/foundation/widgets'

export interface Choice {
  id: number
  text: string
  note?: string
}

/**
 * What a form's ids may stand for. The form opens without it: chosen ids are then known to be there,
 * but not by name, and the list is asked for again when the user wants to choose.
 */
export function useChoices(read: () => Promise<Choice[]>) {
  const { data: known } = useLoad(read)

  function namesOf(ids: readonly number[] = []): string {
    const chosen = known.value?.filter(({ id }) => ids.includes(id)) ?? []
    return ids.length > 0 ? chosen.map(({ text }) => text).join('、') || '—' : ''
  }

  /** Answers the ticked ids, or nothing. Without `selected`, all are ticked at first. */
  async function tick(title: string, selected?: readonly number[]): Promise<number[] | undefined> {
    const items = (known.value ??= await whileHere(read()))
    const chosen = await chooseMany({
      title,
      items,
      selected: selected ?? items.map(({ id }) => id),
      key: ({ id }) => id,
      text: ({ text }) => text,
      note: ({ note }) => note,
    })
    return chosen?.map(({ id }) => id)
  }

  return { namesOf, tick }
}
