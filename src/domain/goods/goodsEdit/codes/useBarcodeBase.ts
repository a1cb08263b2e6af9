import { isEanBarcode, validateGBCode } from '@/foundation/core/codes/barcodes'
import { toastShow, withSpinner } from '@/foundation/platform'
import { getBarcodeInfo } from '../../api/codes'
import { showBarcodeInfo } from '../../pickers'
import { goodsBarCodeOf, setGoodsBarCode } from '../../rules/draft/goodsCodes'
import type { BarcodeInfo } from '../../types/barcodeRules'
import { importBrand } from '../brandAndCategories'
import type { GoodsEditor } from '../editor'
import { importPictures } from '../pictures/importPictures'

/** The public barcode base, which knows the names of many goods. Only new goods ask it. */
export function useBarcodeBase(editor: GoodsEditor) {
  const mayAsk = (code: string) => !editor.stored && isEanBarcode(code)

  function takeTexts({ goodName, spec }: BarcodeInfo): void {
    editor.draft.good.name = goodName
    editor.draft.good.specs = spec
  }

  /** `setsBarCode` is false where the code was entered for something else than the goods itself. */
  async function fillFrom(code: string, setsBarCode = true): Promise<void> {
    if (!mayAsk(code) || !validateGBCode(code)) return
    const before = goodsBarCodeOf(editor.draft)
    const info = await getBarcodeInfo(code).catch(() => undefined)
    // Another barcode, entered meanwhile, means other goods.
    if (!info || goodsBarCodeOf(editor.draft) !== before) return
    takeTexts(info)
    if (setsBarCode && info.barcode) setGoodsBarCode(editor.draft, info.barcode)
    toastShow('已为您获取到商品信息')
  }

  async function setImportGoodsInfo(info: Partial<BarcodeInfo>): Promise<void> {
    await importBrand(editor, info.brand)
    await importPictures(editor, info)
  }

  async function importFrom(code: string): Promise<void> {
    if (!mayAsk(code)) return
    const info = validateGBCode(code) ? await withSpinner(getBarcodeInfo(code)) : undefined
    if (!info) return toastShow('查无此商品信息')
    const chosen = await showBarcodeInfo({ info })
    if (!chosen) return
    takeTexts(chosen)
    setGoodsBarCode(editor.draft, code)
    await setImportGoodsInfo(chosen)
  }

  return { fillFrom, importFrom, setImportGoodsInfo }
}
