import { shallowReactive, shallowRef } from 'vue'
import { createStepLog } from '@/foundation/core/log'
import type { EditedDocument, EditorKind, Opening } from './types'

/** The first step of every editor. `logName` begins the key of its step log. */
export function editDocument<Opened extends Opening>(
  kind: EditorKind,
  opening: Opened,
  logName: string,
): EditedDocument<Opened> {
  return {
    kind,
    opening,
    store: opening.store,
    header: shallowReactive({ ...opening.header }),
    pictures: shallowRef(opening.pictures),
    saved: shallowRef(opening.saved),
    booked: opening.booked && shallowReactive(opening.booked),
    log: createStepLog(`${logName}_${Date.now()}`),
  }
}
