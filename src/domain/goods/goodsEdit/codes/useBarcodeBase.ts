import { isEanBarcode, validateGBCode } from '@/foundation/core/codes/barcodes'
import { showAlert, toastShow, whileHere } from '@/foundation/platform'
import { uploadOutsidePictures } from '@/foundation/services'
import { getBarcodeInfo } from '../../api/codes'
import { showBarcodeInfo } from '../../pickers'
import { goodsBarCodeOf, setGoodsBarCode } from '../../rules/draft/goodsCodes'
import { MAX_PICTURES } from '../../rules/draft/mediaList'
import type { BarcodeInfo } from '../../types/barcodeRules'
import { importBrand } from '../brandAndCategories'
import type { GoodsEditor } from '../editor'
import { addToAlbum, mainAlbum } from '../pictures/album'

/** A public record's pictures take the place of the goods item's own, which stay where it has none. */
async function importPictures(editor: GoodsEditor, info: Partial<BarcodeInfo>) {
  const links = [info.img || [], info.imgList ?? []].flat()
  const surplus = links.length - MAX_PICTURES
  if (surplus > 0) return showAlert(`本次导入的商品图片已超过9张，请至少删除${surplus}张再操作！`)
  const pictures = await uploadOutsidePictures(links, 'goodsAlbum')
  if (pictures.length === 0) return
  editor.draft.imgSpList = []
  editor.draft.single.imgList = []
  await addToAlbum(mainAlbum(editor), pictures)
}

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

  /** Tells whether it is the barcode of goods that the base does not know. */
  async function importFrom(code: string): Promise<boolean> {
    if (!mayAsk(code)) return false
    const isRetail = validateGBCode(code)
    const info = isRetail ? await whileHere(getBarcodeInfo(code)) : undefined
    if (!info) toastShow('查无此商品信息')
    const chosen = info && (await showBarcodeInfo({ info }))
    if (chosen) {
      takeTexts(chosen)
      setGoodsBarCode(editor.draft, code)
      await setImportGoodsInfo(chosen)
    }
    return isRetail && !info
  }

  return { fillFrom, importFrom, setImportGoodsInfo }
}
