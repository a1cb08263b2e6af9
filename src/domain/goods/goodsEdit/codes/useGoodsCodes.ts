/*
 * Brings together the ways to enter the goods' barcode: typing, the scanner, a scan that imports a
 * public record, and a record passed in when the screen opens. It also opens the window for the
 * units' barcodes and sums these up in one line.
 */
import { onMounted } from 'vue'
import { scanCode, useScanner } from '@/foundation/services'
import { defineWindow, showConfirm, useScreen } from '@/foundation/platform'
import { barCodesOf, goodsBarCodeOf, setGoodsBarCode } from '../../rules/draft/goodsCodes'
import type { GoodsEditor } from '../editor'
import { useBarcodeBase } from './useBarcodeBase'

const openUnitBarCodes = defineWindow(() => import('./UnitBarCodesWindow.vue'))

/** The barcode of the goods as a whole, however it is entered. */
export function useGoodsCodes(editor: GoodsEditor) {
  const screen = useScreen<'eventmenu.goodEdit'>()
  const { fillFrom, importFrom, setImportGoodsInfo } = useBarcodeBase(editor)
  onMounted(() => screen.params.good && setImportGoodsInfo(screen.params.good))

  function acceptBarCode(barCode: string): string {
    setGoodsBarCode(editor.draft, barCode)
    return barCode
  }

  async function takeFromScanner(barCode: string): Promise<void> {
    const question = () => showConfirm('是否替换原有条码？', { buttons: ['取消', '替换'] })
    // An empty field takes the code without a question; only a replacement is confirmed.
    if (!goodsBarCodeOf(editor.draft) || (await question())) acceptBarCode(barCode)
  }

  useScanner(takeFromScanner)

  async function scanToImport(): Promise<void> {
    const code = await scanCode()
    const isUnknown = code && (await importFrom(code))
    // `importFrom` sets the barcode itself when a record is chosen and then answers false, so only
    // a retail code without a record gets here.
    if (isUnknown && code !== goodsBarCodeOf(editor.draft)) await takeFromScanner(code)
  }

  async function editUnitBarCodes(): Promise<void> {
    const units = await openUnitBarCodes({ editor })
    if (units) editor.draft.single.units = units
  }

  function unitSummary(): string {
    const barCodes = barCodesOf([editor.draft.single], editor.draft.unitList)
    const [first, ...others] = barCodes.filter(Boolean)
    // With three barcodes, `others` holds two, and the text names the first and the total of 3.
    return others.length > 0 ? `${first} 等${others.length + 1}个` : (first ?? '')
  }

  return { acceptBarCode, fillFrom, scanToImport, editUnitBarCodes, unitSummary }
}
