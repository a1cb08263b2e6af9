/*
 * Loads one supplier with his address written out, lets his opening debt be edited and keeps the
 * screen in step with changes made elsewhere. The record is loaded again when suppliers or
 * balances are marked stale, but a mark with this supplier's own id means that he was deleted, and
 * the screen gives way to the list.
 */
import { editOpeningDebt } from '@/domain/ledger/pickers/openingDebt'
import { cityOnce } from '@/foundation/core/places/addressTexts'
import { areaIdsOf } from '@/foundation/core/places/areaFields'
import { getAreaByCode } from '@/foundation/core/places/areas'
import { toastShow, useLoad, useScreen } from '@/foundation/platform'
import { getSupplier, saveSupplier } from '../api'
import { partyOf, SUPPLIER } from '../partyKind'
import type { Supplier } from '../types'

const LIST = 'eventmenu.supplierList'

async function getSupplierWithAddress(id: number) {
  const supplier = await getSupplier(id)
  // The street is worth showing also when the table of areas cannot be fetched.
  const area = await getAreaByCode(areaIdsOf(supplier)).catch(() => [])
  // With no areas and no street this is an empty text, not undefined.
  return { ...supplier, fullAddress: cityOnce(area.join('')) + (supplier.address ?? '') }
}

/** The save sends the whole record, so it is read anew first. */
const editDebt = (supplier: Supplier) =>
  editOpeningDebt(SUPPLIER, partyOf(supplier), {
    async save(debt, ticket) {
      await saveSupplier(await getSupplier(supplier.id), ticket, debt)
      toastShow('编辑成功', { duration: 'short' })
      return true
    },
  })

export function useSupplierDetail() {
  const screen = useScreen<'eventmenu.supplierDetail'>()
  const { id } = screen.params
  const record = useLoad(() => getSupplierWithAddress(id))

  screen.onStale(['suppliers', 'balances', 'deletedSupplier'], async (marks) => {
    // A deleted supplier is not read again. If the list is not among the screens behind, it takes
    // the place of this one.
    if (!marks.includes(id)) await record.reload()
    else if (!(await screen.backTo(LIST))) await screen.replace(LIST)
  })

  return { id, record, editDebt }
}
