/*
 * Runs the screen with the basic label template on one tab and the custom ones on the other. The
 * basic template is loaded as a pair, the setting as opened and a copy to edit, and saving passes
 * both on so that changes made elsewhere survive. Which of the two modes prints is kept in
 * modeInUse, apart from the tab being looked at. Custom templates are previewed here but edited in
 * the print app, and their list loads again when it is marked stale.
 */
import { computed, reactive, ref, watch } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { deepCopy } from '@/foundation/core/collections/records'
import { OrderType } from '@/foundation/core/constants/orderType'
import {
  defineWindow,
  go,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { useUnsavedGuard } from '@/foundation/widgets'
import { applyBasicTemplate, getLabelMode, getLabelPrintSetting, getLabelTemplates } from '../api'
import { saveBasicLabel } from '../basicLabel'
import { printObjProblem } from '../rules/labelSettings'
import { LABEL_MODE, type LabelMode, type LabelTemplate } from '../types'

const openPreview = defineWindow(() => import('./CustomLabelPreview.vue'))

const STARTING_COLUMNS = ['goodsName', 'goodsSn', 'color', 'size', 'price', 'barCode']

/** Those who came before this day know the basic template as the only one. */
const CUSTOM_TEMPLATES_SINCE = new Date(2023, 10, 3).getTime()

/** Custom templates are made in the print app, which only the shell can show. */
function openPrintApp(page: 'addCustomTemplate' | 'customLabelDetail', template?: LabelTemplate) {
  if (!AppContext.goMicroApp) return toastShow('当前系统版本过低，不支持编辑自定义模板')
  // Adding and copying open the same page. With no template this stays undefined and the page gets
  // nothing to start from.
  const currentCustomTemplate =
    template &&
    JSON.stringify({
      orderType: template.orderType,
      templateType: template.templateType,
      id: template.id,
    })
  return go(`eventmenu.sub_print_${page}`, { query: { currentCustomTemplate, client: 'divivo' } })
}

export function usePrintCustomLabel() {
  const screen = useScreen()
  const tab = ref<LabelMode>(LABEL_MODE.basic)
  const modeInUse = ref<LabelMode>()
  // Until the answer comes, the basic tab is shown and neither tab has its tick.
  void getLabelMode().then((mode) => (tab.value = modeInUse.value = mode))

  const basic = useLoad(async () => {
    const opened = await getLabelPrintSetting(STARTING_COLUMNS)
    // The opened setting must stay as it was loaded, since saveBasicLabel finds her changes by
    // comparing with it. Without the deep copy, an edit would alter both sides.
    return { opened, edited: reactive(deepCopy(opened)) }
  })
  const { isDirty, markSaved } = useUnsavedGuard(() => basic.data.value?.edited)
  // Each load brings a new form, which has to become the guard's starting point, or it would be
  // compared with the one before.
  watch(basic.data, markSaved)

  const templates = useLoad(() => getLabelTemplates(OrderType.customLabel))
  screen.onStale('labelTemplates', templates.reload)

  // Going to the basic tab loads it again only while nothing is unsaved, because a load replaces
  // the form and her edits with it.
  function changeTypeClick(shown: LabelMode) {
    tab.value = shown
    if (shown === LABEL_MODE.custom) return templates.reload()
    // Under the spinner, as it would take back what she ticks meanwhile.
    return isDirty.value ? undefined : withSpinner(basic.reload())
  }

  // A template can still be marked as the default while the basic mode prints, so the mark alone
  // does not decide.
  const isInUse = (template: LabelTemplate) =>
    !!template.defaultTemplate && modeInUse.value === LABEL_MODE.custom

  const { saving, run } = useSave()

  // The extra step runs after the save has succeeded, so a template is not applied with outdated
  // settings. The form is marked saved before that step, so a failure there does not leave it
  // looking unsaved. The last load fetches what was merged and makes it the opened state for the
  // next save.
  function saveBasic(apply?: () => Promise<void>) {
    const form = basic.data.value
    if (!form) return undefined
    const problem = printObjProblem(form.edited.printObj)
    if (problem) return toastShow(problem)
    return run(async () => {
      await withSpinner(saveBasicLabel(form.opened, form.edited))
      markSaved()
      await apply?.()
      await withSpinner(basic.reload())
    })
  }

  /** Whoever uses the template means it as she sees it, with what she has just ticked. */
  const useBasicTemplate = () =>
    saveBasic(async () => {
      await withSpinner(applyBasicTemplate())
      modeInUse.value = LABEL_MODE.basic
      toastShow('保存成功！', { duration: 'short' })
    })

  async function openCustomLabelPreviewModal(template: LabelTemplate) {
    const outcome = await openPreview({ template, isInUse: isInUse(template) })
    if (outcome === 'edit') await openPrintApp('customLabelDetail', template)
    if (outcome === 'copy') await openPrintApp('addCustomTemplate', template)
    if (outcome !== 'used') return
    // The list has to be loaded again too, since isInUse also reads each template's default mark.
    modeInUse.value = LABEL_MODE.custom
    await templates.reload()
  }

  const tabs = computed(() =>
    [
      { value: LABEL_MODE.basic, text: '基础模板' },
      { value: LABEL_MODE.custom, text: '自定义模板' },
    ].map(({ value, text }) => ({ value, text: value === modeInUse.value ? `${text} ✓` : text })),
  )

  return {
    tab,
    tabs,
    modeInUse,
    basic,
    templates,
    saving,
    isInUse,
    changeTypeClick,
    // Wrapped so that an argument from the view, such as a click event, is not taken for the extra
    // step.
    barCodePrintSetting: () => saveBasic(),
    useBasicTemplate,
    openCustomLabelPreviewModal,
    isOldAccount: (AppContext.mainUserInfo?.createTime ?? 0) < CUSTOM_TEMPLATES_SINCE,
    addTemplate: () => openPrintApp('addCustomTemplate'),
  }
}
