import type { RowKey } from '@/foundation/widgets'
import type { LabelGoods, LabelPrintObj } from '../types'

/** Which rows get labels, and how many. A row can have copies without being chosen. */
export interface LabelChoice {
  /** In the order in which they were chosen. */
  selectedItems: LabelGoods[]
  copies: Map<RowKey, number>
}

type CopyRule = Pick<LabelPrintObj, 'times' | 'printAsCurrentNum'>

export const noChoice = (): LabelChoice => ({ selectedItems: [], copies: new Map() })

/** A started unit needs a label too. 0 for a row without stock, where copies follow stock. */
export const usualCopies = ({ currentNumber = 0 }: LabelGoods, rule: CopyRule) =>
  rule.printAsCurrentNum ? Math.max(0, Math.ceil(currentNumber)) : (rule.times ?? 1)

export const isChosen = ({ selectedItems }: LabelChoice, row: LabelGoods) =>
  selectedItems.some(({ id }) => id === row.id)

export function withCopies(choice: LabelChoice, row: LabelGoods, count: number): LabelChoice {
  return {
    selectedItems: isChosen(choice, row) ? choice.selectedItems : [...choice.selectedItems, row],
    copies: new Map(choice.copies).set(row.id, count),
  }
}

export function without(choice: LabelChoice, row: LabelGoods): LabelChoice {
  return {
    selectedItems: choice.selectedItems.filter(({ id }) => id !== row.id),
    copies: new Map([...choice.copies].filter(([id]) => id !== row.id)),
  }
}

/** Adds those of the rows that have a barcode and get at least one label. */
export function withRows(choice: LabelChoice, rows: readonly LabelGoods[], rule: CopyRule) {
  const copies = new Map(choice.copies)
  const chosen = new Map(choice.selectedItems.map((row) => [row.id, row]))
  for (const row of rows) {
    const count = copies.get(row.id) ?? usualCopies(row, rule)
    if (!row.barCode || count === 0) continue
    copies.set(row.id, count)
    chosen.set(row.id, row)
  }
  return { selectedItems: [...chosen.values()], copies }
}

/** The chosen rows take their copies from the settings again. */
export function rebuilt({ selectedItems, copies }: LabelChoice, rule: CopyRule): LabelChoice {
  const chosen = new Set(selectedItems.map(({ id }) => id))
  const others = new Map([...copies].filter(([id]) => !chosen.has(id)))
  return withRows({ selectedItems: [], copies: others }, selectedItems, rule)
}
