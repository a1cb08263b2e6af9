import { setting } from '@/domain/company/settings'
import { showAlert, showConfirm, withSpinner } from '@/foundation/platform'
import { checkBarCodeDuplicate, findStoredBarCodes } from '../../api/codes'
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

const MOST_LISTED = 8

function describe(barCodes: string[]): string {
  const lines = barCodes.slice(0, MOST_LISTED).map((barCode) => `条码：${barCode}已存在`)
  if (barCodes.length > MOST_LISTED) lines.push(`共${barCodes.length}个条码重复`)
  return [...lines, '是否继续保存？'].join('\n')
}

/** Answers whether the save goes on. Two goods may share a barcode if the user wants it so. */
export async function confirmBarCodes(
  { draft }: GoodsEditor,
  info: GoodsSpuInfo,
): Promise<boolean> {
  const summary = checkSameBarCodeInfo(info)
  const repeats = findRepeats(summary.skuBarCodeList.flatMap((sku) => sku.barCode))
  if (repeats.length > 0 && !setting('allowSameSkuBarcode')) {
    await showAlert(`条码重复：${repeats[0]}`)
    return false
  }
  const reply = await withSpinner(checkBarCodeDuplicate(summary)).catch(() => undefined)
  if (!reply) return true
  const usedElsewhere = reply.statusCode === 1 ? (reply.object ?? []) : []
  const own = goodsBarCodeOf(draft).trim()
  const isTaken = usedElsewhere.some((used) => used.barCode === own)
  if (isTaken && !setting('allowSameSpuBarcode')) {
    await showAlert(`条码重复：${own}`)
    return false
  }
  const barCodes = [
    ...new Set([...repeats, ...usedElsewhere.flatMap((used) => used.barCode ?? [])]),
  ]
  if (barCodes.length > 0) return showConfirm(describe(barCodes), { title: '条码重复提醒' })
  if (reply.statusCode !== 0 || !reply.content) return true
  await showAlert(reply.content)
  return false
}

/** What is wrong with new barcodes for the units. Those that the goods had already are not tested. */
export async function findUnitBarCodeFault({ draft, stored }: GoodsEditor, units: ValuesByUnit) {
  if (setting('allowSameSkuBarcode')) return undefined
  const barCodes = barCodesOf([{ units }], draft.unitList)
  const repeated = findRepeats(barCodes).pop()
  if (repeated) return `条码 "${repeated}" 重复`
  const own = [draft, stored ?? draft].flatMap((goods) => barCodesOf(skusOf(goods), goods.unitList))
  const added = barCodes.filter((barCode) => barCode && !own.includes(barCode))
  const [used] = added.length > 0 ? await findStoredBarCodes(added) : []
  return used && `条码 "${used}" 不能与现有条码重复`
}
