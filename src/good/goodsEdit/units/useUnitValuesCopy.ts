import { reactive } from 'vue'
import { deepCopy, isDeepEqual } from '@/core/tools/records'
import { showChoice, useWindow } from '@/platform'
import type { ValuesByUnit } from '../../rules/unitPrices'

/** A window's own copy of the prices and barcodes. Going back after a change asks `question`. */
export function useUnitValuesCopy(opened: ValuesByUnit, question: string, save: () => unknown) {
  const copy = reactive({ units: deepCopy(opened) })
  useWindow().beforeDismiss(async () => {
    if (isDeepEqual(copy.units, opened)) return true
    const choice = await showChoice(question, ['取消保存', '保存'])
    if (choice === 2) await save()
    return choice === 1
  })
  return copy
}
