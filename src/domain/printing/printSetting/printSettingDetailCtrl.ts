/*
 * Drives the screen on which the print template of one order type is edited. Loading fills a
 * reactive draft and keeps two references beside it: the template as stored, and its form as this
 * screen would send it. Saving compares the draft with that second form, so that only this user's
 * changes are laid over the stored version, then refills the draft from the reply. Auto print,
 * copies and border are also written to the device settings, but only after the server has
 * accepted the template.
 */
import { computed, reactive, ref, watch } from 'vue'
import { deepCopy, withOwnChanges } from '@/foundation/core/collections/records'
import type { SaveTicket } from '@/foundation/core/http'
import { isEX, ServerConfig } from '@/foundation/core/serverConfig'
import { go, toastShow, useLoad, useSave, useScreen } from '@/foundation/platform'
import { isPosDevice } from '@/foundation/plugins/deviceFacts'
import { useUnsavedGuard } from '@/foundation/widgets'
import { getTemplate } from '../api'
import { PRINT_SUPPORT_MARK } from '../layout/receipt'
import { previewTemplate } from '../preview/printPreview'
import { isServerBuilt } from '../route/chooseRoute'
import { isAutoPrint, printBorder, printTimes, setAutoPrint } from '../settings/deviceSettings'
import { getPrintFields, getPrintModeConfigs } from '../settings/printConfigs'
import { carriesQrCodes, getQrCodeSetting, hasOrderCode } from '../settings/qrCodeStore'
import { printKindOf } from '../kinds'
import type { PrintField, PrintTemplate } from '../types'
import { saveOwnChanges } from './saveOwnChanges'
import { draftOf, hasTable, templateOf } from './templateDraft'

const UNSAVED = '您已经更改了配置，但未点击右上方的保存按钮，是否直接退出？'

export function usePrintSettingDetail() {
  const screen = useScreen<'eventmenu.printSettingDetail'>()
  const orderType = screen.params.typeId
  const draft = reactive(draftOf(undefined, []))
  const autoPrinted = ref(isAutoPrint(orderType))
  let stored: PrintTemplate | undefined
  let opened: Partial<PrintTemplate> = {}
  const formOf = (template: PrintTemplate) => templateOf(orderType, draftOf(template, []))

  // The columns are sorted for the comparison because unticking a field and ticking it again moves
  // its name to the end, which should not count as a change.
  const { markSaved } = useUnsavedGuard(
    () => [{ ...draft, checkColumns: [...draft.checkColumns].sort() }, autoPrinted.value],
    UNSAVED,
    ['取消', '继续退出'],
  )

  // Makes a template the new baseline. markSaved comes last, since it has to see the draft already
  // filled. The fields matter only without a template, when all of them start ticked.
  function show(template: PrintTemplate | undefined, fields: PrintField[]) {
    stored = template
    opened = template ? formOf(template) : {}
    Object.assign(draft, draftOf(template, fields))
    markSaved()
  }

  const setup = useLoad(async () => {
    const [template, fields, modes] = await Promise.all([
      getTemplate(orderType, { isCached: false }),
      getPrintFields(orderType),
      getPrintModeConfigs(),
    ])
    show(template, fields)
    return { fields, isServerBuilt: isServerBuilt(modes, orderType) }
  })

  // Loaded apart from the template and read again on return, as the QR code screen opened from
  // here can change it.
  const qrCodes = useLoad(() => getQrCodeSetting(orderType))
  screen.onReturn(qrCodes.reload)

  // On the other papers the builders add the mark by themselves.
  watch(
    () => draft.printSize,
    (paper) => {
      const isNewSaleTemplate = !stored && hasOrderCode(orderType)
      if (!isNewSaleTemplate) return
      // Only an empty footer gets the mark, and only an untouched mark is removed again, so a text
      // the user typed survives a change of paper.
      if (paper === 'ep-basic') draft.footerText ||= PRINT_SUPPORT_MARK
      else if (draft.footerText === PRINT_SUPPORT_MARK) draft.footerText = ''
    },
  )

  const printTableBorderIsShow = computed(() => {
    const printsBuiltIn = !isEX() && isPosDevice(ServerConfig.commonConfig.posDevice)
    return !printsBuiltIn && setup.data.value?.isServerBuilt && hasTable(orderType, draft.printSize)
  })

  function toggleField(name: string) {
    const others = draft.checkColumns.filter((chosen) => chosen !== name)
    draft.checkColumns = draft.checkColumns.includes(name) ? others : [...others, name]
  }

  async function store(ticket: SaveTicket) {
    // The draft stays editable while the request runs, so a copy fixes what is being sent.
    const sent = deepCopy(draft)
    const saved = await saveOwnChanges(templateOf(orderType, sent), opened, formOf, ticket)
    // Has to be worked out before show() overwrites the draft. If 'A' was sent as the footer and
    // the draft now says 'AB', 'AB' is put back afterwards.
    const typedMeanwhile = withOwnChanges(draftOf(saved, []), sent, draft)
    show(saved, [])
    setAutoPrint(orderType, autoPrinted.value)
    printTimes.set(orderType, draft.printTimes)
    printBorder.set(orderType, printTableBorderIsShow.value ? draft.border : '')
    // It is not saved yet, so she is asked before the screen closes over it.
    Object.assign(draft, typedMeanwhile)
    toastShow('保存成功！')
    await screen.back()
  }

  const { saving, run } = useSave()

  return {
    orderType,
    kind: printKindOf(orderType),
    setup,
    draft,
    autoPrinted,
    hasQrCodes: carriesQrCodes(orderType),
    qrCodeState: computed(() => (qrCodes.data.value?.enable ? '已开启' : '未开启')),
    printTableBorderIsShow,
    saving,
    toggleField,
    saveSetting: () => run(store),
    editQrCodes: () => go('eventmenu.qrCodeSetting', { typeId: orderType }),
    preview: () => previewTemplate(templateOf(orderType, draft)),
  }
}
