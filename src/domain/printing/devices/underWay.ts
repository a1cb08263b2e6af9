import { RequestError } from '@/foundation/core/http'
import { reportFailure, withSpinner } from '@/foundation/platform'
import { DEVICE_PATIENCE_MS, whilePatient } from '@/foundation/plugins'
import { isBlePrinted } from '../settings/deviceSettings'
import type { PrintJob } from '../types'

/** A job on its way to a printer, which may never answer. */
export interface Attempt {
  /** Since when the printer has owed an answer. */
  waitsSince?: number
  /** The job has been asked for anew, and what this attempt has not sent yet is not wanted. */
  isReplaced?: boolean
  /** Ends when the printer has all that it needs, although it may not have answered. */
  handedOver: Promise<void>
  /** Whatever a printer is asked for goes through here. `isLast` is for what completes the job. */
  ask<Answer>(call: () => Promise<Answer>, isLast?: boolean): Promise<Answer>
}

const underWay = new Map<string, Attempt>()

const keyOf = ({ orderType, sn, clientRecordDTO }: PrintJob) =>
  JSON.stringify([orderType, sn, clientRecordDTO])

const isSilent = ({ waitsSince = Infinity }: Attempt) =>
  Date.now() - waitsSince >= DEVICE_PATIENCE_MS

export function createAttempt(key?: string): Attempt {
  let tellHandedOver: () => void
  const dropIfReplaced = () => {
    if (attempt.isReplaced) throw new RequestError('dropped')
  }
  const attempt: Attempt = {
    handedOver: new Promise((resolve) => (tellHandedOver = resolve)),
    async ask(call, isLast) {
      dropIfReplaced()
      attempt.waitsSince = Date.now()
      try {
        const answer = call()
        if (isLast) {
          forget(attempt, key)
          tellHandedOver()
        }
        return await answer
      } finally {
        attempt.waitsSince = undefined
        dropIfReplaced()
      }
    },
  }
  return attempt
}

function forget(attempt: Attempt, key = ''): void {
  if (underWay.get(key) === attempt) underWay.delete(key)
}

/**
 * While a job is on its way, asking for it again does nothing. Once its printer has kept silent, the
 * job begins anew, and the earlier attempt sends nothing more. It settles as soon as the user can go on.
 */
export async function oncePerJob(job: PrintJob, work: () => Promise<unknown>): Promise<void> {
  const key = keyOf(job)
  const earlier = underWay.get(key)
  if (earlier && !isSilent(earlier)) return
  if (earlier) earlier.isReplaced = true
  const attempt = createAttempt(key)
  underWay.set(key, attempt)
  const working = work()
    .catch(reportFailure)
    .finally(() => forget(attempt, key))
  await whilePatient(Promise.race([working, attempt.handedOver]))
}

/** To be taken before the first wait: later it may be another. */
export function attemptOf(job: PrintJob): Attempt {
  const key = keyOf(job)
  return underWay.get(key) ?? createAttempt(key)
}

/** Covers the screen until the printer has all that it needs, or keeps silent. */
export async function untilHandedOver<Result>(
  { handedOver }: Attempt,
  work: Promise<Result>,
): Promise<Result> {
  await withSpinner(Promise.race([work, handedOver]), DEVICE_PATIENCE_MS)
  return work
}

const connected = new Set<Attempt>()

/** Home closes the connection as soon as nobody has anything left for the printer. */
export async function keepConnected<Result>(
  attempt: Attempt,
  work: () => Promise<Result>,
): Promise<Result> {
  function leaveToHome() {
    connected.delete(attempt)
    if ([...connected].every(isSilent)) isBlePrinted.value = true
  }
  connected.add(attempt)
  isBlePrinted.value = false
  void attempt.handedOver.then(leaveToHome)
  try {
    return await work()
  } finally {
    leaveToHome()
  }
}
