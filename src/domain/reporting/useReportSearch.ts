/*
 * Holds what a report is asked for and derives `asked`, the single value from which queries are
 * built. The start is put together in order: view, remembered choices, period, then filters, where
 * those handed over by the opening win over remembered ones. From then on `asked` follows the
 * refs, and for a report with `remembers` later changes are written back. The field lists for bar,
 * told fields and panel are worked out from the current view and filter values, so one choice can
 * bring up or remove other fields.
 */
import { computed, shallowReactive, shallowRef, watch } from 'vue'
import { leaveLostStore } from '@/domain/company/api'
import { withOwnChanges } from '@/foundation/core/collections/records'
import {
  currentPeriod,
  type FilterField,
  type OpenPeriod,
  type PanelField,
  type SteppedPeriod,
  useFilters,
} from '@/foundation/widgets'
import { recall, remember, type Remembered } from './remembered'
import type { Asked, Opening, Report, ReportView } from './report'

const ALL_FIELDS = 'all'

/** The period with which a report opens: the one handed over, the remembered one or the usual one. */
function firstPeriod<Row extends object, Filters extends object>(
  { period }: Report<Row, Filters>,
  handedOver?: OpenPeriod | SteppedPeriod,
  remembered?: SteppedPeriod,
): OpenPeriod | SteppedPeriod {
  // A period without steps ignores the remembered one, and whatever is handed over comes first in
  // both forms.
  if (!('steps' in period)) return handedOver ?? period.usual()
  if (!handedOver) return remembered ?? currentPeriod(period.usual)
  // The kind is only a default: a bare begin and end become a "range", while a stepped period
  // brings its own kind, which the spread puts over it.
  return { kind: 'range', ...handedOver }
}

/** What a report is asked for: its view, period, filters and keyword. */
export function useReportSearch<Row extends object, Filters extends object>(
  report: Report<Row, Filters>,
  opening: Opening<Filters>,
) {
  const { views, remembers } = report
  const firstView = views.find(({ key }) => key === opening.view) ?? views[0]
  if (!firstView) throw new Error('a report needs a view')
  const view = shallowRef<ReportView<Row, Filters>>(firstView)

  const steps = 'steps' in report.period ? report.period.steps : []
  const remembered: Remembered = remembers ? recall(remembers, steps) : {}
  const period = shallowRef(firstPeriod(report, opening.period, remembered.period))

  // A report may leave gaps in its list for fields that do not apply to this draft; they are
  // dropped here.
  const fieldsOf = (draft: Filters, key: string) =>
    (report.fields?.(draft, key) ?? []).filter((field): field is FilterField<Filters> => !!field)
  const isInPanel = ({ key }: FilterField<Filters>) => !report.bar?.some((name) => name === key)
  // Only null and undefined count as not set, so a filter with the value 0 or false is still told.
  const isTold = ({ key }: FilterField<Filters>): boolean =>
    !!report.barIfSet?.some((name) => name === key && filters.values.value[name] != null)
  const filters = useFilters(report.usualFilters, (draft) =>
    fieldsOf(draft, view.value.key).filter(isInPanel),
  )
  const kept = Object.entries({ store: remembered.store, dimension: remembered.dimension })
  // A remembered store or dimension is taken up only if the bar shows that field; otherwise it
  // would narrow the rows with nothing above the list to tell so.
  const chosenBefore = kept.filter(
    ([name, value]) => value && report.bar?.some((key) => key === name),
  )
  filters.set({ ...Object.fromEntries(chosenBefore), ...opening.filters } as Partial<Filters>)

  const store = computed({
    get: () => (filters.values.value as Remembered).store,
    // The whole record is replaced rather than changed in place, so that whatever depends on
    // `filters.values` is told of it.
    set: (chosen) => (filters.values.value = { ...filters.values.value, store: chosen }),
  })
  if (remembered.store) void leaveLostStore(store)

  /** Views with the same `search` look for the same words. */
  const keywords = shallowReactive(new Map([[firstView.search, opening.keyword ?? '']]))
  const keyword = computed({
    // A view whose `search` has no entry yet starts with an empty keyword, and going back to an
    // earlier one finds its words again.
    get: () => keywords.get(view.value.search) ?? '',
    set: (typed) => keywords.set(view.value.search, typed),
  })
  const searchField = shallowRef(ALL_FIELDS)

  /** A choice that only other views offer is kept for them, but narrows nothing here. */
  function filtersInForce(): Filters {
    const values = filters.values.value
    const keysOf = (key: string) => fieldsOf(values, key).map((field) => field.key)
    const here = keysOf(view.value.key)
    // A field counts as elsewhere only if some view offers it and this one does not. A member that
    // no view offers, such as one handed over by the opening, therefore stays in force.
    const elsewhere = views.flatMap(({ key }) => keysOf(key)).filter((key) => !here.includes(key))
    const entries = Object.entries(values).filter(([key]) => !elsewhere.some((one) => one === key))
    // The usual filters lie underneath, so a member taken out above goes back to its usual value
    // instead of being absent.
    return { ...report.usualFilters(), ...Object.fromEntries(entries) }
  }

  const asked = computed<Asked<Filters>>(() => ({
    view: view.value.key,
    period: period.value,
    filters: filtersInForce(),
    keyword: keyword.value,
    searchField: searchField.value,
  }))

  if (remembers) {
    const choices = computed<Remembered>(() => {
      const { store, dimension }: Remembered = filters.values.value
      // A plain begin and end has no `kind` and is not remembered.
      return { period: 'kind' in period.value ? period.value : undefined, store, dimension }
    })
    // Unless the report keeps handed periods, the record starts from what was remembered, so a
    // period that came with the opening is not in it.
    let kept = remembers.keepsHandedPeriod
      ? { ...remembered, period: choices.value.period }
      : remembered
    // The watch does not run at once, so the choices set during opening are not written back by
    // themselves. `kept` is carried from one change to the next as the base of what is stored.
    watch(choices, (now, before) => remember(remembers, (kept = withOwnChanges(kept, before, now))))
  }
  // Called for later changes only, not for the period with which the report opens.
  if (report.periodChosen) watch(period, report.periodChosen)

  function searchFor(code: string) {
    // Back to all fields, or a field picked earlier would limit where the code is looked for.
    searchField.value = ALL_FIELDS
    keyword.value = code
  }

  const fieldsThat = (test: (field: FilterField<Filters>) => boolean) => {
    const fields: unknown[] = fieldsOf(filters.values.value, view.value.key).filter(test)
    // `FilterField` has matched each field to its member; the one bar serves every record.
    return fields as PanelField[]
  }

  return {
    view,
    period,
    filters,
    keyword,
    searchField,
    searchFor,
    asked,
    /** The fields that stand above the list. */
    barFields: computed(() => fieldsThat((field) => !isInPanel(field))),
    /** Those that stand below them because they narrow it. */
    toldFields: computed(() => fieldsThat(isTold)),
    hasPanel: computed(() => fieldsOf(filters.values.value, view.value.key).some(isInPanel)),
  }
}
