/*
 * Holds the form behind the express sheet print settings of the order type that the screen names.
 * The stored template is flat, with its columns joined by commas and its sender and positions as
 * JSON, while the form works on nested settings, so everything passes through a conversion on its
 * way in and out. Loading and saving both end in show, which renews the draft, the state to
 * compare with and the unsaved guard together.
 */
import { reactive } from 'vue'
import { deepCopy, withOwnChanges } from '@/foundation/core/collections/records'
import { OrderType } from '@/foundation/core/constants/orderType'
import { failingWith, type SaveTicket } from '@/foundation/core/http'
import { toastShow, useLoad, useSave, useScreen } from '@/foundation/platform'
import { useUnsavedGuard } from '@/foundation/widgets'
import { getTemplate } from '../api'
import { sheetSettingsOf, type SheetSettings } from '../parcels/sheetGrid'
import { saveOwnChanges } from '../printSetting/saveOwnChanges'
import { printTimes } from '../settings/deviceSettings'
import { getPrintFields } from '../settings/printConfigs'
import type { PrintTemplate } from '../types'

export function usePrintSettingDetailForExpress() {
  const orderType = useScreen<'eventmenu.printSettingDetailForExpress'>().params.typeId
  const title = `${OrderType.typeName[orderType]}打印设置`
  const draft = reactive(sheetSettingsOf(undefined))
  const { markSaved } = useUnsavedGuard(() => draft)

  const templateOf = (settings: SheetSettings): PrintTemplate => ({
    orderType,
    templateType: 'ep-basic',
    templateName: title,
    printType: settings.printType,
    selectColumnNames: settings.checkColumns.join(','),
    headerText: JSON.stringify(settings.sender),
    footerText: JSON.stringify(settings.positions),
    printTimes: settings.printTimes,
  })
  // Reads a template into the form and writes it back, so that a stored template and one built
  // from the draft have the same shape and can be compared.
  const formOf = (template: PrintTemplate) => templateOf(sheetSettingsOf(template))

  let opened: Partial<PrintTemplate> = {}
  function show(template?: PrintTemplate) {
    opened = template ? formOf(template) : {}
    Object.assign(draft, sheetSettingsOf(template))
    if (template) printTimes.set(orderType, draft.printTimes)
    markSaved()
  }

  const fields = useLoad(async () => {
    const [template, all] = await Promise.all([
      getTemplate(orderType, { isCached: false }),
      getPrintFields(orderType),
    ]).catch(failingWith('获取数据过程中出错！'))
    show(template)
    return all
  })

  function toggleField(name: string) {
    // A column chosen again goes to the end: from a,b, toggling a twice gives b,a.
    const others = draft.checkColumns.filter((chosen) => chosen !== name)
    draft.checkColumns = draft.checkColumns.includes(name) ? others : [...others, name]
  }

  async function store(ticket: SaveTicket) {
    // The draft stays editable during the request. The copy fixes what is sent, and later serves
    // to tell what was typed since.
    const sent = deepCopy(draft)
    const saved = await saveOwnChanges(templateOf(sent), opened, formOf, ticket)
    // Must be worked out before show overwrites the draft. If the name was sent and the phone
    // typed meanwhile, the saved settings are the base and only the phone is laid over them.
    const typedMeanwhile = withOwnChanges(sheetSettingsOf(saved), sent, draft)
    show(saved)
    // Comes after show has marked the form as saved, so what was typed meanwhile is still unsaved.
    Object.assign(draft, typedMeanwhile)
    toastShow('保存成功！')
  }

  const { saving, run } = useSave()

  return { title, draft, fields, saving, toggleField, saveSetting: () => run(store) }
}
