import type { Area } from '../frame/area'
import { recordEndpoints } from './records'
import { searchEndpoints } from './search'
import { seedSuppliers } from './seed'

/** The suppliers' records. What they are owed follows from the books. */
export const suppliersArea: Area = {
  seed: seedSuppliers,
  endpoints: [...recordEndpoints, ...searchEndpoints],
}
