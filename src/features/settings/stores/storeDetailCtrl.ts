/*
 * Loads one store together with its address as text, and handles editing and deleting it. A
 * deletion, through the editor or directly, leaves for the store list, while any other truthy
 * outcome of the editor reloads the store in place.
 */
import { getAddressName } from '@/foundation/core/places/addressTexts'
import { askToDeleteStore, editStore } from '@/domain/company/storeEdit/storeActions'
import { getStoreDetail } from '@/domain/company/storeEdit/storeApi'
import type { ComStore, StoredStore } from '@/domain/company/types'
import { liveStates, useLoad, useScreen } from '@/foundation/platform'

const LIST = 'eventmenu.comStoreList'

export function useStoreDetail() {
  const screen = useScreen<'eventmenu.comStoreDetailEdit'>()
  const detail = useLoad(async () => {
    const loaded = await getStoreDetail(screen.params.id)
    return { ...loaded, addressDetail: await getAddressName(loaded.comStore) }
  })
  screen.onStale(['staff', 'balances', 'storehouses'], detail.reload)

  // A list that is no longer live cannot be gone back to, so it then takes this screen's place.
  const leaveForList = () =>
    liveStates().includes(LIST) ? screen.backTo(LIST) : screen.replace(LIST)

  async function edit(record: ComStore) {
    const outcome = await editStore({ record })
    if (outcome === 'deleted') await leaveForList()
    else if (outcome) await detail.reload()
  }

  /** A refused deletion leads to the list too. */
  async function remove(store: StoredStore) {
    // Only undefined stays here; a plain truth test would also stay on false.
    if ((await askToDeleteStore(store)) !== undefined) await leaveForList()
  }

  return { detail, edit, remove }
}
