import { computed, ref } from 'vue'
import { type Backup, type BackupPlace, useBackup } from './backup'
import type { EditedDocument } from './types'
import type { LineList } from './useLineList'
import type { Payments } from './usePayments'

/** What a kind has beside header, lines, payments and pictures. */
interface OwnPart<Own extends object> {
  partyName(): string
  /** What its backup keeps. */
  own(): Own
  /** What a save would send of that, where it is less. */
  compared?(): unknown
}

/** Knows whether the back end has the document as it stands, and keeps it on the device while not. */
export function useUnsaved<Own extends object>(
  editor: EditedDocument & { lines?: LineList; paying?: Payments },
  place: BackupPlace,
  { partyName, own, compared = own }: OwnPart<Own>,
) {
  const { store, header, lines, paying, pictures, saved } = editor
  const payments = () => paying?.payments.value ?? []

  /** Changes whenever a save would send something else. */
  const fingerprint = computed(() => {
    const paid = payments().map(({ accountId, amount, type }) => [accountId, amount, type])
    return JSON.stringify([store.revision, header, paid, compared()])
  })
  const savedFingerprint = ref(editor.opening.isUnsaved ? undefined : fingerprint.value)
  const isGivenUp = ref(false)
  const isUnsaved = computed(
    () =>
      !isGivenUp.value && store.sums.lineCount > 0 && fingerprint.value !== savedFingerprint.value,
  )

  /** It was charged, and the end is not known: also by an earlier editor, whose backup this is. */
  let isCharged = place.read()?.isCharged ?? false

  function wholeBackup(): Backup {
    const { id = 0, ordersSn = '', optimisticLockVersion } = saved.value ?? {}
    return {
      goodsGroup: lines?.enteredLines() ?? store.lines,
      header,
      paying: paying?.standing(),
      pictures: pictures.value,
      own: own(),
      partyName: partyName(),
      keptAt: Date.now(),
      saved: saved.value && { id, ordersSn, optimisticLockVersion },
      isCharged,
    }
  }

  function toBackup(): Backup | undefined {
    const isScanned = !isGivenUp.value && !!lines?.stagedScans.value.length
    if (isUnsaved.value || isCharged || isScanned) return wholeBackup()
    return place.keys.pendingKey ? { ...wholeBackup(), goodsGroup: [] } : undefined
  }

  const { dataBackUp } = useBackup(
    place,
    () => [fingerprint.value, pictures.value, lines?.stagedScans.value],
    toBackup,
  )

  /**
   * A draft that is being paid stays on the device although it is saved. After a crash the cashier
   * would else find an empty editor, ring the goods up anew and charge the client again.
   */
  function markCharged(isSo: boolean) {
    if (isCharged === isSo) return
    isCharged = isSo
    dataBackUp()
  }

  return {
    place,
    isCharged: () => isCharged,
    markCharged,
    fingerprint,
    isUnsaved,
    dataBackUp,
    wholeBackup,
    markSaved() {
      savedFingerprint.value = fingerprint.value
      dataBackUp()
    },
    /** The changes are thrown away. A client who was charged for the draft may still pay for it. */
    discard() {
      isGivenUp.value = true
      dataBackUp()
    },
    /** The document is completed or deleted: nothing more of it is worth keeping. */
    close() {
      isGivenUp.value = true
      isCharged = false
      dataBackUp()
    },
  }
}

export type Unsaved = ReturnType<typeof useUnsaved>
