import { isEanBarcode, validateGBCode } from '@/foundation/core/codes/barcodes'
import { go } from '@/foundation/platform'
import { getBarcodeInfo } from '../api/codes'
import type { BarcodeInfo } from '../types/barcodeRules'

export const looksLikeBarcode = (words: string) => /^\d{8,}$/.test(words)

/** What the public barcode base knows of a code that no goods has. A failure goes untold. */
export async function findBarcodeInfo(code: string): Promise<BarcodeInfo | undefined> {
  if (!isEanBarcode(code) || !validateGBCode(code)) return undefined
  return getBarcodeInfo(code).catch(() => undefined)
}

export const addGoodsWithCode = (barCode: string, good?: BarcodeInfo) =>
  go('eventmenu.goodEdit', { barCode, good: good?.barcode === barCode ? good : undefined })
