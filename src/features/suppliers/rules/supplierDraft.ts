/*
 * Supplies the starting figures of a new supplier and maps a parsed address to the fields of his
 * record.
 */
import { areaFields } from '@/foundation/core/places/areaFields'
import type { ParsedAddress } from '@/foundation/services/address/parseAddress'

/**
 * The discount is a percentage of the price, so 100 means none.
 */
export const NEW_SUPPLIER = { discount: 100, showOrder: 100 }

/** What the text does not say is emptied. */
export const fieldsOfPaste = (paste: ParsedAddress) => ({
  supplierName: paste.name,
  cellphone: paste.phone,
  address: paste.detail,
  ...areaFields([paste.provinceCode, paste.cityCode, paste.areaCode]),
})
