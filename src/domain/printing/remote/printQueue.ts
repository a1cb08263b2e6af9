import type { ReceivedItem } from './remoteRules'

export type PrintState = 'notPrint' | 'inPrint' | 'havePrint' | 'errorPrint' | 'noPrintPermission'

export interface QueueItem extends ReceivedItem {
  printState: PrintState
  /** When its print began. */
  printTimeStr?: number
}

export const ERROR_TIME_OUT = 60_000

interface Surroundings {
  now(): number
  mayPrint(item: QueueItem): boolean
  /** Starts to print, and tells the queue of the outcome by `finish`. It may never do so. */
  start(item: QueueItem): void
}

/** Works strictly in order on `items`, which keeps the finished ones too. */
export function createPrintQueue(items: QueueItem[], { now, mayPrint, start }: Surroundings) {
  const stack = () => items.filter(({ printState }) => ['notPrint', 'inPrint'].includes(printState))

  function take(received: ReceivedItem[]): void {
    for (const item of received) {
      if (items.some(({ pushCode }) => pushCode === item.pushCode)) continue
      items.push({ ...item, printTimes: item.printTimes || '1', printState: 'notPrint' })
    }
  }

  function step(): void {
    const [head] = stack()
    if (!head) return
    if (head.printState === 'inPrint') {
      if (now() - (head.printTimeStr ?? 0) > ERROR_TIME_OUT) head.printState = 'errorPrint'
    } else if (mayPrint(head)) {
      Object.assign(head, { printState: 'inPrint', printTimeStr: now() })
      start(head)
    } else {
      head.printState = 'noPrintPermission'
    }
  }

  /** An outcome that comes after the item's time is up changes nothing, and answers false. */
  function finish(item: QueueItem, outcome: 'havePrint' | 'errorPrint'): boolean {
    if (item.printState !== 'inPrint') return false
    item.printState = outcome
    return true
  }

  return { stack, take, step, finish }
}
