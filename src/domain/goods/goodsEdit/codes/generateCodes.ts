import { getNextEan13Code } from '@/foundation/core/codes/barcodes'
import { setting } from '@/domain/company/settings'
import { generateMultipleGoodsSn, getNextBarcode, getNextSkuBarcodes } from '../../api/codes'
import { barCodesOf, fillBarCodes, fillGoodsSns } from '../../rules/draft/goodsCodes'
import { type GoodsDraft, skusOf } from '../../rules/draft/goodsDraft'

async function fetchBarCodes(amount: number): Promise<string[]> {
  if (amount > 1) return getNextSkuBarcodes(amount)
  const code = await getNextBarcode('sku')
  return code ? [code] : []
}

/**
 * Gives every unit of every SKU that has none a barcode of the company's rule. The back end counts
 * on from the stored codes, so one that a deleted unit has freed is handed out again first.
 */
export async function generateBarCodes(draft: GoodsDraft): Promise<void> {
  const cells = barCodesOf(skusOf(draft), draft.unitList)
  if (cells.every(Boolean)) return
  const spuBarCode = draft.multSpecIsOpen ? draft.spuBarCode : ''
  const codes = await fetchBarCodes(cells.length + (spuBarCode ? 1 : 0))
  const free = codes.filter((code) => code !== spuBarCode)
  const filled = fillBarCodes(skusOf(draft), draft.unitList, free)
  if (draft.multSpecIsOpen) draft.selectedSpecList = filled
  else draft.single = filled[0] ?? draft.single
}

/** Codes are not reserved, so two rules with one manufacturer code offer the same next one. */
export async function generateSpuBarCode(draft: GoodsDraft): Promise<void> {
  let code = (await getNextBarcode('spu')) ?? ''
  const held = barCodesOf(draft.selectedSpecList, draft.unitList)
  while (code && held.includes(code)) code = getNextEan13Code(code)
  draft.spuBarCode = code
}

/** Fails with the status 3 while the company's generator is off. */
export async function requireSkuNumbers(draft: GoodsDraft): Promise<void> {
  const lacking = draft.selectedSpecList.filter((sku) => !sku.goodsSn.trim()).length
  if (!draft.multSpecIsOpen || lacking === 0) return
  const goodsSns = await generateMultipleGoodsSn(lacking)
  draft.selectedSpecList = fillGoodsSns(draft.selectedSpecList, goodsSns, !draft.spuId)
}

export async function generateSkuNumbers(draft: GoodsDraft): Promise<void> {
  if (setting('goodsSngennerator.enable')) await requireSkuNumbers(draft)
}
