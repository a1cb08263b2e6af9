import { isRefused } from '@/foundation/core/http'
import { withProgress } from './progress'

interface Task<Item> {
  /** What is being done, such as "正在上架". */
  text: string
  items: readonly Item[]
  /** How many the user counts in an item; 1 unless given. */
  size?: (item: Item) => number
  /** Exactly one is under way at a time. */
  work: (item: Item) => Promise<unknown>
  /** Asks after a refusal whether to go on with the rest. Without it, the refusal ends the task. */
  goesOn?: (refusal: Error, item: Item, left: number) => Promise<boolean | undefined>
}

/**
 * Works through many records in turn and shows how far it is. Answers whether it came to the end.
 * Whatever is no refusal, such as a lost connection, ends it as an error.
 */
export function runInTurn<Item>({ text, items, size = () => 1, work, goesOn }: Task<Item>) {
  const total = items.reduce((sum, item) => sum + size(item), 0)
  return withProgress(`${text}...`, async (report) => {
    let done = 0
    for (const [position, item] of items.entries()) {
      report(done / total, `${text}${done}/${total} ...`)
      try {
        await work(item)
      } catch (error) {
        if (!goesOn || !isRefused(error)) throw error
        const left = items.length - position - 1
        if (!(await goesOn(error, item, left))) return false
      }
      done += size(item)
    }
    return true
  })
}
