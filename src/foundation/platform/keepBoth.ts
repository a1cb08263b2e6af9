import {
  deepCopy,
  isDeepEqual,
  undoesOthers,
  withFormerSave,
  withOwnChanges,
} from '@/foundation/core/collections/records'
import { RequestError } from '@/foundation/core/http'
import { refilled } from '@/foundation/core/http/sent'
import { showConfirm } from './windows/dialogs'

const QUESTION = '您改的内容，同事刚刚也改过。继续保存，将以您填写的为准。'

/** What was last sent from a form, by the record as that has opened it, or what else lives as long. */
const sentFrom = new WeakMap<object, object>()
/** Stands for a form where only what is ticked there is meant. */
const ticksOf = new WeakMap<object, object>()

/** Stands for a row that was there when the list was opened. */
const REMOVED = 'removed'

const hasId = (record: object) => 'id' in record && !!record.id

/** Rows that cannot be told apart stay rows of their own. */
function byName<Row>(rows: readonly Row[], key: (row: Row) => string): Record<string, Row> {
  const named: Record<string, Row> = {}
  for (const row of rows) {
    // What begins like this keeps its place in the record.
    let name = `#${key(row)}`
    while (name in named) name += '#'
    named[name] = row
  }
  return named
}

/**
 * For a record in several parts: `lay` gives each as it is to be stored, and `ask` comes before the
 * save, once for them all.
 */
export function keepBothInParts() {
  const sent: [form: object, edited: object][] = []
  let undoesAny = false

  function lay<Stored extends object>(
    stored: Stored,
    opened: NoInfer<Partial<Stored>>,
    edited: NoInfer<Partial<Stored>>,
    groups: readonly (readonly (keyof Stored & string)[])[] = [],
    form: object = opened,
  ): Stored {
    // A reply without the record reads as a blank one, which a save would put in its place.
    if (hasId(opened) && !hasId(stored)) throw new RequestError('badReply')
    const now = refilled<Stored>(stored, opened)
    const former = sentFrom.get(form)
    const known = former ? withFormerSave<Stored>(now, opened, former) : opened
    undoesAny ||= undoesOthers<Stored>(now, known, edited, groups)
    sent.push([form, deepCopy(edited)])
    return withOwnChanges<Stored>(now, known, edited, groups)
  }

  /** For a list whose rows are each changed by themselves, and told apart by their `key`. */
  function layRows<Row extends object>(
    stored: readonly Row[],
    opened: readonly Row[],
    edited: readonly Row[],
    key: (row: Row) => string,
    form: object = opened,
  ): Row[] {
    const before = byName(opened, key)
    const removed = Object.fromEntries(
      Object.keys(before).map((name): [string, typeof REMOVED] => [name, REMOVED]),
    )
    const listOf = (rows: readonly Row[]): Record<string, Row | typeof REMOVED | undefined> => ({
      ...removed,
      ...byName(rows, key),
    })
    const whole = lay(listOf(stored), before, listOf(edited), [], form)
    // In the order in which she has them before her, unless she has left it as it was.
    const hasMoved = !isDeepEqual(edited.map(key), opened.map(key))
    const inOrder = { ...byName(hasMoved ? edited : stored, key), ...whole }
    return Object.values(inOrder).flatMap((row) => (row && row !== REMOVED ? row : []))
  }

  /** For the ids of what is ticked. `form` is the record as it was opened, or what else lives as long. */
  function layTicks<Id extends string | number>(
    form: object,
    stored: readonly Id[],
    opened: readonly Id[],
    edited: readonly Id[],
  ): Id[] {
    const ticks = ticksOf.get(form) ?? {}
    ticksOf.set(form, ticks)
    const rowsOf = (ids: readonly Id[]) => ids.map((id) => ({ id }))
    const idOf = ({ id }: { id: Id }) => String(id)
    const rows = layRows(rowsOf(stored), rowsOf(opened), rowsOf(edited), idOf, ticks)
    return rows.map(({ id }) => id)
  }

  async function ask(): Promise<void> {
    if (undoesAny && !(await showConfirm(QUESTION, { buttons: ['取消', '继续保存'] })))
      throw new RequestError('dropped')
    for (const [form, edited] of sent) sentFrom.set(form, edited)
  }
  return { lay, layRows, layTicks, ask }
}

/**
 * Lays this user's changes over the record as it is stored now, so that a colleague's stay. Where both
 * have changed the same, only one can: she is asked, and nothing is saved when she thinks better of it.
 */
export async function keepBoth<Stored extends object>(
  stored: Stored,
  opened: NoInfer<Partial<Stored>>,
  edited: NoInfer<Partial<Stored>>,
  groups: readonly (readonly (keyof Stored & string)[])[] = [],
): Promise<Stored> {
  const { lay, ask } = keepBothInParts()
  const whole = lay<Stored>(stored, opened, edited, groups)
  await ask()
  return whole
}

/**
 * For a list of which this user has ticked and unticked some: those of a colleague stay so. Two can
 * hardly differ about a tick, so nobody is asked.
 */
export async function keepBothTicks<Id extends string | number>(
  form: object,
  stored: readonly Id[],
  opened: readonly Id[],
  edited: readonly Id[],
): Promise<Id[]> {
  const { layTicks, ask } = keepBothInParts()
  const ticks = layTicks(form, stored, opened, edited)
  await ask()
  return ticks
}

/** For a record that holds others as its `parts`: what has changed in those is laid member by member, too. */
export async function keepBothWithin<
  Name extends string,
  Stored extends { [Part in Name]?: object | null },
>(
  parts: readonly Name[],
  stored: Stored,
  opened: NoInfer<Stored>,
  edited: NoInfer<Stored>,
  groups: readonly (readonly (keyof Stored & string)[])[] = [],
): Promise<Stored> {
  const { lay, ask } = keepBothInParts()
  const now = refilled<Stored>(stored, opened)
  const laid: Record<string, object> = {}
  for (const part of parts) {
    const own = edited[part]
    if (own) laid[part] = lay<object>(now[part] ?? {}, opened[part] ?? {}, own)
  }
  const whole = lay<Stored>({ ...now, ...laid }, opened, { ...edited, ...laid }, groups)
  await ask()
  return whole
}
