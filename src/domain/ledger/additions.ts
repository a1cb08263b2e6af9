/*
 * Merges an optional `ownRecordKinds` list into the platform's `Room` type.
 */
import type { OwnRecordKind } from './openRecord'

declare module '@/foundation/platform/rooms' {
  interface Room {
    ownRecordKinds?: OwnRecordKind[]
  }
}
