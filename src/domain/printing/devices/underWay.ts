import { withSpinner } from '@/foundation/platform'
import type { PrintJob } from '../types'

const underWay = new Map<string, symbol>()

const keyOf = ({ orderType, sn, clientRecordDTO }: PrintJob) =>
  JSON.stringify([orderType, sn, clientRecordDTO])

/** While a job is on its way, asking for it again does nothing. */
export async function oncePerJob(job: PrintJob, work: () => Promise<unknown>): Promise<void> {
  const key = keyOf(job)
  if (underWay.has(key)) return
  const run = Symbol()
  underWay.set(key, run)
  try {
    await work()
  } finally {
    if (underWay.get(key) === run) underWay.delete(key)
  }
}

/**
 * Covers the screen until the work says that the printer has the data, or ends. From then on the same
 * job can be printed again, as a printer may never tell what became of it.
 */
export async function untilHandedOver<Result>(
  job: PrintJob,
  work: (handedOver: () => void) => Promise<Result>,
): Promise<Result> {
  let tellHandedOver: () => void
  const handedOver = new Promise<void>((resolve) => (tellHandedOver = resolve))
  const outcome = work(() => {
    underWay.delete(keyOf(job))
    tellHandedOver()
  })
  await withSpinner(Promise.race([outcome, handedOver]))
  return outcome
}
