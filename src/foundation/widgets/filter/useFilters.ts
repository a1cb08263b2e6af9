import { computed, readonly, ref, shallowRef } from 'vue'
import { defineWindow } from '@/foundation/platform'
import { withoutGaps, type WithGaps } from '../display/details'
import type { FilterField, PanelField, PanelValues } from './filterField'

const openPanel = defineWindow(() => import('./FilterWindow.vue'))

/** The ways of saying "no filter" all read alike. */
function comparable(value: unknown): string {
  const text = JSON.stringify(value) ?? ''
  return ['null', '""', '[]', '{}'].includes(text) ? '' : text
}

/**
 * The filters of a list, with the panel that edits them. `values` is replaced when the user
 * confirms, and with `keepsEdits` also when she closes the panel. `describe`
 * is given what is being edited, so that fields can depend on each other.
 */
export function useFilters<Filters extends object>(
  defaults: () => Filters,
  describe: (draft: Filters) => WithGaps<FilterField<Filters>>,
  { keepsEdits = false } = {},
) {
  const values = shallowRef(defaults())

  /** How many fields of the panel differ from their defaults. */
  const count = computed(() => {
    const usual = defaults()
    const differs = (key: keyof Filters) => comparable(values.value[key]) !== comparable(usual[key])
    const fields = withoutGaps(describe(values.value))
    return fields.filter(({ key, uncounted }) => !uncounted && differs(key)).length
  })

  /** The user has tapped "重置" since the panel was opened last. */
  const wasReset = ref(false)

  /** Tells whether the user confirmed. */
  async function open(): Promise<boolean> {
    wasReset.value = false
    let draft: PanelValues | undefined
    // `FilterField` has matched each field to its member; the one panel serves every record.
    const edited = await openPanel({
      values: values.value as PanelValues,
      defaults: defaults() as PanelValues,
      describe: (shown) => withoutGaps(describe(shown as Filters)) as unknown[] as PanelField[],
      onEdit: (changed) => (draft = changed),
      onReset: () => (wasReset.value = true),
    })
    const kept = edited ?? (keepsEdits && draft)
    if (kept) values.value = kept as Filters
    return !!edited
  }

  return {
    values,
    count,
    wasReset: readonly(wasReset),
    open,
    set: (change: Partial<Filters>) => void (values.value = { ...values.value, ...change }),
    reset: () => void (values.value = defaults()),
  }
}
