import { reactive } from 'vue'
import { deleteParty } from '@/domain/ledger/deleteParty'
import { device } from '@/foundation/core/device'
import type { SaveTicket } from '@/foundation/core/http'
import { back, markStale, showAlert, toastShow, useSave, useScreen } from '@/foundation/platform'
import { pickContact } from '@/foundation/services'
import { contactDetails } from '@/foundation/services/address/contactDetails'
import { confirmPastedAddress } from '@/foundation/services/address/pasteAddress'
import { useForm, useUnsavedGuard } from '@/foundation/widgets'
import { deleteSupplier, saveSupplier } from '../api'
import { fieldsOfPaste, NEW_SUPPLIER } from '../rules/supplierDraft'
import type { SupplierVO } from '../types'

type Figures = keyof typeof NEW_SUPPLIER

export function useSupplierEditor(loaded: SupplierVO) {
  const screen = useScreen<'eventmenu.supplierEdit'>()
  const supplier = reactive<Omit<SupplierVO, Figures> & Partial<Pick<SupplierVO, Figures>>>({
    ...loaded,
  })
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

  async function write(ticket: SaveTicket) {
    const record = {
      ...supplier,
      supplierName: supplier.supplierName.trim(),
      discount: supplier.discount ?? NEW_SUPPLIER.discount,
      showOrder: supplier.showOrder ?? NEW_SUPPLIER.showOrder,
    }
    const saved = await saveSupplier(record, ticket)
    markSaved()
    toastShow('保存成功', { duration: 'short' })
    if (screen.isShown.value) await back()
    return saved
  }

  async function save() {
    const saved = form.validate() && (await run(write))
    if (saved) await screen.params.onSaved?.(saved)
  }

  async function remove(id: number) {
    if (!(await deleteParty('供应商', () => deleteSupplier(id)))) return
    markSaved()
    markStale('deletedSupplier', id)
    await showAlert('删除成功')
    await back()
  }

  return { supplier, fill, getContact, pasteAddress, saving, save, remove }
}
