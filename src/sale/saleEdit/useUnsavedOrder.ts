import { computed, ref } from 'vue'
import { useScreen } from '@/platform'
import { type Backup, useBackup } from './backup'
import type { OrderParts } from './useOrderParts'
import type { Keeping } from './useOpening'

/** Knows whether the back end has the order as it stands, and keeps it on the device while not. */
export function useUnsavedOrder(order: OrderParts, { place, lock }: Keeping) {
  const { store, header, client, offers, paying, saved } = order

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

  function toBackup(): Backup {
    const { ordersSn = '', optimisticLockVersion = 0 } = saved.value ?? {}
    return {
      saleClient: client.saleClient.value,
      goodsGroup: store.entries.flatMap((entry) => entry.unitList),
      header,
      saved: saved.value && { ordersSn, optimisticLockVersion },
    }
  }

  const { dataBackUp } = useBackup(
    place,
    () => fingerprint.value,
    () => (isUnsaved.value ? toBackup() : undefined),
  )
  // Another order, opened over this one, may have taken its place on the device.
  useScreen().onReturn(() => lock.ticket.pendingKey ?? dataBackUp())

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
