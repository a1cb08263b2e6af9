import { joinAreas } from '../frame/area'
import { onlinePaymentArea } from './onlinePayment'
import { operationLogEndpoint } from './operationLog'
import { sharedPagesArea } from './sharedPages'
import { storedCountEndpoint } from './storedCounts'

/** What is asked alike of every kind of document. */
export const documentsArea = joinAreas(
  { endpoints: [operationLogEndpoint, storedCountEndpoint] },
  onlinePaymentArea,
  sharedPagesArea,
)
