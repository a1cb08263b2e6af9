/** What became of one order. */
export interface Outcome {
  /** After a failure the next order is tried. A refusal would meet the next order too. */
  result: 'printed' | 'failed' | 'refused'
  /** What the printer or the server said. */
  message?: string
  /** Milliseconds before the next order may be sent. */
  wait?: number
}

export interface BatchSummary {
  successNumber: number
  failNumber: number
  refusal?: Outcome
}

interface Batch {
  orderSns: readonly string[]
  send: (orderSn: string, isLast: boolean) => Promise<Outcome>
  sleep: (milliseconds: number) => Promise<void>
  /** Told the place of each order, from 1, before it is sent. */
  onProgress: (place: number) => void
}

/** Sends the orders strictly one after the other. */
export async function runBatch({
  orderSns,
  send,
  sleep,
  onProgress,
}: Batch): Promise<BatchSummary> {
  const summary = { successNumber: 0, failNumber: 0 }
  for (const [index, orderSn] of orderSns.entries()) {
    onProgress(index + 1)
    const outcome = await send(orderSn, index === orderSns.length - 1)
    if (outcome.result === 'refused') return { ...summary, refusal: outcome }
    if (outcome.result === 'printed') summary.successNumber += 1
    else summary.failNumber += 1
    if (outcome.wait) await sleep(outcome.wait)
  }
  return summary
}
