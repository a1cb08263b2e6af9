import { selectGoodsByGoodsSns } from '@/domain/goods/api/codes'
import { remembered } from '@/foundation/core/remembered'
import { openDialog, toastShow, withSpinner } from '@/foundation/platform'
import { BARCODE_RULE, type GoodsToImport } from '../importTypes'
import { isSupplierBind, selectGoodsByBarcodes } from './api'
import BarCodeRepeatDialog from './BarCodeRepeatDialog.vue'
import TipDialog from '../parts/TipDialog.vue'

// Each of these questions stands between the tap on "导入" and its request, and may end the import.

const silenced = (name: string) => remembered(name, { for: 'device', as: ['1', '0'] })
const isBindingSilenced = silenced('isShowCheckedSupplierBindTipsMessage')
const isRepeatTipSilenced = silenced('IMPORTSCAN_BARCODEBYGOODSSNREPEATTIPSMESSAGESHOW')

const lastBinds = remembered('importSupplierType', {
  for: 'device',
  as: ['bindImport', 'onlyImport'],
})

/** Whether the supplier is to be bound to the order's merchant. Nothing when she has cancelled. */
export async function askAboutBinding(supplierCid: number, supplier: { id: number; text: string }) {
  if (!(await withSpinner(isSupplierBind(supplierCid, supplier.id)))) return false
  if (isBindingSilenced.value) return lastBinds.value
  const answer = await openDialog(TipDialog, {
    title: '绑定供应商',
    message: `把本单据所属商家绑定为“${supplier.text}”吗？绑定后，该商家的单据都记到这个供应商。`,
    buttons: ['仅本次导入', '绑定并导入', '取消'],
  })
  if (!answer || answer.button === 3) return undefined
  isBindingSilenced.value = answer.isSilenced
  lastBinds.value = answer.button === 2
  return answer.button === 2
}

const namesOf = (goods: GoodsToImport[]) =>
  [...new Set(goods.map((one) => one.goodsName))].join(',')

/** Numbers that the user has chosen must be free. When matching by barcode the back end frees them. */
export async function mayTakeNumbers(added: GoodsToImport[], isMatchGoodsSn: boolean) {
  const numbers = added.map((goods) => goods.relationGoodsSn)
  const taken = numbers.length > 0 ? await withSpinner(selectGoodsByGoodsSns(numbers)) : []
  const repeated = added.filter(
    ({ relationGoodsSn: number }, place) =>
      taken.includes(number) || numbers.indexOf(number) < place,
  )
  if (repeated.length === 0) return true
  if (isMatchGoodsSn) {
    toastShow(`货号重复，请先修改：${namesOf(repeated)}`)
    return false
  }
  if (isRepeatTipSilenced.value) return true
  const answer = await openDialog(TipDialog, {
    title: '货号重复',
    message: `${namesOf(repeated)} 的货号与系统商品重复，导入时将在货号后加上“_1”。`,
    buttons: ['取消', '继续导入'],
  })
  if (answer) isRepeatTipSilenced.value = answer.isSilenced
  return answer?.button === 2
}

/** What becomes of barcodes that the company's goods carry too. Nothing when she has cancelled. */
export async function askAboutBarCodes(added: GoodsToImport[], isMatchGoodsSn: boolean) {
  // When matching by barcode, each such row has said already that it takes the barcode over.
  if (!isMatchGoodsSn) return BARCODE_RULE.clearCompanyGoods
  const barCodes = added.flatMap(({ skus }) => skus.flatMap((sku) => sku.barCode || []))
  const taken = new Set(
    (await withSpinner(selectGoodsByBarcodes(barCodes))).map((sku) => sku.barCode),
  )
  if (taken.size === 0) return BARCODE_RULE.leaveOut
  const repeated = added.filter(({ skus }) => skus.some((sku) => taken.has(sku.barCode)))
  return openDialog(BarCodeRepeatDialog, { names: namesOf(repeated) })
}
