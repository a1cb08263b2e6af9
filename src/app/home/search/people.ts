import { getClientRows } from '@/features/clients/searchApi'
import { getSuppliers } from '@/features/suppliers/api'
import { AppContext } from '@/foundation/core/appContext'
import { shownNumber } from '@/foundation/core/text/phoneNumbers'
import { go, mayOpen } from '@/foundation/platform'

export interface Person {
  id: number
  isClient: boolean
  name: string
  phone: string
}

const NOBODY = { rows: [], total: 0 }

/** One page of clients, then the same page of suppliers, as far as she may see them. */
export async function searchPeople(page: number, keyword: string) {
  const [clients, suppliers] = await Promise.all([
    mayOpen('eventmenu.clientList')
      ? getClientRows({ page, clientName: keyword, cellphone: keyword, clientNamePy: keyword })
      : NOBODY,
    mayOpen('eventmenu.supplierList') ? getSuppliers(page, { keyword }) : NOBODY,
  ])
  // Asked beyond its end, a list may answer with its last page again. The first is never beyond it.
  const rowsOf = <Row>(reply: { rows: Row[]; total: number }) =>
    page > Math.max(1, reply.total) ? [] : reply.rows
  const rows: Person[] = [
    ...rowsOf(clients).map(({ id, clientName, cellphone }) => ({
      id,
      isClient: true,
      name: clientName ?? '',
      phone: shownNumber(cellphone),
    })),
    ...rowsOf(suppliers).map(({ id, supplierName, cellphone }) => ({
      id,
      isClient: false,
      name: supplierName ?? '',
      phone: cellphone ?? '',
    })),
  ]
  return { rows, total: Math.max(clients.total, suppliers.total) }
}

export const openPerson = ({ id, isClient }: Person) =>
  go(isClient ? AppContext.clientDetailState : 'eventmenu.supplierDetail', { id })
