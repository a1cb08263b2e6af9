/*
 * Runs the form for a new or existing account item, leaving the shared dictionary functions to
 * save and delete. A successful save or deletion ends in `leave`; otherwise the form stays open.
 */
import { ref } from 'vue'
import { useLoad, useSave, useScreen } from '@/foundation/platform'
import { deleteEntry, saveEntry, useUnsavedGuard } from '@/foundation/widgets'
import { accountItems, getAccountItem } from './accountItems'

export function useAccountItemEdit() {
  const screen = useScreen<'eventmenu.accountItemEdit'>()
  const { id } = screen.params
  const item = ref({ ...accountItems.blank })
  let opened = accountItems.blank
  const { markSaved } = useUnsavedGuard(() => item.value)
  const { saving, run } = useSave()

  const stored = useLoad(async () => {
    if (id) {
      opened = await getAccountItem(id)
      // The form edits a copy, so `opened` still holds the loaded values when `saveEntry` receives
      // it.
      item.value = { ...opened }
    }
    markSaved()
    return { name: item.value.name }
  })

  async function leave() {
    // Must come before going back, or the guard would still see unsaved changes.
    markSaved()
    await screen.back()
  }

  const save = () =>
    run(
      async (ticket) => (await saveEntry(accountItems, item.value, { opened, ticket })) && leave(),
    )

  async function remove(itemId: number, name: string) {
    if (await deleteEntry(accountItems, { id: itemId, name })) await leave()
  }

  return { id, item, stored, saving, save, remove }
}
