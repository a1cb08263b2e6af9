import { checkRight, defineWindow } from '@/foundation/platform'
import type { MoneyWindowProps } from '../money/moneyWindowCtrl'

const openWindow = defineWindow(() => import('../money/MoneyWindow.vue'))

/** The one window in which money is received or paid. It answers whether that was booked. */
export async function openMoneyWindow(props: MoneyWindowProps): Promise<boolean> {
  return checkRight(props.partyKind.rights.pay) && ((await openWindow(props)) ?? false)
}
