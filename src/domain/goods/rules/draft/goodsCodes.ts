import { includeEmoji } from '@/foundation/core/text/texts'
import type { GoodsSpuInfo } from '../../types'
import type { GoodsDraft, SkuDraft } from './goodsDraft'
import { MAIN_UNIT, type UnitRow } from '../unitChain'
import { valuesOf, withBarCode } from '../unitPrices'

export const GOODS_SN_FAULT = '货号不能包含特殊字符'

export const isValidGoodsSn = (goodsSn: string) => !/['"]/.test(goodsSn) && !includeEmoji(goodsSn)

/** What occurs more than once, each once, in the order in which it is met again. */
export function findRepeats(codes: string[]): string[] {
  const seen = new Set<string>()
  const repeats = new Set<string>()
  for (const code of codes.filter(Boolean)) (seen.has(code) ? repeats : seen).add(code)
  return [...repeats]
}

/** One for each SKU and unit, the empty ones too. */
export function barCodesOf(skus: Pick<SkuDraft, 'units'>[], rows: UnitRow[]): string[] {
  return skus.flatMap((sku) => rows.map((row) => valuesOf(sku.units, row.key).barCode.trim()))
}

/** Fills only the empty barcodes, and never with a code that the goods item already has. */
export function fillBarCodes(skus: SkuDraft[], rows: UnitRow[], codes: string[]): SkuDraft[] {
  const held = new Set(barCodesOf(skus, rows))
  const free = codes.filter((code) => !held.has(code))
  return skus.map((sku) => {
    const emptyRows = rows.filter((row) => !valuesOf(sku.units, row.key).barCode)
    const units = emptyRows.reduce(
      (filled, row) => withBarCode(filled, row.key, free.shift() ?? ''),
      sku.units,
    )
    return { ...sku, units }
  })
}

/** Fills only the empty numbers. A new goods item takes them from the last to the first. */
export function fillGoodsSns(skus: SkuDraft[], goodsSns: string[], isNew: boolean): SkuDraft[] {
  const held = new Set(skus.map((sku) => sku.goodsSn))
  const free = goodsSns.filter((goodsSn) => !held.has(goodsSn))
  if (isNew) free.reverse()
  return skus.map((sku) => (sku.goodsSn.trim() ? sku : { ...sku, goodsSn: free.shift() ?? '' }))
}

export interface BarCodeSummary {
  skuBarCodeList: { goodsSn: string; barCode: string[] }[]
  spuBarCode: string
  spuId: number | null
}

export function checkSameBarCodeInfo(info: GoodsSpuInfo): BarCodeSummary {
  return {
    skuBarCodeList: info.goodsSkuInsertDTOList.map(({ goodModel, unitList }) => ({
      goodsSn: goodModel.goodsSn,
      barCode: unitList.flatMap((unit) => unit.barCode ?? []),
    })),
    spuBarCode: info.barCode,
    spuId: info.id ?? null,
  }
}

/** The barcode of the goods as a whole: with specs the goods item's, else its main unit's. */
export function goodsBarCodeOf(draft: GoodsDraft): string {
  return draft.multSpecIsOpen ? draft.spuBarCode : valuesOf(draft.single.units, MAIN_UNIT).barCode
}

export function setGoodsBarCode(draft: GoodsDraft, barCode: string): void {
  if (draft.multSpecIsOpen) draft.spuBarCode = barCode
  else draft.single.units = withBarCode(draft.single.units, MAIN_UNIT, barCode)
}
