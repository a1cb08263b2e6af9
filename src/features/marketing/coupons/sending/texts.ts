import { dateFormat } from '@/foundation/core/time/dates'
import type { Coupon } from '../types'

const FIRST_PART = 70
const OVERHEAD = 67

/** Fills a template's placeholders in their order. Those left over stay as they are. */
export const fillTemplate = (content: string, ...values: string[]) =>
  values.reduce((text, value) => text.replace(/\$\{[a-zA-Z]*\}/, () => value), content)

/** What a message calls the coupons: the rule of a single one, or how many they are. */
export const couponsTitle = (coupons: readonly Pick<Coupon, 'shareTitle'>[]) =>
  coupons.length === 1 ? (coupons[0]?.shareTitle ?? '') : `${coupons.length}张`

/** How many text messages a text takes. */
export function getNumberOfSm(contentNum: number, perNum = OVERHEAD): number {
  if (contentNum <= 0) return 0
  return contentNum <= FIRST_PART ? 1 : 1 + Math.ceil((contentNum - OVERHEAD) / perNum)
}

export const periodOf = ({ validBegin, validEnd }: Pick<Coupon, 'validBegin' | 'validEnd'>) =>
  [validBegin, validEnd].map((time) => dateFormat(time, 'yyyy年MM月dd日')).join('-')
