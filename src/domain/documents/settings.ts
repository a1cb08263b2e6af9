import { isSwitchedOn } from '@/foundation/core/commonDataInterface'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { setting } from '@/domain/company/settings'
import type { StockFigures } from '@/domain/lines/rules/types'

/** The user's own setting that documents of a named party start with nothing paid. */
export const isZeroPaid = () => isSwitchedOn(ServerConfig.businessConfigValue.zeroPaid)

export const showsGoodsPictures = () => isSwitchedOn(ServerConfig.businessConfigValue.showGoodsImg)

/** Stock is judged by what is there, not by what is still available. */
export const isCurrentNumber = () =>
  !setting('woutOrWinStore') || setting('storedNumberJudgeWay') !== 'availableNumber'

export const judgedStock = (stock: StockFigures) =>
  isCurrentNumber() ? stock.number : stock.availableNumber
