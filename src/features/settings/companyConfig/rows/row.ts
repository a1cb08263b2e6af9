/*
 * Describes the rows that the page draws and offers makers that tie a row to one key of `edited`.
 * A row carries the value read when it was built and a `set` that writes to `edited`, so a change
 * shows once the rows are built again. `kind` decides which further fields a row has, and the key
 * types keep a maker from taking a setting of the wrong type.
 */
import type { Option } from '@/foundation/widgets'
import type { Parameters } from '../parameters'
import type { GeneralRule } from '../useGeneralRule'

/** What the rows are made from. */
export interface Page {
  edited: Parameters
  generalRule: GeneralRule
  accounts: { id: number; name: string }[]
  accountItems: { id: number; name: string }[]
}

interface Texts {
  label: string
  /** Stands below the row. */
  note?: string
  /** Shown by the question mark. */
  tip?: string
  /** The key of the help document that the question mark opens. */
  helpKey?: string
}

/**
 * `set` may return anything, so a handler can hand back a promise.
 */
interface Bound<Value> {
  value: Value
  set(value: Value): unknown
}

export type Choice = string | number | undefined

type NumberLook = { placeholder: string; places?: number; negative?: boolean }

export type Row = Texts &
  (
    | ({ kind: 'switch' | 'fastPayment' } & Bound<boolean>)
    | ({ kind: 'choice'; options: readonly Option<Choice>[] } & Bound<Choice>)
    | ({ kind: 'text'; placeholder: string } & Bound<string | null | undefined>)
    | ({ kind: 'number' } & NumberLook & Bound<number | null | undefined>)
    | { kind: 'link'; text?: string; placeholder?: string; open(): unknown }
    | { kind: 'fact'; text: string }
    | ({ kind: 'startPicture' } & Bound<string>)
  )

/**
 * Narrower than `Row`, so callers can spread the result of `choice` and override its `value`.
 */
type ChoiceRow = Extract<Row, { kind: 'choice' }>

/** A row whose condition does not hold is `false`. */
export type Rows = (Row | false)[]

/**
 * Keys whose type does not fit become never and drop out of the union: `KeyOf<boolean>` holds
 * `goodsBatchEnable` but not `pricePrecision`.
 */
type KeyOf<Value> = {
  [Key in keyof Parameters]: Parameters[Key] extends Value ? Key : never
}[keyof Parameters]
type More = Omit<Texts, 'label'>

/** Makers of the rows that edit one setting as it is. */
export function rowsOf(edited: Parameters) {
  const bind = <Key extends keyof Parameters>(key: Key): Bound<Parameters[Key]> => ({
    value: edited[key],
    set: (value) => (edited[key] = value),
  })

  return {
    bind,

    /** `after` hears the new value once the switch shows it. */
    toggle(
      key: KeyOf<boolean>,
      label: string,
      { after, ...more }: More & { after?(isOn: boolean): unknown } = {},
    ): Row {
      // Writes first, so `after` can still overrule the value, as the batch switch does. Its
      // result is passed on, which lets a caller await the dialogs.
      function set(isOn: boolean) {
        edited[key] = isOn
        return after?.(isOn)
      }
      return { kind: 'switch', label, ...more, value: edited[key], set }
    },

    choice<Key extends KeyOf<Choice>>(
      key: Key,
      label: string,
      options: readonly Option<Parameters[Key]>[],
      more: More = {},
    ): ChoiceRow {
      return { kind: 'choice', label, options, ...more, ...bind(key) }
    },

    text: (key: KeyOf<string>, label: string, placeholder: string): Row => ({
      kind: 'text',
      label,
      placeholder,
      ...bind(key),
    }),

    number: (key: KeyOf<number | undefined>, label: string, more: More & NumberLook): Row => ({
      kind: 'number',
      label,
      ...more,
      ...bind(key),
    }),
  }
}

/**
 * `const` keeps the values as literals, so 'mwa' is not widened to string. Callers whose setting
 * is plain text ask for `options<string>` instead.
 */
export const options = <const Value>(...pairs: [Value, string][]): Option<Value>[] =>
  pairs.map(([value, text]) => ({ value, text }))

/**
 * Includes both ends: (1, 89, '天') gives 89 options, 1天 to 89天. A `last` below `first` gives none.
 */
export const numbersFrom = (first: number, last: number, unit: string): Option<number>[] =>
  Array.from({ length: last - first + 1 }, (_, step) => ({
    value: first + step,
    text: `${first + step}${unit}`,
  }))
