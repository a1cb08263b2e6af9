import { defineWindow } from '@/foundation/platform'
import { mayBook } from '../entry/booking'
import type { ChargeWindowProps } from './chargeWindowCtrl'

const openWindow = defineWindow(() => import('./ChargeWindow.vue'))

export async function openCharge({ account, accountItem }: ChargeWindowProps): Promise<void> {
  if (mayBook()) await openWindow({ account, accountItem })
}
