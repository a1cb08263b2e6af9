import { AppContext } from '@/foundation/core/appContext'
import { isRecord } from '@/foundation/core/keyValueStore'
import { remembered } from '@/foundation/core/remembered'
import { isReceivingPrints } from '@/foundation/services/rememberedStates'
import type { EventPush } from '@/foundation/services/push/types'
import type { ReceivedItem, RemoteRequest } from './remoteRules'

// Requests wait on the device until the station takes them.

const waiting = remembered('remotePrintItem', { for: 'device', as: Array.isArray })

function toItem(sent: Record<string, unknown>): ReceivedItem {
  const text = (name: keyof ReceivedItem) => String(sent[name] ?? '')
  return {
    pushCode: text('pushCode'),
    orderSn: text('orderSn'),
    orderType: text('orderType'),
    printTimes: text('printTimes'),
    printSortConfig: text('printSortConfig'),
  }
}

// In another company the same number is another order, so each item says whose it is.
export const ownCompany = () => AppContext.mainUserInfo?.cid

const stored = () => (waiting.value ?? []).filter(isRecord)

const waitingIn = (company?: number) =>
  stored()
    .filter(({ cid }) => cid === company)
    .map(toItem)

/** In place of the company's former ones. Those of the others go on waiting. */
function keep(items: ReceivedItem[], company = ownCompany()): void {
  const others = stored().filter(({ cid }) => cid !== company)
  waiting.value = [...others, ...items.map((item) => ({ ...item, cid: company }))]
}

export function receive({ pushCode, parameter }: EventPush<RemoteRequest>): void {
  if (!isReceivingPrints.value) return
  keep([...waitingIn(ownCompany()), toItem({ ...parameter, pushCode })])
}

export function takeReceived(): ReceivedItem[] {
  const items = waitingIn(ownCompany())
  if (items.length > 0) keep([])
  return items
}

/** They go before those that have come meanwhile. The session may have ended since they were taken. */
export const putBack = (items: ReceivedItem[], company = ownCompany()) =>
  keep([...items, ...waitingIn(company)], company)
