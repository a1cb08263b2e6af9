import { ref } from 'vue'
import { remembered } from '@/foundation/core/remembered'
import { defineWindow, reportFailure, toastShow, useScreen } from '@/foundation/platform'
import { getMatchRules, saveMatchRules } from '../api'
import {
  applyMatchRules,
  type Column,
  columnsOf,
  findSeparatorFault,
  rulesToSave,
  withSavedRules,
} from '../rules/matchRules'

const openBindWindow = defineWindow(() => import('./BindWindow.vue'))

const NO_COLUMNS = '当前识别数据无法设置规则，如需设置规则，请重新上传识别'

const wasEnabled = remembered('aiInStoreRulerEnable_', {
  for: 'user',
  as: ['true', 'false'],
  usual: true,
})

export function useMatchRules() {
  const { params, back, replace } = useScreen<'eventmenu.aiScanStoreInOrderRuler'>()
  const { thirdPartyImport, isUpdate } = params
  const { replyGoodsList } = thirdPartyImport
  const columns = ref<Column[]>(columnsOf(replyGoodsList))
  const hasColumns = columns.value.length > 0

  /** On: the rows are taken as the page made them, and the match rules are NOT applied. */
  const enable = ref(!hasColumns || wasEnabled.value)
  if (replyGoodsList.length > 0 && !hasColumns) toastShow(NO_COLUMNS)

  let labelsBefore: string[] = []
  const isLoading = ref(hasColumns)

  /** Without them she binds the columns herself. */
  async function loadRules() {
    const labels = columns.value.map(({ label }) => label)
    const rules = await getMatchRules(labels).catch(() => [])
    columns.value = withSavedRules(columns.value, rules)
    labelsBefore = columns.value
      .filter(({ bindAttrs }) => bindAttrs.length > 0)
      .map(({ label }) => label)
    isLoading.value = false
  }
  if (hasColumns) void loadRules()

  function rulerEnableChange(isOn: boolean) {
    enable.value = isOn || !hasColumns
    if (enable.value !== isOn) toastShow(NO_COLUMNS)
  }

  const boundKeys = (some: readonly Column[]) =>
    some.flatMap(({ bindAttrs }) => bindAttrs.map(({ key }) => key))

  /** Two columns with one label have the same fields: each may give up its own. */
  async function openBindAttrsModal(column: Column) {
    const own = boundKeys([column])
    const takenKeys = boundKeys(columns.value).filter((key) => !own.includes(key))
    column.bindAttrs = (await openBindWindow({ column, takenKeys })) ?? column.bindAttrs
  }

  /** Says why the rules cannot be applied, if so. */
  function applyRules(): string | undefined {
    const bindAttrs = boundKeys(columns.value)
    if (!bindAttrs.includes('goodsName')) return '需存在与"商品名称"绑定的识别字段'
    const fault = findSeparatorFault(columns.value)
    if (fault) return fault
    const ruledGoodsList = applyMatchRules(replyGoodsList, columns.value)
    // What no column is bound to any more was read all the same.
    const supplierName = ruledGoodsList[0]?.supplierName || thirdPartyImport.supplierName
    const orderRemark = ruledGoodsList[0]?.orderRemark || thirdPartyImport.orderRemark
    Object.assign(thirdPartyImport, { ruledGoodsList, bindAttrs, supplierName, orderRemark })
  }

  function goToDetailPage() {
    const fault = enable.value ? undefined : applyRules()
    if (fault) return toastShow(fault)

    // The next paper with these labels finds its columns bound, whichever way this one goes.
    saveMatchRules(rulesToSave(columns.value, labelsBefore)).catch(reportFailure)
    wasEnabled.value = enable.value

    if (enable.value) return replace('eventmenu.aiScanStoreInOrderDetails', { thirdPartyImport })
    if (!isUpdate) return replace('eventmenu.aiScanStoreInOrderDetailsNew', { thirdPartyImport })
    thirdPartyImport.fromPage = 'updateRulePage'
    return back()
  }

  return {
    columns,
    enable,
    isLoading,
    isUpdate,
    rulerEnableChange,
    openBindAttrsModal,
    goToDetailPage,
  }
}
