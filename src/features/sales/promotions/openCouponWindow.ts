/*
 * Defines the coupon window, whose component is loaded through a dynamic import.
 */
import { defineWindow } from '@/foundation/platform'

export const openCouponWindow = defineWindow(() => import('./CouponWindow.vue'))
