/*
 * Edits a staff record in place: the member's store through a picker, and her rights over other
 * stores. The record passed in is shared with the caller, and nothing here saves it. The name
 * shown comes from the last pick while its id matches the record, and otherwise from a lookup for
 * the store that the record arrived with.
 */
import { computed, shallowRef, watch } from 'vue'
import { findStoreName } from '@/domain/company/api'
import { pickComStore } from '@/domain/company/pickers/stores'
import type { ComStoreOption } from '@/domain/company/types'
import { unlessFailed } from '@/foundation/core/http'
import { showAlert, toastShow, useLoad } from '@/foundation/platform'
import type { StaffRecord } from './api'

/** A member's store, and how far she reaches beyond it. */
export function useStoreScope(record: StaffRecord) {
  // These two are changed inside, so one reference is enough. `storeUser` is replaced whole, and
  // so has to be read through `record`.
  const { storeUserConfig: documents, viewOtherStorehouse: stock } = record
  const storedId = record.storeUser.storeId
  const storedName = useLoad(async () => storedId && unlessFailed(findStoreName(storedId)))
  const chosen = shallowRef<ComStoreOption>()
  const storeName = computed(() => {
    const { storeId } = record.storeUser
    if (storeId === '') return ''
    const isChosen = storeId === chosen.value?.val
    return (isChosen ? chosen.value?.text : storedName.data.value) || '—'
  })
  const clearStore = () => (record.storeUser = { storeId: '' })

  async function chooseStore() {
    const { storeId } = record.storeUser
    const store = await pickComStore({
      selectedId: storeId === '' ? 0 : storeId,
      ofCompany: true,
      noneText: '不分配门店',
      onSelectedDeleted: clearStore,
    })
    if (!store) return
    chosen.value = store
    // Picking the store that is already set takes it away, unless the picker has just saved it.
    if (!store.val || (store.val === storeId && !store.isJustSaved)) clearStore()
    else record.storeUser = { storeId: store.val }
  }

  // Runs at setup too, so a record that arrives with the editing right gets both viewing rights.
  watch(
    () => documents.editOtherComStore,
    (mayEdit) => {
      if (!mayEdit) return
      documents.viewOtherComStore = stock.auth = true
      toastShow('允许编辑其他门店单据则默认可以查看其他门店库存')
    },
    { immediate: true },
  )

  function setStockScope(isOn = false) {
    if (isOn || !documents.editOtherComStore) stock.auth = isOn
    else void showAlert('如需取消查看其他门店库存，请先取消勾选编辑其他门店单据权限')
  }

  return { storeName, chooseStore, setStockScope }
}
