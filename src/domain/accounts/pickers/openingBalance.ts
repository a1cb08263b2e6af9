import { defineWindow } from '@/foundation/platform'

/** The one form for what a client, a supplier or an account starts with. It answers true once saved. */
export const openOpeningBalance = defineWindow(
  () => import('../openingBalance/OpeningBalanceWindow.vue'),
)
