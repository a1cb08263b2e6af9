/*
 * Keeps the user's column arrangement for each layout key and applies it to whichever view is
 * shown. A change of key starts a read unless that key is already kept; until the layout arrives,
 * or where a view has no key, the columns are arranged with nothing stored. Arranging replaces the
 * kept entry, and the shown columns follow by themselves.
 */
import { computed, reactive, type ShallowRef, watch } from 'vue'
import { defineWindow, whileHere } from '@/foundation/platform'
import { getColumnLayout, saveColumnLayout } from '../api'
import type { Column } from '../report'
import type { FieldSetting } from '../rules/fieldSettings'
import {
  arrangeColumns,
  shownColumns,
  type StoredColumn,
  toSettings,
  toStored,
} from '../rules/layout'

const openColumns = defineWindow(() => import('./ColumnsWindow.vue'))

interface ColumnSet<Row> {
  columns: readonly Column<Row>[]
  layoutKey?: string
}

/** The columns of the shown view, as the user has arranged them. */
export function useColumns<Row>(view: Readonly<ShallowRef<ColumnSet<Row>>>) {
  const stored = reactive<Record<string, StoredColumn[]>>({})
  const arranged = computed(() => {
    const { columns, layoutKey = '' } = view.value
    return arrangeColumns(columns, stored[layoutKey])
  })

  async function read(layoutKey?: string) {
    // An empty layout counts as read too, since `[]` is truthy.
    if (!layoutKey || stored[layoutKey]) return
    const layout = await getColumnLayout(layoutKey)
    // Two reads of one key may overlap. The entry that is there first stays, so a late reply
    // cannot undo an arrangement made meanwhile.
    stored[layoutKey] ??= layout
  }
  watch(() => view.value.layoutKey, read, { immediate: true })

  /** She changes what is stored. Where that cannot be read, she is told, and it stays as it is. */
  async function arrange() {
    const { columns, layoutKey } = view.value
    if (!layoutKey) return
    await whileHere(read(layoutKey))
    const save = (settings: FieldSetting[]) =>
      saveColumnLayout(layoutKey, toStored(columns[0]?.key ?? '', settings))
    const settings = await openColumns({ settings: toSettings(arranged.value), save })
    if (settings) stored[layoutKey] = toStored(columns[0]?.key ?? '', settings)
  }

  return { shown: computed(() => shownColumns(arranged.value)), arrange }
}
