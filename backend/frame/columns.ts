/*
 * Derives a table's SQL text, row type, request shape and default values from one record of column
 * definitions. Whether a definition starts with `TEXT` decides between text and number, in the
 * types and at run time alike, so the two must change together.
 */
import type { Plain } from './shapes'

/** The columns of a table that a save writes, with their definitions. */
type Columns = Record<string, `${'TEXT' | 'INTEGER' | 'REAL'}${string}`>

export const TEXT = "TEXT NOT NULL DEFAULT ''"

/**
 * `INTEGER` alone gives `number | null`, and `INTEGER NOT NULL DEFAULT 0` gives `number`. Text is
 * tested first, so it is a string even without NOT NULL.
 */
type ValueOf<Definition> = Definition extends `TEXT${string}`
  ? string
  : Definition extends `${string}NOT NULL${string}`
    ? number
    : number | null

export type RowOf<Of extends Columns> = { -readonly [Name in keyof Of]: ValueOf<Of[Name]> }

type TextsOf<Of> = {
  -readonly [Name in keyof Of as Of[Name] extends `TEXT${string}` ? Name : never]: string
}

const isText = ([, definition]: [string, string]) => definition.startsWith('TEXT')

/**
 * The last line ends in a comma too, so in a CREATE TABLE something must follow this text.
 */
export const definitionsOf = (columns: Columns) =>
  Object.entries(columns)
    .map(([name, definition]) => `${name} ${definition},`)
    .join('\n    ')

export const shapeOf = <Of extends Columns>(columns: Of) =>
  Object.fromEntries(
    Object.entries(columns).map((column) => [column[0], isText(column) ? 'text' : 'number']),
  ) as Record<keyof Of, Plain>

export const trimmed = (text: unknown) => String(text ?? '').trim()

/** The texts as they are stored. */
export const textsOf = <Of extends Columns>(columns: Of, sent: object) =>
  Object.fromEntries(
    Object.entries(columns)
      .filter(isText)
      .map(([name]) => [name, trimmed((sent as Record<string, unknown>)[name])]),
  ) as TextsOf<Of>

/**
 * For `REAL NOT NULL DEFAULT 1.5` the split leaves `1.5`, which is parsed to a number; without a
 * DEFAULT the result is null.
 */
const defaultOf = (column: [string, string]) => {
  const [, usual] = column[1].split('DEFAULT ')
  return usual === undefined ? null : isText(column) ? '' : Number.parseFloat(usual)
}

/** The row with the table's own defaults for what is left out. */
export const rowOf = <Of extends Columns>(columns: Of, given: Partial<RowOf<Of>>) =>
  Object.fromEntries(
    Object.entries(columns).map((column) => [
      column[0],
      given[column[0] as keyof Of] ?? defaultOf(column),
    ]),
  ) as RowOf<Of>
