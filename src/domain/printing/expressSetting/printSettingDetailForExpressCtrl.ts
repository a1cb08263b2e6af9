import { reactive } from 'vue'
import { OrderType } from '@/foundation/core/constants/orderType'
import { failingWith, type SaveTicket } from '@/foundation/core/http'
import { toastShow, useLoad, useSave, useScreen } from '@/foundation/platform'
import { useUnsavedGuard } from '@/foundation/widgets'
import { getTemplate, saveTemplate } from '../api'
import { sheetSettingsOf } from '../parcels/sheetGrid'
import { explainingConflict } from '../printSetting/explainingConflict'
import { printTimes } from '../settings/deviceSettings'
import { getPrintFields } from '../settings/printConfigs'
import type { PrintTemplate } from '../types'

export function usePrintSettingDetailForExpress() {
  const orderType = useScreen<'eventmenu.printSettingDetailForExpress'>().params.typeId
  const title = `${OrderType.typeName[orderType]}打印设置`
  const draft = reactive(sheetSettingsOf(undefined))
  const { markSaved } = useUnsavedGuard(() => draft)
  let stored: PrintTemplate | undefined

  const readStored = async () => (stored = await getTemplate(orderType, { isCached: false }))

  const fields = useLoad(async () => {
    const [template, all] = await Promise.all([readStored(), getPrintFields(orderType)]).catch(
      failingWith('获取数据过程中出错！'),
    )
    Object.assign(draft, sheetSettingsOf(template))
    if (template) printTimes.set(orderType, draft.printTimes)
    markSaved()
    return all
  })

  function toggleField(name: string) {
    const others = draft.checkColumns.filter((chosen) => chosen !== name)
    draft.checkColumns = draft.checkColumns.includes(name) ? others : [...others, name]
  }

  async function store(ticket: SaveTicket) {
    const template: PrintTemplate = {
      id: stored?.id,
      orderType,
      templateType: 'ep-basic',
      templateName: title,
      printType: draft.printType,
      selectColumnNames: draft.checkColumns.join(','),
      headerText: JSON.stringify(draft.sender),
      footerText: JSON.stringify(draft.positions),
      optimisticLockVersion: stored?.optimisticLockVersion,
      printTimes: draft.printTimes,
    }
    stored = await saveTemplate(template, ticket)
    printTimes.set(orderType, stored.printTimes ?? draft.printTimes)
    markSaved()
    toastShow('保存成功！')
  }

  const { saving, run } = useSave()
  const saveSetting = () => run((ticket) => explainingConflict(store(ticket), readStored))

  return { title, draft, fields, saving, toggleField, saveSetting }
}
