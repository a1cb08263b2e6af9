/*
 * Composes the message that goes with a coupon for a crowd: a birthday greeting for one particular
 * crowd name, a general offer for any other. The name is compared exactly.
 */
import { dateFormat } from '@/foundation/core/time/dates'
import type { Coupon } from '../types'

type Offer = Pick<Coupon, 'minConsume' | 'benifitAmount' | 'validBegin' | 'validEnd'>

const BIRTHDAYS = '生日客户'

/** What accompanies a coupon that is made for a crowd of clients. */
export function crowdMessage(crowdName: string, offer: Offer, shopAddress?: string): string {
  // Amounts not entered yet leave a gap in the text instead of "undefined".
  const { minConsume = '', benifitAmount = '' } = offer
  const [begin, end] = [offer.validBegin, offer.validEnd].map((day) =>
    dateFormat(day, 'yyyy.MM.dd'),
  )
  if (crowdName !== BIRTHDAYS) {
    return `优惠大放送！满${minConsume}减${benifitAmount}，有效期：${begin}-${end}。欢迎进店消费！`
  }
  return [
    '亲，生日快乐~',
    `为了感谢您对我们的支持，特此送上满${minConsume}减${benifitAmount}门店专属生日优惠券，有效期为${begin}-${end}。`,
    '为避免失效，记得尽快来到门店消费使用哦~',
    shopAddress ? `门店地址：${shopAddress}` : '',
  ].join('\n')
}
