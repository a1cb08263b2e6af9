import { reactive } from 'vue'
import { deepCopy, isDeepEqual } from '@/foundation/core/collections/records'
import type { ValuesByUnit } from '../../rules/unitPrices'
import { useSaveQuestion } from './useSaveQuestion'

/** A window's own copy of the prices and barcodes. Going back after a change asks `question`. */
export function useUnitValuesCopy(opened: ValuesByUnit, question: string, save: () => unknown) {
  const copy = reactive({ units: deepCopy(opened) })
  useSaveQuestion(question, () => !isDeepEqual(copy.units, opened), save)
  return copy
}
