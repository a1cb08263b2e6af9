import { isSwitchedOn } from '@/foundation/core/commonDataInterface'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { setting } from '@/domain/company/settings'
import type { StockFigures } from '@/domain/lines/rules/types'
import { getOrderWipeZero, type Rounding } from './rules/wipeZero'

/** The user's own setting that documents of a named party start with nothing paid. */
export const isZeroPaid = () => isSwitchedOn(ServerConfig.businessConfigValue.zeroPaid)

export const showsGoodsPictures = () => isSwitchedOn(ServerConfig.businessConfigValue.showGoodsImg)

/** How the company rounds what it sells or buys. */
export function companyRounding(side: 'sale' | 'purchase'): Rounding {
  const isSale = side === 'sale'
  const rule = {
    rule: setting(`${side}AutoWipeZeroRule`),
    accuracy: setting(`${side}AutoWipeZeroAccuracy`),
  }
  return {
    isOn: setting(`${side}AutoWipeZeroEnable`),
    // A purchase rounds its lines alone: the other cost comes on top.
    of: ({ beforeWipeZero, trueTotalAmount }) =>
      getOrderWipeZero(isSale ? beforeWipeZero : trueTotalAmount, rule),
    overrulesTyped: isSale,
  }
}

/** Stock is judged by what is there, not by what is still available. */
export const isCurrentNumber = () =>
  !setting('woutOrWinStore') || setting('storedNumberJudgeWay') !== 'availableNumber'

export const judgedStock = (stock: StockFigures) =>
  isCurrentNumber() ? stock.number : stock.availableNumber
