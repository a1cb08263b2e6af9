import { type PhoneNumber, shownNumber } from '@/foundation/core/text/phoneNumbers'
import type { SendCondition } from '../sms/types'

/** Why the client of an order will not get its message. */
export type SmsTip = 'noPhone' | 'noBalance' | 'outOfRange'

interface Order {
  /** Without an id she is not on file. */
  client: { id: number; name: string }
  record?: { cellphone?: PhoneNumber; clientItem?: number | null }
  smart: { isOpen: boolean; sendCondition: SendCondition }
  report: { isOpen: boolean; sendCondition: SendCondition; isFree: boolean }
  /** Missing for those who may not know it, and until it is known. */
  remainTimes?: number
}

function tipOfRange(
  { isOpen, sendCondition }: Order['smart'],
  { record, remainTimes = 1 }: Order,
): SmsTip | undefined {
  const { clientItems } = sendCondition
  const clientItem = record?.clientItem
  if (!isOpen || !clientItem || !clientItems) return undefined
  const isInRange = clientItems === 'all' || clientItems.map(Number).includes(clientItem)
  if (!isInRange) return 'outOfRange'
  return remainTimes < 1 ? 'noBalance' : undefined
}

/** What to tell of the order's own message, and of the report on the day's purchases. */
export function smsTips(order: Order): { smart?: SmsTip; report?: SmsTip } {
  const { client, record, smart, report } = order
  const isSmart = smart.isOpen && client.name !== ''
  if (!isSmart && !report.isOpen) return {}
  if (client.id > 0 && !record) return {}
  if (!shownNumber(record?.cellphone)) return { smart: 'noPhone', report: 'noPhone' }
  return {
    smart: tipOfRange(smart, order),
    report: tipOfRange(report, report.isFree ? { ...order, remainTimes: undefined } : order),
  }
}
