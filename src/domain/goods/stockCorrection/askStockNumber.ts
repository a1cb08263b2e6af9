import { ServerConfig } from '@/foundation/core/serverConfig'
import { openKeyBoard } from '@/foundation/widgets'

/** One quantity for many rows. */
export const askStockNumber = (unit?: string, value?: number) =>
  openKeyBoard({ title: '批量设置库存数量', places: ServerConfig.quantityPrecision, unit, value })
