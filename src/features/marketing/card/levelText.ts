import type { MemberLevel } from '@/features/clients/memberCard/types'
import { quotient } from '@/foundation/core/numbers/exact'

/** A discount of 85 is what the trade calls "8.5折". */
export const levelText = ({ memberName, minPoint, discount }: MemberLevel) =>
  `${memberName}会员---${minPoint}积分,享${quotient(discount, 10)}折`
