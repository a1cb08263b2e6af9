import { joinAreas } from '../../frame/area'
import { assistantArea } from './assistant'
import { cardNumbersArea } from './cardNumbers'
import { chargeRulesArea } from './chargeRules'
import { claimsArea } from './claims'
import { memberCardArea } from './memberCard'
import { wechatCardArea } from './wechatCard'

/** The shop's member card, and what its holders can be offered. */
export const cardArea = joinAreas(
  memberCardArea,
  cardNumbersArea,
  chargeRulesArea,
  wechatCardArea,
  claimsArea,
  assistantArea,
)
