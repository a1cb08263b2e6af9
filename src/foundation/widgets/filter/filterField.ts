import type { Option } from '../chooser/option'
import type { OpenPeriod, Period, PeriodRules } from '../period/period'

export interface NumberRange {
  min?: number
  max?: number
}

interface PeriodField extends PeriodRules {
  kind: 'period'
  /** The period alone can be taken back to this one. */
  resetTo?: Period
}

interface TextField {
  kind: 'text'
  placeholder?: string
  scan?: () => Promise<string | undefined>
  /** Tells why the typed text will not do, if so. */
  check?: (typed: string) => string | undefined
}

interface RangeField {
  kind: 'range'
  places?: number
  negative?: boolean
  /** Tells that the first number is above the second, in place of the usual words. */
  problem?: string
}

type When<Value, Needed, Field> = NonNullable<Value> extends Needed ? Field : never
type Element<Value> = NonNullable<Value> extends readonly (infer Item)[] ? Item : never

/** The kinds of field that can edit a value of this type. */
type FieldKind<Value> =
  /** One of a few values. A second tap on the chosen one takes the filter back. */
  | { kind: 'chips'; options: readonly Option<Value>[] }
  /** A row that opens a chooser. */
  | {
      kind: 'picker'
      /** `clear` is for a chooser in which the chosen record can be deleted. */
      pick: (current: Value, clear: () => void) => Promise<Value | undefined>
      text: (value: NonNullable<Value>) => string
      /** What a button says while nothing is chosen, in place of "全部" and the label. */
      unset?: string
      scan?: () => Promise<Value | undefined>
    }
  | When<
      Value,
      readonly unknown[],
      { kind: 'multiChips'; options: readonly Option<Element<Value>>[] }
    >
  | When<Value, string, TextField>
  | When<Value, boolean, { kind: 'switch' }>
  | When<Value, NumberRange, RangeField>
  | When<Value, OpenPeriod, PeriodField>

/** One field of a filter panel, which edits the member `key` of the filters. */
export type FilterField<Filters> = {
  [Key in keyof Filters]-?: FieldKind<Filters[Key]> & {
    key: Key
    label: string
    /** Filters that cannot hold together with this one, and are taken back when it is set. */
    excludes?: readonly (keyof Filters)[]
    /** It is no narrowing that the filter button need tell of, such as the order of the rows. */
    uncounted?: boolean
  }
}[keyof Filters]

/** The panel's view of a field: it knows each kind's value, but not the screen's record. */
export type PanelField = { key: string; label: string; excludes?: readonly string[] } & (
  | { kind: 'chips' | 'multiChips'; options: readonly Option<unknown>[] }
  | {
      kind: 'picker'
      pick: (current: unknown, clear: () => void) => Promise<unknown>
      text: (value: unknown) => string
      unset?: string
      scan?: () => Promise<unknown>
    }
  | TextField
  | { kind: 'switch' }
  | RangeField
  | PeriodField
)

/** The value of a period field. */
export const asPeriod = (value: unknown) => (value ?? undefined) as OpenPeriod | undefined

export type PanelValues = Record<string, unknown>
