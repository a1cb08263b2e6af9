import { AppContext } from '@/foundation/core/appContext'
import { rememberedByAccount } from '@/foundation/core/remembered'
import { getDefaultPayment } from '@/foundation/session/personalSettings'
import type { PayWay } from '../rules/payments'
import { isOnTerminal } from './terminal'

const lastWay = rememberedByAccount('lastPaymentAPP')
const KEPT_NAMES: Record<PayWay, string> = { cash: 'Cash', barpay: 'Scan', pos: 'Pos' }

export const rememberPayWay = (way: PayWay) => (lastWay.value = KEPT_NAMES[way])

/** The way that a new order starts with: the user's setting or her last one, where it can be had. */
export function takeUsualPayWay(): PayWay {
  const chosen = getDefaultPayment()
  const name = chosen === 'Last' ? lastWay.value : chosen
  const isScan = name === KEPT_NAMES.barpay && AppContext.isScanPayOpen
  const isCard = name === KEPT_NAMES.pos && isOnTerminal()
  const way = isScan ? 'barpay' : isCard ? 'pos' : 'cash'
  rememberPayWay(way)
  return way
}
