/*
 * Runs the window in which a client's statement is exported or shared. The loaded settings decide
 * which kinds of file and which templates are offered, and the user's remembered choices count
 * only while they are among these. Both editing windows report back by replacing the loaded value,
 * from which everything offered is derived anew. An export then fetches the statement, composes it
 * into sections and hands these to the writer for the chosen kind.
 */
import { computed } from 'vue'
import {
  exportExcelTableByImgeScale,
  exportPdfByImgeScale,
} from '@/foundation/services/export/exportFiles'
import { AppContext } from '@/foundation/core/appContext'
import { remembered } from '@/foundation/core/remembered'
import { moneyPlaces } from '@/foundation/core/numbers/money'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { defineWindow, toastShow, useLoad, useSave, withSpinner } from '@/foundation/platform'
import type { LedgerQuery } from '@/domain/ledger/api'
import { getStatement, getTemplateSettings } from './api'
import { BY_ORDER, ClientDebtShareTemps, DOC_TYPES, type Template } from './catalogue'
import { composeStatement, statementPeriod } from './composeStatement'
import { buildGroups, fieldsToPrint } from './templateFields'
import type { DocType } from './types'

const openExportSettings = defineWindow(() => import('./ExportSettings.vue'))
const openTemplateDetail = defineWindow(() => import('./TemplateDetail.vue'))

const FILE_ENDINGS: Record<DocType, string> = { pdf: '-客户对账单', excel: '-客户对账明细表' }

const lastType = remembered('clientDebtShareType_', { for: 'user' })
const lastTemplate = remembered('clientDebtShareCurTempVal_', { for: 'user' })

export function useClientDebtShare(query: LedgerQuery, close: () => void) {
  const stored = useLoad(getTemplateSettings)
  // Empty until the settings have arrived, so no kind of file is offered before then.
  const settings = computed(() => stored.data.value?.exportTempConfig ?? [])
  const saved = computed(() => stored.data.value?.customTempFields ?? [])
  const period = statementPeriod(query.createTimeBegin.getTime(), query.createTimeEnd.getTime())

  // The remembered kind is only a wish; docType below checks that it is still offered.
  const type = computed(() => lastType.value || 'pdf')
  const chosenTemplate = computed(() => lastTemplate.value || BY_ORDER.val)

  // With the settings ['excel', 'pdfDetial'], Excel gives the template by order and PDF the one by
  // detail.
  const offeredAs = (kind: DocType) =>
    ClientDebtShareTemps.filter(({ keys }) => settings.value.includes(keys[kind]))
  const docTypes = computed(() => DOC_TYPES.filter(({ value }) => offeredAs(value).length > 0))
  // Undefined if the remembered kind was switched off since, say 'pdf' when only 'excel' is left.
  // The user then has to choose again before exporting.
  const docType = computed(() => docTypes.value.find(({ value }) => value === type.value)?.value)
  const templates = computed(() =>
    docType.value ? offeredAs(docType.value) : ClientDebtShareTemps,
  )

  async function editExportSettings() {
    const exportTempConfig = await openExportSettings({ settings: settings.value })
    // Nothing comes back if the window is left without a result, and the settings then stay.
    // Otherwise the saved fields are carried over, as the whole value is replaced.
    if (exportTempConfig) stored.data.value = { customTempFields: saved.value, exportTempConfig }
  }

  function editTemplate(template: Template) {
    return openTemplateDetail({
      template,
      saved: saved.value,
      onReadBack(fields) {
        // The saved fields of both templates share one list, so those of the other template must
        // be kept when this one is read back.
        const others = saved.value.filter((field) => field.type !== template.val)
        const customTempFields = [...others, ...fields]
        stored.data.value = { customTempFields, exportTempConfig: settings.value }
      },
    })
  }

  // Fetches the statement anew on every call, so the file does not rest on figures loaded earlier.
  // The setting 'notDecimalEnable' drops the decimals of amounts, while prices keep their own
  // precision.
  async function writeStatement(template: Template, kind: DocType, isShare: boolean) {
    const companyName = AppContext.mainCompany?.comName ?? ''
    const sections = composeStatement(await withSpinner(getStatement(query)), {
      curTemp: template.val,
      fields: fieldsToPrint(buildGroups(template, saved.value), kind),
      companyName,
      period,
      now: Date.now(),
      places: {
        price: ServerConfig.pricePrecision,
        amount: settings.value.includes('notDecimalEnable') ? 0 : moneyPlaces(),
      },
      mergeExport: settings.value.includes('mergeExport'),
    })
    // A company named '国#华' gives '国华-客户对账单' for a PDF.
    const fileName = (companyName + FILE_ENDINGS[kind]).replace(/#/g, '')
    const request = { fileName, sections, isShare, imageScale: '5', notSelectScale: true }
    return kind === 'pdf'
      ? exportPdfByImgeScale(request)
      : exportExcelTableByImgeScale({ ...request, generation: 'second' })
  }

  const { saving: exporting, run } = useSave()

  // The template is looked up among those offered for the kind, so a remembered one that is no
  // longer offered leads to the message instead of a file. The window closes only when the run
  // succeeds.
  async function exportShareDocument(btnType: 'share' | 'export') {
    const kind = docType.value
    const template = templates.value.find(({ val }) => val === chosenTemplate.value)
    if (!kind) return toastShow('请选择分享类型')
    if (!template) return toastShow('请选择分享模板')
    if (await run(() => writeStatement(template, kind, btnType === 'share'))) close()
  }

  return {
    stored,
    period,
    docTypes,
    docType,
    templates,
    chosenTemplate,
    exporting,
    // Writing the remembered value is the choice itself, since `type` reads from it.
    chooseDocType: (kind: DocType) => (lastType.value = kind),
    chooseTemplate: (template: string) => (lastTemplate.value = template),
    editExportSettings,
    editTemplate,
    exportShareDocument,
  }
}
