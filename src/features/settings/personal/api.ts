/*
 * Reads and saves the push switches of the personal settings.
 */
import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import type { PushFlags } from './types'

export async function getPushFlags(): Promise<PushFlags> {
  type Reply = Envelope<Partial<PushFlags> | null>
  const path = '/admin/pubuser/getPushConfig.ac'
  const sent = accepted(await diraServices.post<Reply>(path, undefined, { ignoreError: true }))
  // A null reply or a missing flag counts as off, so callers get three real booleans to compare
  // with.
  return {
    storeInPush: !!sent?.storeInPush,
    storeOutPush: !!sent?.storeOutPush,
    shopPostReportView: !!sent?.shopPostReportView,
  }
}

/**
 * Takes only the changed flags; the caller leaves out the call when there are none.
 */
export async function savePushFlags(changes: Partial<PushFlags>): Promise<void> {
  accepted(await diraServices.post<Envelope>('/admin/pubuser/savePushConfig.ac', changes))
}
