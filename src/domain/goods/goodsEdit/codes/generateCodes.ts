import { getNextEan13Code } from '@/foundation/core/codes/barcodes'
import { setting } from '@/domain/company/settings'
import {
  checkBarCodeDuplicate,
  generateMultipleGoodsSn,
  getNextBarcode,
  getNextSkuBarcodes,
} from '../../api/codes'
import {
  barCodesOf,
  checkSameBarCodeInfo,
  fillBarCodes,
  fillGoodsSns,
} from '../../rules/draft/goodsCodes'
import { type GoodsDraft, skusOf } from '../../rules/draft/goodsDraft'
import { toGoodsSpuInfo } from '../../rules/draft/goodsRecord'
import { withoutBarCodes } from '../../rules/unitPrices'

async function fetchBarCodes(amount: number): Promise<string[]> {
  if (amount > 1) return getNextSkuBarcodes(amount)
  const code = await getNextBarcode('sku')
  return code ? [code] : []
}

/** Codes that the app has chosen by itself, and may replace. */
function noteGiven(draft: GoodsDraft, codes: string[]): void {
  draft.givenBarCodes = [...(draft.givenBarCodes ?? []), ...codes]
}

/**
 * Gives every unit of every SKU that has none a barcode of the company's rule, and another in place of
 * each in `taken`. The back end counts on from the stored codes, so one that a deleted unit has freed is
 * handed out again first.
 */
export async function generateBarCodes(draft: GoodsDraft, taken: string[] = []): Promise<void> {
  const openSkus = () =>
    skusOf(draft).map((sku) => ({ ...sku, units: withoutBarCodes(sku.units, taken) }))
  const cells = barCodesOf(openSkus(), draft.unitList)
  if (cells.every(Boolean)) return
  const spuBarCode = draft.multSpecIsOpen ? draft.spuBarCode : ''
  const codes = await fetchBarCodes(cells.length + (spuBarCode ? 1 : 0))
  const free = codes.filter((code) => code !== spuBarCode)
  noteGiven(draft, free)
  // Numbers may have arrived meanwhile.
  const filled = fillBarCodes(openSkus(), draft.unitList, free)
  if (draft.multSpecIsOpen) draft.selectedSpecList = filled
  else draft.single = filled[0] ?? draft.single
}

/** Codes are not reserved, so two rules with one manufacturer code offer the same next one. */
export async function generateSpuBarCode(draft: GoodsDraft): Promise<void> {
  let code = (await getNextBarcode('spu')) ?? ''
  const held = barCodesOf(draft.selectedSpecList, draft.unitList)
  while (code && held.includes(code)) code = getNextEan13Code(code)
  noteGiven(draft, [code])
  draft.spuBarCode = code
}

/**
 * Whoever adds goods at the same time is given the same codes. Those that a colleague has saved first
 * are replaced, but never one that the user has entered herself.
 */
export async function replaceTakenBarCodes(draft: GoodsDraft): Promise<void> {
  const given = new Set(draft.givenBarCodes?.filter(Boolean))
  const { skuBarCodeList, ...summary } = checkSameBarCodeInfo(toGoodsSpuInfo(draft, []))
  const held = [summary.spuBarCode, ...skuBarCodeList.flatMap(({ barCode }) => barCode)]
  if (!held.some((code) => given.has(code))) return
  const { object } = await checkBarCodeDuplicate({ skuBarCodeList, ...summary })
  const taken = (object ?? []).flatMap(({ barCode }) => {
    return barCode && given.has(barCode) ? barCode : []
  })
  if (taken.length === 0) return
  await generateBarCodes(draft, taken)
  if (taken.includes(draft.spuBarCode)) await generateSpuBarCode(draft)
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
