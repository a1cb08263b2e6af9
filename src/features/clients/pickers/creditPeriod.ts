import { defineWindow } from '@/foundation/platform'

/** Answers the confirmed rule. */
export const pickCreditPeriod = defineWindow(() => import('../creditPeriod/CreditPeriodWindow.vue'))
