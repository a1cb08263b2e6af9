import type { Area } from '../../frame/area'
import { orderEndpoints } from './orders'
import { remarkEndpoints, remarksSchema } from './remarks'
import { seedRemarksAndSheet } from './seed'
import { sheetEndpoints, sheetPrint } from './sheets'
import { waybillCommandEndpoints } from './waybillCommands'

/** The list of express orders with their remarks, and what is printed for a parcel. */
export const expressArea: Area = {
  schema: remarksSchema,
  seed: seedRemarksAndSheet,
  prints: [sheetPrint],
  endpoints: [...orderEndpoints, ...remarkEndpoints, ...sheetEndpoints, ...waybillCommandEndpoints],
}
