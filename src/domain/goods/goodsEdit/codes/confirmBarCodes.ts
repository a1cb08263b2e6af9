/*
 * Checks barcodes before they are accepted. One function passes the shared-barcode summary and the
 * goods' own barcode on for confirmation. The other looks for a fault in the units' barcodes,
 * first among themselves and then against stored ones, and answers a message for one fault.
 */
import { setting } from '@/domain/company/settings'
import { findStoredBarCodes } from '../../api/codes'
import { confirmSharedBarCodes } from '../../confirmSharedBarCodes'
import {
  barCodesOf,
  checkSameBarCodeInfo,
  findRepeats,
  goodsBarCodeOf,
} from '../../rules/draft/goodsCodes'
import { skusOf } from '../../rules/draft/goodsDraft'
import type { ValuesByUnit } from '../../rules/unitPrices'
import type { GoodsSpuInfo } from '../../types'
import type { GoodsEditor } from '../editor'

export const confirmBarCodes = ({ draft }: GoodsEditor, info: GoodsSpuInfo) =>
  confirmSharedBarCodes(checkSameBarCodeInfo(info), goodsBarCodeOf(draft).trim())

/** What is wrong with new barcodes for the units. Those that the goods had already are not tested. */
export async function findUnitBarCodeFault({ draft, stored }: GoodsEditor, units: ValuesByUnit) {
  if (setting('allowSameSkuBarcode')) return undefined
  const barCodes = barCodesOf([{ units }], draft.unitList)
  const repeated = findRepeats(barCodes).pop()
  if (repeated) return `条码 "${repeated}" 重复`
  // The stored goods count too, so a barcode just removed from the draft can be put back without
  // being reported as used.
  const own = [draft, stored ?? draft].flatMap((goods) => barCodesOf(skusOf(goods), goods.unitList))
  const added = barCodes.filter((barCode) => barCode && !own.includes(barCode))
  const [used] = added.length > 0 ? await findStoredBarCodes(added) : []
  return used && `条码 "${used}" 不能与现有条码重复`
}
