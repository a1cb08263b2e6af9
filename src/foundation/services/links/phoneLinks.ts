import { device } from '@/foundation/core/device'
import { openLink } from './links'

/** A stored number is free text, and must add nothing else to the link. */
const dialled = (number: string) => number.replace(/[^\d+,]/g, '')

export const dial = (number: string) => openLink(`tel:${dialled(number)}`)

/** Opens the phone's message composer. */
export function composeSms(number: string, text?: string) {
  const mark = device.platform === 'ios' ? '&' : '?'
  return openLink(`sms:${dialled(number)}${text ? `${mark}body=${encodeURIComponent(text)}` : ''}`)
}
