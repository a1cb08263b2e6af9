/*
 * Makes the shipping notice for a buyer out of her order's goods and its parcels. Without parcels
 * it names the goods alone, otherwise it lists each parcel that has a number.
 */
import type { LinkedOrder } from '@/features/delivery/expressTypes'
import type { Shipping, ShopOrder } from '../types'

const BY_EXPRESS = 1
const WITHOUT_EXPRESS = 4

/** What the buyer is told of her parcels. One without a number is left out. */
export function shippingOf(
  { memberOrdersDtList }: Pick<ShopOrder, 'memberOrdersDtList'>,
  parcels: readonly LinkedOrder[],
): Shipping {
  // The first line's goods name stands for the whole order, or '' where there are no lines.
  const itemDesc = memberOrdersDtList[0]?.goodsName ?? ''
  if (parcels.length === 0) return { logisticsType: WITHOUT_EXPRESS, shippingList: [{ itemDesc }] }
  return {
    logisticsType: BY_EXPRESS,
    shippingList: parcels
      .filter(({ deliverySn }) => deliverySn)
      .map((parcel) => ({
        trackingNo: parcel.deliverySn,
        expressCompany: parcel.wxCode,
        itemDesc,
        consignorContact: parcel.senderMobile || parcel.deliverySender?.senderMobile,
        receiverContact: parcel.recipientCellphone,
      })),
  }
}
