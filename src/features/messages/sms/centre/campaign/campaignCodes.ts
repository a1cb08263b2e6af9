import { computed, type Ref } from 'vue'
import type { SmsCategory } from '../../types'

const CODES: Record<string, string | undefined> = {
  新品发布: 'marketNewProduct',
  优惠促销: 'promotion',
  节日活动: 'festivalActivity',
  周年庆: 'anniversaryCelebration',
  会员放送: 'memberRelax',
  积分消费: 'pointConsume',
}

/** The code that each recipient carries. A category of another name keeps the one before. */
export const smsCategoryCodes = (category: Readonly<Ref<SmsCategory | undefined>>) =>
  computed((before?: string): string => CODES[category.value?.name ?? ''] ?? before ?? '')
