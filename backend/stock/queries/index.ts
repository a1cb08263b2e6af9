import type { Area } from '../../frame/area'
import { locationEndpoints } from './locations'
import { movementEndpoints } from './movements'
import { seedQueries } from './seed'
import { stockListEndpoints } from './stockList'

/** What is there and how it came there, worked out from the documents; and where it lies. */
export const queriesArea: Area = {
  seed: seedQueries,
  endpoints: [...stockListEndpoints, ...movementEndpoints, ...locationEndpoints],
}
