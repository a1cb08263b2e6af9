/*
 * Edits a new or existing supplier: fills the form by hand, from a contact or from a pasted
 * address, then saves or deletes. A save validates, merges the edits into the record as it now
 * stands, sends it, leaves the screen and only then hands the saved supplier to an opener that
 * waits for him.
 */
import { reactive } from 'vue'
import { deleteParty } from '@/domain/ledger/deleteParty'
import { device } from '@/foundation/core/device'
import type { SaveTicket } from '@/foundation/core/http'
import {
  keepBoth,
  markStale,
  showAlert,
  toastShow,
  useSave,
  useScreen,
} from '@/foundation/platform'
import { pickContact } from '@/foundation/services'
import { contactDetails } from '@/foundation/services/address/contactDetails'
import { confirmPastedAddress } from '@/foundation/services/address/pasteAddress'
import { useForm, useUnsavedGuard } from '@/foundation/widgets'
import { deleteSupplier, getSupplier, saveSupplier } from '../api'
import { fieldsOfPaste, NEW_SUPPLIER } from '../rules/supplierDraft'
import type { SupplierVO } from '../types'

export function useSupplierEditor(loaded: SupplierVO) {
  const screen = useScreen<'eventmenu.supplierEdit'>()
  // A copy, so that loaded keeps the values from before the edits, which write and figure compare
  // with.
  const supplier = reactive({ ...loaded })
  const form = useForm()
  const { saving, run } = useSave()
  const { markSaved } = useUnsavedGuard(() => supplier)
  const fill = (fields: Partial<SupplierVO>) => Object.assign(supplier, fields)

  async function getContact() {
    const contact = await pickContact()
    if (contact)
      fill({ handler: contact.name, ...contactDetails(contact, device.platform === 'ios') })
  }

  async function pasteAddress() {
    const pasted = await confirmPastedAddress()
    if (pasted) fill(fieldsOfPaste(pasted))
  }

  /** An emptied figure is the usual one. What the back end has not told stays as it is. */
  const figure = (record: SupplierVO, key: keyof typeof NEW_SUPPLIER) =>
    record[key] ?? (loaded[key] === undefined ? undefined : NEW_SUPPLIER[key])

  async function write(ticket: SaveTicket) {
    // For an existing supplier the present record is read first and merged with the loaded and the
    // edited one, so that changes made meanwhile are not simply overwritten. The address members
    // are named as one group, because a province from one version with a street from another would
    // make no real address.
    const changed = supplier.id
      ? await keepBoth(await getSupplier(supplier.id), loaded, supplier, [
          ['provinceId', 'cityId', 'countyId', 'address'],
        ])
      : supplier
    // If a discount of 90 was loaded and then emptied to null, 100 is sent. A typed 0 is kept,
    // since only null and undefined are replaced. If no discount was loaded and none typed, it
    // stays undefined.
    const record = {
      ...changed,
      supplierName: changed.supplierName.trim(),
      discount: figure(changed, 'discount'),
      showOrder: figure(changed, 'showOrder'),
    }
    const saved = await saveSupplier(record, ticket)
    // Must come after the save and before going back: earlier, a failed save would leave the edits
    // unguarded; later, the guard would still see them as unsaved on leaving.
    markSaved()
    toastShow('保存成功', { duration: 'short' })
    await screen.back()
    return saved
  }

  async function save() {
    const saved = form.validate() && (await run(write))
    // By now write has left this screen, so a picker that opened the editor is in front again when
    // it gets its answer. Without a valid form or a finished save, nobody is told.
    if (saved) await screen.params.onSaved?.(saved)
  }

  async function remove(id: number) {
    if (!(await deleteParty('供应商', () => deleteSupplier(id)))) return
    markSaved()
    // The id goes with the mark, so that the detail screen of this very supplier leaves for the
    // list and does not try to load him again.
    markStale('deletedSupplier', id)
    await showAlert('删除成功')
    await screen.back()
  }

  return { supplier, fill, getContact, pasteAddress, saving, save, remove }
}
