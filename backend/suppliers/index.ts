import { joinAreas } from '../frame/area'
import { chainArea } from './chain'
import { ledgerEndpoints } from './ledger'
import { recordEndpoints } from './records'
import { searchEndpoints } from './search'
import { seedSuppliers } from './seed'

/** The suppliers' records. What they are owed follows from the books. */
export const suppliersArea = joinAreas(chainArea, {
  seed: seedSuppliers,
  endpoints: [...recordEndpoints, ...searchEndpoints, ...ledgerEndpoints],
})
