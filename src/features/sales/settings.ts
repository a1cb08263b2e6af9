import { setting } from '@/domain/company/settings'
import { getUserAccResource } from '@/foundation/core/appContext'
import { isSwitchedOn } from '@/foundation/core/commonDataInterface'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { DatingRules } from './rules/businessTime'
import type { WipeZeroSetting } from './rules/wipeZero'

declare module '@/foundation/core/serverConfig' {
  interface BusinessConfig {
    /** On: orders of named clients start with nothing paid. */
    zeroPaid?: number
  }
}

/** What the company and the user have settled for sale orders. */
export function saleSettings() {
  const usesStoreOut = setting('woutOrWinStore')
  const autoWipeZero: WipeZeroSetting | undefined = setting('saleAutoWipeZeroEnable')
    ? { rule: setting('saleAutoWipeZeroRule'), accuracy: setting('saleAutoWipeZeroAccuracy') }
    : undefined
  const dating: DatingRules = {
    daysBack: setting('editOrderTimeEarlerLimit'),
    mayBackdate: getUserAccResource('changeBusinessTime'),
    mayDateAhead:
      setting('futureDateOrdersEnabled') && getUserAccResource('changeFutureBusinessTime'),
  }
  return {
    autoWipeZero,
    dating,
    autoRefreshesDate: setting('autoRefreshDateSwitch'),
    usesStoreOut,
    /** Stock is judged by what is there, not by what is still available. */
    isCurrentNumber: !usesStoreOut || setting('storedNumberJudgeWay') !== 'availableNumber',
    allowsNegativeStock: setting('saleNegativeStore'),
    isShowPickUpTime: setting('isShowPickUpTime') && setting('goodsBatchEnable'),
    onlyOneActivity: setting('notUsePointsWithCoupons'),
    zeroPaid: isSwitchedOn(ServerConfig.businessConfigValue.zeroPaid),
  }
}
