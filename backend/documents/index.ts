import type { Area } from '../frame/area'
import { operationLogEndpoint } from './operationLog'
import { storedCountEndpoint } from './storedCounts'

/** What is asked alike of every kind of document. */
export const documentsArea: Area = {
  endpoints: [operationLogEndpoint, storedCountEndpoint],
}
