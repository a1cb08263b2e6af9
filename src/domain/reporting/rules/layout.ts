import type { Column } from '../report'
import type { FieldSetting } from './fieldSettings'

/** A column in the user's stored arrangement. */
export interface StoredColumn {
  value: string
  checked: boolean
}

export interface ArrangedColumn<Row> extends Column<Row> {
  checked: boolean
}

const isAvailable = ({ available }: { available?: () => boolean }) => available?.() ?? true

/**
 * The columns in the user's order, with her marks. The first stands fast. A column that her
 * arrangement does not name is left out, and with none stored all are as offered.
 */
export function arrangeColumns<Row>(
  [first, ...others]: readonly Column<Row>[],
  stored: readonly StoredColumn[] = [],
): ArrangedColumn<Row>[] {
  const usual = others.map((column) => ({ ...column, checked: column.shown ?? true }))
  const arranged = stored.flatMap(({ value, checked }) => {
    const column = usual.find(({ key }) => key === String(value))
    return column ? [{ ...column, checked }] : []
  })
  const rest = stored.length > 0 ? arranged : usual
  return first ? [{ ...first, checked: true }, ...rest] : rest
}

export const shownColumns = <Row>(columns: readonly ArrangedColumn<Row>[]) =>
  columns.filter((column) => column.checked && isAvailable(column))

/** As the window for field settings edits them. */
export const toSettings = <Row>(columns: readonly ArrangedColumn<Row>[]): FieldSetting[] =>
  columns.slice(1).map((column) => ({
    key: column.key,
    name: column.text,
    label: column.text,
    shown: column.checked,
    exported: false,
    available: isAvailable(column),
    fixed: column.fixed?.() ?? false,
    shownRequired: false,
    exportRequired: false,
    id: null,
    optimisticLockVersion: null,
  }))

/** With the first column, which other clients may not hold fast. */
export const toStored = (firstKey: string, settings: readonly FieldSetting[]): StoredColumn[] => [
  { value: firstKey, checked: true },
  ...settings.map(({ key, shown }) => ({ value: key, checked: shown })),
]
