/*
 * Turns chosen contacts into suppliers with the usual starting figures and creates them in a
 * single request under the given ticket.
 */
import type { CreateFromContacts } from '@/foundation/services/contactImport/types'
import { createSuppliers } from './api'
import { NEW_SUPPLIER } from './rules/supplierDraft'

export const suppliersFromContacts: CreateFromContacts = (contacts, ticket) =>
  createSuppliers(
    contacts.map(({ name, mobile }) => ({
      ...NEW_SUPPLIER,
      supplierName: name,
      cellphone: mobile,
    })),
    ticket,
  )
