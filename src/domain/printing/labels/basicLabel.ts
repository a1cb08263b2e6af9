import { keepBothInParts } from '@/foundation/platform'
import { getLabelPrintSetting, saveLabelPrintSetting } from './api'
import type { LabelPrintSetting } from './types'

/** The user may have changed her basic template on another phone since it was opened. */
export async function saveBasicLabel(opened: LabelPrintSetting, edited: LabelPrintSetting) {
  const { printObj, checkColumns } = await getLabelPrintSetting(opened.checkColumns)
  const { lay, layTicks, ask } = keepBothInParts()
  const whole = {
    printObj: lay(printObj, opened.printObj, edited.printObj),
    checkColumns: layTicks(opened, checkColumns, opened.checkColumns, edited.checkColumns),
  }
  await ask()
  await saveLabelPrintSetting(whole)
}
