/*
 * Lets the user edit the journal's search fields and columns as one form and saves both together.
 * Loading copies the settings into edited, which the unsaved guard watches; saving turns both
 * lists into records for the company and leaves the screen.
 */
import { computed, reactive } from 'vue'
import { type FieldSetting, versionedRecordsOf } from '@/domain/reporting/rules/fieldSettings'
import { AppContext } from '@/foundation/core/appContext'
import {
  markStale,
  reportFailure,
  toastShow,
  useLoad,
  useSave,
  useScreen,
} from '@/foundation/platform'
import { useUnsavedGuard } from '@/foundation/widgets'
import { columnFields, SEARCH_FIELDS, UNIT_CONVERSION, useJournalFields } from './fields'

export function useJournalSettings() {
  const { back } = useScreen()
  const settings = useJournalFields()
  // The same flag is set where the journal picks its exported fields, so both treat new fields
  // alike.
  const columnKind = { ...columnFields(), newFieldsOff: true }
  const edited = reactive<Record<'search' | 'columns', FieldSetting[]>>({ search: [], columns: [] })
  const { markSaved } = useUnsavedGuard(() => edited)
  const { saving, run } = useSave()

  const load = useLoad(async () => {
    await settings.read().catch(reportFailure)
    edited.search = settings.of(SEARCH_FIELDS)
    edited.columns = settings.of(columnKind)
    // Comes after both lists are filled, or the loaded values themselves would count as unsaved
    // changes.
    markSaved()
    return true
  })

  const unitConversion = computed(() => edited.columns.find(({ key }) => key === UNIT_CONVERSION))

  const save = () =>
    run(async () => {
      const cid = AppContext.mainUserInfo?.cid
      if (cid === undefined) return
      // An answer that is lost may follow a save all the same.
      markStale('journalSettings')
      const { content } = await settings.save([
        ...versionedRecordsOf(SEARCH_FIELDS.type, edited.search, cid),
        ...versionedRecordsOf(columnKind.type, edited.columns, cid),
      ])
      toastShow(content || '保存成功', { duration: 'short' })
      // Must precede back, or the guard would still see the saved edits as unsaved.
      markSaved()
      await back()
    })

  return { load, edited, unitConversion, saving, save }
}
