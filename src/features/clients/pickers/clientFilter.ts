/*
 * Builds picker fields for filter panels that choose clients, client categories or client tags.
 * Clients travel as `val` and `text`, the shape that the client picker answers, while categories
 * and tags keep `id` and `name` and share one builder. For a request, clientIdsOf joins chosen
 * clients into one string: ids 3 and 8 become "3,8", and an empty choice becomes undefined.
 */
import { getClientItems } from '@/domain/goods/api/clientItems'
import { toastShow, withSpinner } from '@/foundation/platform'
import { scanCode } from '@/foundation/services'
import { chooseOne } from '@/foundation/widgets'
import { findClientsByCard } from '../searchApi'
import { getTagsToChoose } from '../tags/api'
import { pickClient, pickClients } from './clients'

export interface ChosenClient {
  val: number
  text: string
}

/**
 * Answers undefined when nothing was scanned, so the field gets no client from it. The lookup may
 * give several rows, and a row is taken only if its card number equals the scanned code exactly.
 */
async function scanClientCard(): Promise<ChosenClient | undefined> {
  const code = await scanCode()
  if (!code) return undefined
  const rows = await withSpinner(findClientsByCard(code))
  if (rows.length === 0) toastShow('无该会员卡号')
  const holder = rows.find(({ serialCardNumber }) => serialCardNumber === code)
  return holder && { val: holder.id, text: holder.clientName }
}

/** A client as the field `key` of a filter panel: picked, or found by her member card. */
export const clientFilter = <Key extends string>(key: Key) =>
  ({
    kind: 'picker',
    key,
    label: '客户',
    // The current choice is handed back to the window by its id; with none chosen the id is
    // undefined.
    pick: (current?: ChosenClient) => pickClient({ selectedId: current?.val }),
    scan: scanClientCard,
    text: ({ text }: ChosenClient) => text,
  }) as const

/** The same for several clients at once. */
export const clientsFilter = <Key extends string>(key: Key) =>
  ({
    kind: 'picker',
    key,
    label: '客户',
    pick: (current?: ChosenClient[]) => pickClients(current),
    text: (clients: ChosenClient[]) => clients.map(({ text }) => text).join('、'),
  }) as const

/** As lists ask for them; nothing while none is chosen. */
export const clientIdsOf = (clients: ChosenClient[] = []) =>
  clients.map(({ val }) => val).join() || undefined

/** A category or a tag of clients. */
interface Named {
  id: number
  name: string
}

/**
 * `items` is passed on as a function, so the choices are asked for when the window needs them and
 * not when the panel's fields are built. `label` serves twice: as the field's name and, after
 * '选择', as the window's title.
 */
const choiceAmong = <Key extends string>(key: Key, label: string, items: () => Promise<Named[]>) =>
  ({
    kind: 'picker',
    key,
    label,
    pick: (current?: Named) =>
      chooseOne<Named>({
        title: `选择${label}`,
        items,
        key: ({ id }) => id,
        text: ({ name }) => name,
        selected: current?.id,
      }),
    text: ({ name }: Named) => name,
  }) as const

export const clientItemFilter = <Key extends string>(key: Key) =>
  choiceAmong(key, '客户分类', () => getClientItems())

export const clientTagFilter = <Key extends string>(key: Key) =>
  choiceAmong(key, '客户标签', getTagsToChoose)
