/*
 * Runs the screen on which the package label template and the number of copies are chosen. The
 * stored setting is loaded first, and its template type then leads to the template shown. A
 * template chosen on the list screen arrives as an event and covers the loaded one, but is stored
 * only on saving. The number of copies is written straight into the print run that opened the
 * screen, if there is one, and is not part of the saved setting.
 */
import { computed, nextTick, ref, shallowRef } from 'vue'
import type { SaveTicket } from '@/foundation/core/http'
import { go, showConfirm, toastShow, useLoad, useSave, useScreen } from '@/foundation/platform'
import { getTemplate } from '../../api'
import { saveOwnChanges } from '../../printSetting/saveOwnChanges'
import { isAutoPrint, printTimes, setAutoPrint } from '../../settings/deviceSettings'
import type { PrintTemplate } from '../../types'
import { getOneTscTemplate, settingFor } from '../api'
import { UNSAVED_TEMPLATE } from '../editor/labelEditorCtrl'
import { packageLabelType } from '../packageLabelType'
import type { LabelTemplate } from '../types'

/**
 * Narrows a setting to five members. Saving uses it for the opened state and also passes it on, so
 * both sides are compared in the same form.
 */
const formOf = ({ orderType, ...stored }: PrintTemplate): PrintTemplate => {
  const { templateType, templateName, printType, printTimes } = stored
  return { orderType, templateType, templateName, printType, printTimes }
}

export function usePackageLabelSetting() {
  const screen = useScreen<'eventmenu.printSettingDetailForPackeLabel'>()
  const { printRun } = screen.params
  const orderType = packageLabelType()
  const stored = shallowRef<PrintTemplate>()

  const inUse = useLoad(async () => {
    // Kept apart from the load's result, because saving replaces it and both the leave question
    // and the list need its template type.
    const setting = (stored.value = await getTemplate(orderType, { isCached: false }))
    return { template: setting && (await getOneTscTemplate(orderType, setting.templateType)) }
  })

  const handedOver = shallowRef<LabelTemplate>()
  const template = computed(() => handedOver.value ?? inUse.data.value?.template)
  screen.on('printForPackeLabelTemplate', (chosen) => (handedOver.value = chosen))
  screen.on('printForPackeLabelTemplateDeleted', ({ id }) => {
    // A choice is dropped only if it is the deleted template. The load follows in either case,
    // since the stored setting may have changed with the deletion.
    if (handedOver.value?.id === id) handedOver.value = undefined
    return inUse.reload()
  })

  screen.beforeLeave(() => {
    // Choosing the type that is already stored is no change, so the screen is left without a
    // question.
    const isChanged =
      handedOver.value && handedOver.value.templateType !== stored.value?.templateType
    const [question, buttons] = UNSAVED_TEMPLATE
    return !isChanged || showConfirm(question, { buttons })
  })

  const printNumber = ref(String(printRun?.copies ?? 1))
  function typeCopies(typed?: string | null) {
    // Accepts 1 to 999999999 without a leading zero. For 0, 01 or an empty field the run gets 1
    // copy and the field is emptied.
    const isSound = /^[1-9]\d{0,8}$/.test(typed ?? '')
    // The field has to see the refused text before it can be emptied of it.
    printNumber.value = typed ?? ''
    if (!isSound) void nextTick(() => (printNumber.value = ''))
    if (printRun) printRun.copies = isSound ? Number(typed) : 1
  }

  const opened = computed(() => (stored.value ? formOf(stored.value) : {}))
  async function store(shown: LabelTemplate, ticket: SaveTicket) {
    const saved = await saveOwnChanges(settingFor(orderType, shown), opened.value, formOf, ticket)
    stored.value = saved
    setAutoPrint(orderType, isAutoPrint(orderType))
    printTimes.set(orderType, saved.printTimes)
    toastShow('保存成功！', { duration: 'short' })
  }

  const { saving, run } = useSave()

  return {
    inUse,
    template,
    saving,
    printNumber,
    typeCopies,
    hasCopies: !!printRun,
    chooseTemplate: () =>
      go('eventmenu.printForPackeLabelList', { templateType: stored.value?.templateType }),
    save: (shown: LabelTemplate) => run((ticket) => store(shown, ticket)),
  }
}
