/*
 * Stores a report's period, store and dimension for each user, and checks them again when they are
 * read. `periodOnly` chooses between two stored shapes: a bare date control, or a record of three
 * parts. Writing and reading must therefore agree on that flag and on the member names.
 */
import { isRecord } from '@/foundation/core/keyValueStore'
import { remembered } from '@/foundation/core/remembered'
import type { Remembering } from './report'
import { currentPeriod, type StepKind, type SteppedPeriod } from '@/foundation/widgets'

/** The choices of a table report that outlive its screen, by the names that devices hold already. */
export interface Remembered {
  period?: SteppedPeriod
  store?: { val: number; text: string }
  /** By goods or by SKU. */
  dimension?: string
}

const choicesOf = (name: string) => remembered(`${name}_`, { for: 'user', as: isRecord })

function readPeriod(stored: unknown, steps: readonly StepKind[]): SteppedPeriod | undefined {
  if (!isRecord(stored)) return undefined
  // A kind outside `steps` counts as no period, even where dates are stored with it.
  const kind = steps.find((step) => step === stored.selectValue)
  if (!kind) return undefined
  // Dates are kept only by a report that opens on them again.
  const { modelValue } = isRecord(stored.dateControl) ? stored.dateControl : {}
  const [begin, end] = Array.isArray(modelValue) ? modelValue.map((time) => Date.parse(time)) : []
  // Missing dates are undefined and unreadable ones NaN, so in both cases the current period of
  // the same kind steps in.
  return begin && end ? { kind, begin, end } : currentPeriod(kind)
}

export function recall({ name, periodOnly }: Remembering, steps: readonly StepKind[]): Remembered {
  const stored = choicesOf(name).value ?? {}
  if (periodOnly) {
    // The bare shape calls its kind `type`; it is recast here so that one reader serves both
    // shapes.
    return { period: readPeriod({ selectValue: stored.type, dateControl: stored }, steps) }
  }
  const { selectStoreInfo: store, dimensionInfo: dimension } = stored
  // `remember` writes '' for no store, so '' must not become store 0 through `Number`. A stored 0
  // does count as a store.
  const hasStore = isRecord(store) && store.storeId !== '' && store.storeId != null
  return {
    period: readPeriod(stored.selectPeriodInfo, steps),
    store: hasStore
      ? { val: Number(store.storeId), text: String(store.storeName ?? '') }
      : undefined,
    dimension: isRecord(dimension) ? String(dimension.selectDimensionValue ?? '') : undefined,
  }
}

export function remember(
  { name, dates, periodOnly }: Remembering,
  { period, store, dimension }: Remembered,
) {
  const modelValue = period && [new Date(period.begin), new Date(period.end)]
  const dateControl = { type: period?.kind, modelValue }
  // Here the dates go in only with `dates`; the bare shape carries them either way.
  const all = {
    dimensionInfo: { selectDimensionValue: dimension ?? '' },
    selectPeriodInfo: { selectValue: period?.kind, ...(dates && { dateControl }) },
    selectStoreInfo: { storeId: store?.val ?? '', storeName: store?.text ?? '' },
  }
  choicesOf(name).value = periodOnly ? dateControl : all
}
