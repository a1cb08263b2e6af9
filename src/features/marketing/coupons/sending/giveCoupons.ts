/*
 * Gives coupons to a client, or shows those received, by way of lazily imported windows, and
 * answers in both cases whether any were given.
 */
import type { CouponSending } from '@/features/clients/couponSending'
import { defineWindow } from '@/foundation/platform'
import type { Coupon } from '../types'

const openChoice = defineWindow(() => import('./CouponChoiceWindow.vue'))
const openReceived = defineWindow(() => import('./ReceivedCouponsWindow.vue'))
const openSentWindow = defineWindow(() => import('./CouponsSentWindow.vue'))

/** Says that the coupons are in the clients' accounts, and offers to share them. */
export const openSendCouponSuccessModal = (coupons: readonly Coupon[]) =>
  openSentWindow({ coupons })

export const giveCoupons: CouponSending['giveCoupons'] = async (client, way = {}) => {
  const { isBrief, announces } = way
  const sent = await openChoice({ client, announces })
  // Not awaited, so the caller has its answer while the success window is still open.
  if (sent && !isBrief) void openSendCouponSuccessModal(sent)
  return !!sent
}

export const couponSending: CouponSending = {
  giveCoupons,
  async showReceivedCoupons(client, way) {
    // Set from the callback while the window is open and read once it has closed, so the window's
    // own answer plays no part.
    let wereGiven = false
    await openReceived({ client, way, onGiven: () => (wereGiven = true) })
    return wereGiven
  },
}
