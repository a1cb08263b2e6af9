import { nextTick } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { isPayCode } from '@/foundation/core/codes/barcodes'
import { reportFailure, showAlert, toastShow, useScreen } from '@/foundation/platform'
import { setting } from '@/domain/company/settings'
import { isSerialNumberSearch } from '@/domain/lines/scan/scanSwitches'
import type { EditorWith } from '../editor/editor'

/** With `fastPayment` on, a pay code that is scanned on the editor sells the order for what is due. */
export function useFastPayment(editor: EditorWith<'lines' | 'amounts' | 'paying' | 'save'>) {
  const { store, lines, amounts, paying, save, booked } = editor
  const screen = useScreen()

  function objection(): string | undefined {
    if (!AppContext.isScanPayOpen)
      return '当前条码为付款码，如需支持扫码付款，请先开通【Tavrel支付】'
    if (store.sums.lineCount === 0) return '请选择商品！'
    if (amounts.totalInvoiceAmount.value <= 0) return '使用快速收银时单据总金额不能小于等于0！'
    return undefined
  }

  async function sell(payCode: string) {
    if (!screen.isOnTop.value) return toastShow('请先关闭当前窗口再扫码')
    const problem = objection()
    if (problem) return showAlert(problem)
    await nextTick()
    if (paying.payAllByScan()) await save.completeWith(payCode)
  }

  lines.divertCodes((code) => {
    const isOn = setting('fastPayment') && !booked && !isSerialNumberSearch.value
    if (!isOn || !isPayCode(code)) return false
    // A save does not start while the scanner is still at a code, this one included.
    setTimeout(() => save.working.value || sell(code).catch(reportFailure))
    return true
  })
}
