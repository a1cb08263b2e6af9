import { computed, ref } from 'vue'
import { type Backup, type BackupPlace, useBackup } from './backup'
import type { OrderParts } from './useOrderParts'

/** Knows whether the back end has the order as it stands, and keeps it on the device while not. */
export function useUnsavedOrder(order: OrderParts, place: BackupPlace) {
  const { store, header, client, lines, offers, paying, pictures, saved } = order

  /** Changes whenever a save would send something else. */
  const fingerprint = computed(() => {
    const { coupon, pointCash } = offers.promotions.value
    const { val, text } = client.saleClient.value
    const payments = paying.payments.value.map(({ accountId, amount }) => [accountId, amount])
    return JSON.stringify([
      store.revision,
      header,
      val,
      text,
      coupon?.couponId,
      pointCash,
      payments,
    ])
  })
  const savedFingerprint = ref(order.opening.isUnsaved ? undefined : fingerprint.value)
  const isGivenUp = ref(false)
  const isUnsaved = computed(
    () =>
      !isGivenUp.value && store.sums.lineCount > 0 && fingerprint.value !== savedFingerprint.value,
  )

  const hasWaitingScans = () => !isGivenUp.value && lines.stagedScans.value.length > 0

  function toBackup(): Backup {
    const { ordersSn = '', optimisticLockVersion = 0 } = saved.value ?? {}
    return {
      saleClient: client.saleClient.value,
      goodsGroup: lines.enteredLines(),
      header,
      promotions: offers.promotions.value,
      payments: paying.payments.value,
      pictures: pictures.value,
      keptAt: Date.now(),
      saved: saved.value && { ordersSn, optimisticLockVersion },
    }
  }

  const { dataBackUp } = useBackup(
    place,
    () => [fingerprint.value, pictures.value, lines.stagedScans.value],
    () => (isUnsaved.value || hasWaitingScans() ? toBackup() : undefined),
  )

  return {
    fingerprint,
    isUnsaved,
    dataBackUp,
    markSaved() {
      savedFingerprint.value = fingerprint.value
      dataBackUp()
    },
    /** The order is sold, deleted or thrown away: nothing more of it is worth keeping. */
    close() {
      isGivenUp.value = true
      dataBackUp()
    },
  }
}

export type UnsavedOrder = ReturnType<typeof useUnsavedOrder>
