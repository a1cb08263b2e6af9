/*
 * Loads the barcode rules of spu and sku, hands out an editable copy, and either stores the edits
 * or has the missing sku barcodes filled in. Saving and filling both look for a problem in the
 * rules and ask the user before anything is sent. Edits reach the server through toStore, which
 * merges them with a fresh read, and then doSaveSetting. The untouched `stored` data is the base
 * both for that merge and for telling whether the sku rules were edited.
 */
import { ref, watch } from 'vue'
import type { SaveTicket } from '@/foundation/core/http'
import { deepCopy, isDeepEqual } from '@/foundation/core/collections/records'
import {
  keepBothInParts,
  showAlert,
  showChoice,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  withSpinner,
} from '@/foundation/platform'
import { findRuleProblem, startsWith69 } from '../rules/barcodeRules'
import { markGoodsStale } from '../staleMarks'
import {
  autoAddBarcode,
  getBarcodeRules,
  saveBarcodeRules,
  type EditedRules,
} from '../api/barcodeRules'

const WARNING_69 =
  '检测到您当前条码规则为69开头，若您的商品还未获取国家物品编码中心的厂商识别码证书，建议按照页面提示对现有编码格式进行调整，以免造成不必要的损失。'

/** They are checked together. */
const CODE = ['status', 'barcodeType', 'factoryCode', 'startCode'] as const

const has69 = ({ spu, sku }: EditedRules) => [spu, sku].some(startsWith69)
const confirm69 = async () => (await showChoice(WARNING_69, ['继续使用', '修改'])) === 1

/**
 * Zero is tested before the comparison, because 0 of 0 would otherwise be reported as a successful
 * fill of 0 barcodes. With 30 of 30 the short toast appears; with 200 of 500 the alert explains
 * that only 200 were filled this time.
 */
function reportFill({ applyCount, totalCount }: Awaited<ReturnType<typeof autoAddBarcode>>) {
  if (applyCount === undefined) return toastShow('操作成功！')
  if (applyCount === 0) return toastShow('不存在无条码单品！')
  if (applyCount >= totalCount) return toastShow(`操作成功，共补充了${applyCount}个单品条码！`)
  const lines = [
    `每次最多只能补充${applyCount}个条码`,
    `系统有${totalCount}个无条码单品`,
    `本次操作已补充最近${applyCount}个单品条码`,
  ]
  void showAlert(lines.join('\n'), { button: '操作成功' })
}

export function useBarcodeRules() {
  const stored = useLoad(getBarcodeRules)
  const rules = ref<EditedRules>()
  const saver = useSave()
  const filler = useSave()

  // The form gets a deep copy, so typing never alters `stored`. Each reload replaces what stands
  // in the form.
  watch(stored.data, (read) => (rules.value = read && deepCopy(read)))
  watch(stored.data, (read) => read && has69(read) && showAlert(WARNING_69), { once: true })

  /** A colleague may have changed the rules since they were opened. */
  async function toStore(edited: EditedRules): Promise<EditedRules> {
    const now = await withSpinner(getBarcodeRules())
    // If nothing is loaded any more, the fresh read also serves as the base of the merge.
    const opened = stored.data.value ?? now
    const { lay, ask } = keepBothInParts()
    const whole = {
      spu: lay(now.spu, opened.spu, edited.spu, [CODE]),
      sku: lay(now.sku, opened.sku, edited.sku, [CODE]),
    }
    await ask()
    return whole
  }

  async function doSaveSetting(edited: EditedRules, ticket: SaveTicket) {
    await saveBarcodeRules(edited, ticket)
    await stored.reload()
    // With their old versions the rules could not be saved again: they must be read anew first.
    if (stored.failure.value) stored.data.value = undefined
  }

  const saveSetting = (edited: EditedRules) =>
    saver.run(async (ticket) => {
      const problem = findRuleProblem([edited.spu, edited.sku])
      if (problem) return toastShow(problem)
      if (has69(edited) && !(await confirm69())) return
      // The argument is awaited first, so any question from toStore is settled before this spinner
      // starts.
      await withSpinner(doSaveSetting(await toStore(edited), ticket))
      toastShow('保存成功')
    })

  const confirmFill = (edited: EditedRules) =>
    has69(edited)
      ? confirm69()
      : showConfirm('对所有无条码单品自动生成条码', { buttons: ['取消', '确认生成'] })

  const addSkuBarcode = (edited: EditedRules) =>
    filler.run(async (ticket) => {
      const isSkuChanged = !isDeepEqual(edited.sku, stored.data.value?.sku)
      const problem = isSkuChanged && findRuleProblem([edited.sku])
      if (problem) return toastShow(problem)
      if (!(await confirmFill(edited))) return
      // autoAddBarcode is given no rules, so edited sku rules have to be stored before it runs.
      // This save uses the saver's ticket and the fill its own, which keeps the two requests
      // apart.
      if (isSkuChanged) await withSpinner(doSaveSetting(await toStore(edited), saver.ticket))
      const counts = await withSpinner(autoAddBarcode(ticket))
      markGoodsStale()
      reportFill(counts)
    })

  return { stored, rules, saving: saver.saving, saveSetting, addSkuBarcode }
}
