import { defineWindow, checkRight } from '@/foundation/platform'
import { withoutGaps, type WithGaps } from '../display/details'
import type { Option } from '../chooser/option'
import type { MenuItem } from './menuItem'

const openActionSheet = defineWindow(() => import('./ActionSheet.vue'), { isBasic: true })
const openPopoverMenu = defineWindow(() => import('./PopoverMenu.vue'), { isBasic: true })

async function carryOut<Item extends MenuItem>(items: Item[], position?: number) {
  const item = position === undefined ? undefined : items[position]
  if (!checkRight(item?.right)) return undefined
  await item?.run?.()
  return item
}

/** A sheet of actions from the bottom. Answers the chosen item. */
export async function showActions<Item extends MenuItem>(
  entries: WithGaps<Item>,
  options: { title?: string; cancelText?: string; closesAfter?: number } = {},
): Promise<Item | undefined> {
  const items = withoutGaps(entries)
  return carryOut(items, await openActionSheet({ items, ...options }))
}

/** One entry for several of a kind, which it offers in a sheet. A single one stands for itself. */
export function groupedItems(text: string, icon: string, entries: WithGaps<MenuItem>) {
  const items = withoutGaps(entries)
  const [first] = items
  if (items.length < 2) return first && { ...first, icon: first.icon ?? icon }
  return { text, icon, run: () => showActions(items, { title: text }) } satisfies MenuItem
}

/** A small menu that hangs on what was tapped. Answers the chosen item. */
export async function showMenu<Item extends MenuItem>(
  tap: Event | Element,
  entries: WithGaps<Item>,
): Promise<Item | undefined> {
  const tapped = tap instanceof Event ? (tap.currentTarget ?? tap.target) : tap
  if (!(tapped instanceof Element)) return showActions(entries)
  const items = withoutGaps(entries)
  return carryOut(items, await openPopoverMenu({ items, anchor: tapped.getBoundingClientRect() }))
}

/** A small menu of what something can be, with what it is now ticked. */
export const showOptions = <Value>(
  tap: Event | Element,
  options: readonly Option<Value>[],
  current: Value,
  choose: (value: Value) => unknown,
) =>
  showMenu(
    tap,
    options.map(({ value, text, note }) => ({
      text,
      note,
      checked: value === current,
      run: () => choose(value),
    })),
  )
