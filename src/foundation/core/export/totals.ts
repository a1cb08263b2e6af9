/*
 * Adds up the lines of totals that stand below a table. For each line the rows are first chosen by
 * type, then each totalled column is summed exactly and formatted like the column's other figures.
 * The generation decides how figures are read and how many places a total keeps.
 */
import { getDecimalPlaces, roundHalfUp, sum, toFixed } from '../numbers/exact'
import { extractFirstNumber } from '../numbers/numberTexts'
import { shownValue } from './tableCells'
import type { CellValue, CustomTotalRow, Generation, TableRow, TableSection } from './types'

/** "¥12" is 0 to the first generation, which reads only a number that begins the text. */
function figureOf(value: CellValue, generation: Generation) {
  return generation === 'first' ? parseFloat(String(value)) || 0 : extractFirstNumber(value)
}

/** The rows that a line adds, and those that it takes off. */
function rowsOf(rows: TableRow[], line: CustomTotalRow): [TableRow[], TableRow[]] {
  const { totalTypeKey: key, totalTypeValue, totalTypeValues, totalTypeValuesMethod } = line
  if (!key) return [rows, []]
  // Compared as text, so a type of 1 also matches "1".
  const ofType = (type: CellValue) => rows.filter((row) => String(row[key]) === String(type))
  // A single type goes before a pair. An incomplete pair falls back to all rows.
  if (totalTypeValue != null) return [ofType(totalTypeValue), []]
  if (!totalTypeValues || !totalTypeValuesMethod) return [rows, []]
  const [first, second] = [ofType(totalTypeValues[0]), ofType(totalTypeValues[1])]
  return totalTypeValuesMethod === 'add' ? [[...first, ...second], []] : [first, second]
}

function totalOf(rows: [TableRow[], TableRow[]], key: string, generation: Generation) {
  const [added = [], takenOff = []] = rows.map((part) =>
    part.map((row) => figureOf(row[key], generation)),
  )
  const total = sum(added).minus(sum(takenOff))
  const places = [...added, ...takenOff].reduce<number>(
    (most, figure) => Math.max(most, getDecimalPlaces(figure)),
    0,
  )
  // For 1.5 and 1.5 the second generation keeps the one place of its figures, while the first
  // drops closing zeros and gives "3".
  return generation === 'first' ? total.toFixed() : toFixed(total, places)
}

/** The lines under a table, with one value for each column. */
export function totalLines(table: TableSection, generation: Generation) {
  const { columns, datas, totalKeys = [], customTotalRows = [] } = table

  function lineOf(line: CustomTotalRow, isCustom: boolean) {
    const rows = rowsOf(datas, line)
    // The title takes the first column without a total. If every column has one, the index is -1
    // and the title is not shown.
    const titleIndex = columns.findIndex(({ key }) => !line.totalKeys.includes(key))
    const values = columns.map((column, index) => {
      if (!line.totalKeys.includes(column.key)) return index === titleIndex ? line.title : ''
      const total = totalOf(rows, column.key, generation)
      // Columns with `places` are left out here, as rounding to 2 first could spoil a finer
      // figure.
      const isRounded = isCustom && generation === 'first' && column.places === undefined
      return shownValue(isRounded ? roundHalfUp(total, 2) : total, column)
    })
    return { values, isCustom }
  }

  const hasTotals = columns.some(({ key }) => totalKeys.includes(key))
  return [
    ...(hasTotals ? [lineOf({ title: '合计', totalKeys }, false)] : []),
    ...customTotalRows.map((line) => lineOf(line, true)),
  ]
}
