/*
 * Binds an order being edited to the shared handling of unsaved work. It reads the client,
 * promotions and delivery out of the order once, as refs, and hands over callbacks that look into
 * those refs when they are called, so a backup holds the values of that moment.
 */
import { AppContext } from '@/foundation/core/appContext'
import type { BackupPlace } from '@/domain/documents/editor/backup'
import type { EditorWith } from '@/domain/documents/editor/editor'
import { useUnsaved } from '@/domain/documents/editor/useUnsaved'
import type { OrderDelivery } from '../orderDelivery/useOrderDelivery'
import type { OrderClient } from '../orderClient/useOrderClient'
import type { OrderPromotions } from '../promotions/useOrderPromotions'
import type { SaleBackup } from '../saleEdit/types'

/** The backup of an order with a client, which keeps her, her promotions and the delivery too. */
export function useUnsavedOrder(
  order: EditorWith<'lines' | 'paying'> & {
    client: OrderClient
    offers: OrderPromotions
    delivery: OrderDelivery
  },
  place: BackupPlace,
) {
  const { saleClient } = order.client
  const { promotions, chosen } = order.offers
  const { record, decided } = order.delivery
  return useUnsaved(order, place, {
    partyName: () => saleClient.value.text || AppContext.noClientName,
    own: (): SaleBackup => ({
      saleClient: saleClient.value,
      promotions: chosen.value,
      delivery: record.value,
    }),
    // The id alone would not do: clients who are not on file all have `val` 0, and only `text`
    // tells one from another. The coupon counts by its id and the delivery by `decided`, while the
    // backup holds the full `record`.
    compared() {
      const { coupon, pointCash } = promotions.value
      return [
        saleClient.value.val,
        saleClient.value.text,
        coupon?.couponId,
        pointCash,
        decided.value,
      ]
    },
  })
}
