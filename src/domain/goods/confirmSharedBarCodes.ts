import { setting } from '@/domain/company/settings'
import { showAlert, showConfirm, withSpinner } from '@/foundation/platform'
import { checkBarCodeDuplicate } from './api/codes'
import { type BarCodeSummary, findRepeats } from './rules/draft/goodsCodes'

const describe = (barCodes: string[]) =>
  [...barCodes.map((barCode) => `条码：${barCode}已存在`), '是否继续保存？'].join('\n')

/**
 * Answers whether the save goes on. Two goods may share a barcode if the user wants it so. `own` is
 * the barcode of a goods item as a whole.
 */
export async function confirmSharedBarCodes(summary: BarCodeSummary, own = ''): Promise<boolean> {
  const repeats = findRepeats(summary.skuBarCodeList.flatMap((sku) => sku.barCode))
  if (repeats.length > 0 && !setting('allowSameSkuBarcode')) {
    await showAlert(`条码重复：${repeats[0]}`)
    return false
  }
  const reply = await withSpinner(checkBarCodeDuplicate(summary)).catch(() => undefined)
  if (!reply) return true
  const usedElsewhere = reply.statusCode === 1 ? (reply.object ?? []) : []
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
