import dayjs from 'dayjs'
import { isRecord } from '@/foundation/core/keyValueStore'
import { remembered } from '@/foundation/core/remembered'

const PUSH_DAY_BEGINS_AT = 5

/** Whether a screen has fetched its own push today. Asking counts as fetching it. */
export function isPush(screenKey: string, now = Date.now()): boolean {
  const period = remembered(`isPush-${screenKey}`, { for: 'device', as: isRecord })
  const { startTime, endTime } = period.value ?? {}
  if (Number(startTime) <= now && now < Number(endTime)) return true
  const start = dayjs(now).startOf('day').hour(PUSH_DAY_BEGINS_AT)
  period.value = { startTime: start.valueOf(), endTime: start.add(1, 'day').valueOf() }
  return false
}

/** Home's panel of clients keeps its figures until it finds "success" here. */
export const updateClientCrowdRules = remembered('updateClientCrowdRules', { for: 'device' })

/** This device prints what colleagues send to it. */
export const isReceivingPrints = remembered('receiveRemotePrintOrdersOn', {
  for: 'device',
  as: ['true', 'false'],
})

/** The order of lines on the screen. Printing reads it, so that the receipt lists the goods alike. */
export const localSortInfo = remembered('localSortInfo', { for: 'device', as: isRecord })

/** Lets the next document open, and print, in its own order of lines. */
export const clearLocalSortInfo = () => (localSortInfo.value = undefined)
