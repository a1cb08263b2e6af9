import { defineWindow } from '@/foundation/platform'
import { mayBook } from '../entry/booking'
import type { ChargeWindowProps } from './chargeWindowCtrl'

const openWindow = defineWindow(() => import('./ChargeWindow.vue'))

/** Opens a charge on what the list is narrowed to, or else on the account and the item of the last. */
export function useCharges() {
  let last: ChargeWindowProps = {}
  return async function openCharge({
    account = last.account,
    accountItem = last.accountItem,
  }: ChargeWindowProps): Promise<void> {
    if (mayBook()) last = (await openWindow({ account, accountItem })) ?? last
  }
}
