/*
 * Turns a table's rows into cells with their shown text, picture, merging and special style.
 * Groups and special styles are worked out once for the table, then looked up by position while
 * the cells are built.
 */
import { parseBig, toFixed } from '../numbers/exact'
import {
  type CellValue,
  type CustomCell,
  type InfoItem,
  PICTURE_KEY,
  type Pictures,
  ROW_NUMBER_KEY,
  type TableColumn,
  type TableSection,
} from './types'

export function shownValue(value: CellValue, { places }: TableColumn): string | number {
  // Text that is no number stays as it is, even in a column with fixed places.
  if (places === undefined || !parseBig(value)) return value ?? ''
  return toFixed(value, typeof places === 'number' ? places : places(value))
}

export const infoText = ({ title, value }: InfoItem) => `${title ? `${title}：` : ''}${value ?? ''}`

/** For each row the size of the group that it begins, or 0 inside a group. */
function groupSizes({ datas, rowSpanKeys: [groupKey] = [] }: TableSection): number[] {
  const sizes = datas.map(() => 1)
  if (!groupKey) return sizes
  // Going upwards lets each row hand its count to the one above: fields A, A, A, B end as 3, 0, 0,
  // 1.
  for (let row = datas.length - 1; row > 0; row--) {
    if (datas[row]?.[groupKey] !== datas[row - 1]?.[groupKey]) continue
    sizes[row - 1] = 1 + (sizes[row] ?? 0)
    sizes[row] = 0
  }
  return sizes
}

/** The body of a table as both writers draw it. A cell under a merged one has a `rowSpan` of 0. */
export function bodyCells(table: TableSection, pictures: Pictures) {
  const sizes = groupSizes(table)
  const customCells = new Map<string, CustomCell>()
  // Reversed because a later entry in the map replaces an earlier one: of two styles for one
  // position, the first wins.
  for (const cell of [...(table.customCells ?? [])].reverse()) {
    customCells.set(cell.position.join(), cell)
  }

  return table.datas.map((row, rowIndex) =>
    table.columns.map((column, columnIndex) => {
      const value = column.key === ROW_NUMBER_KEY ? rowIndex + 1 : row[column.key]
      const isPicture = column.key === PICTURE_KEY
      return {
        value: isPicture ? '' : shownValue(value, column),
        picture: isPicture ? pictures.get(String(value)) : undefined,
        rowSpan: table.rowSpanKeys?.includes(column.key) ? (sizes[rowIndex] ?? 1) : 1,
        custom: customCells.get([rowIndex, columnIndex].join()),
      }
    }),
  )
}

export type BodyCell = ReturnType<typeof bodyCells>[number][number]
