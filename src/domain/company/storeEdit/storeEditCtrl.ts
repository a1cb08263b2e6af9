/*
 * Keeps the working copy of one store for an editor and carries out its actions. The address popup
 * writes back into that copy, and a save takes a trimmed draft of it through the local check, the
 * name check, a merge with the stored record and the request, in that order. `given` stays
 * untouched throughout, because the merge needs the state from which the user started. `close` is
 * called only after a successful save or deletion, so a refused draft leaves the editor open.
 */
import { reactive } from 'vue'
import { spellAddress } from '@/foundation/core/places/addressTexts'
import { keepBoth, toastShow, useSave } from '@/foundation/platform'
import { showEditAddressPopup } from '@/foundation/services/address/editAddress'
import { useUnsavedGuard } from '@/foundation/widgets'
import { NEW_STORE, problemOfStore } from '../rules/storeDraft'
import type { ComStore } from '../types'
import { askToDeleteStore } from './storeActions'
import { getStoreDetail, isStoreNameFree, saveStore } from './storeApi'

const hint = (text: string) => toastShow(text, { duration: 'short', position: 'center' })

export function useStoreEditor(
  given: Partial<ComStore>,
  close: (outcome: ComStore | 'deleted') => void,
) {
  // The defaults of `NEW_STORE` go only under a store without an id; a stored one is shown with
  // just the fields that it was given.
  const store = reactive<Partial<ComStore>>(given.id ? { ...given } : { ...NEW_STORE, ...given })
  const { saving, run } = useSave()
  useUnsavedGuard(() => store)

  async function openAddressModal() {
    const { address, provinceId, cityId, countyId, longitude, latitude, phone, storeName } = store
    const edited = await showEditAddressPopup({
      params: {
        address,
        provinceId,
        cityId,
        countyId,
        lng: longitude,
        lat: latitude,
        cellphone: phone,
        clientName: storeName,
      },
    })
    if (!edited) return
    // The popup has its own names for these four fields, so they are taken out and renamed. The
    // rest, `place`, goes into the store under the names it came with.
    const { lng, lat, cellphone, clientName, ...place } = edited
    Object.assign(store, place, {
      longitude: lng,
      latitude: lat,
      phone: cellphone,
      storeName: clientName,
    })
  }

  /** A colleague may have changed the store since it was opened. */
  async function toStore(draft: Partial<ComStore>) {
    // A new store has no stored counterpart to merge with.
    if (!draft.id) return draft
    const { comStore } = await getStoreDetail(draft.id)
    return keepBoth<Partial<ComStore>>(comStore, given, draft, [
      ['provinceId', 'cityId', 'countyId', 'address', 'longitude', 'latitude'],
    ])
  }

  const save = () =>
    run(async (ticket) => {
      const draft = { ...store, storeName: store.storeName?.trim() ?? '' }
      const problem = problemOfStore(draft)
      if (problem) return hint(problem)
      // The name may be taken by this very store, saved by an attempt whose answer was lost.
      if (!ticket.pendingKey && !(await isStoreNameFree(draft.storeName, draft.id)))
        return hint('门店已存在！')
      const record = await toStore(draft)
      const saved = await saveStore(
        { ...record, addressDetail: await spellAddress(record) },
        ticket,
      )
      toastShow('保存成功！', { duration: 'short' })
      close(saved)
    })

  async function remove(id: number) {
    // The question is asked about the store as it was opened, not with unsaved edits.
    if (await askToDeleteStore({ ...given, id })) close('deleted')
  }

  return { store, openAddressModal, saving, save, remove }
}
