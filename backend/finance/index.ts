/*
 * Gathers the money flow, charges, pushed payments, proxy account and quick receipts into one
 * area, which the backend can take as a whole.
 */
import { joinAreas } from '../frame/area'
import { chargeEndpoints } from './charges'
import { flowEndpoints } from './flow'
import { proxyAccountArea } from './proxyAccount'
import { quickReceiptsArea } from './quickReceipts'
import { seedFlow } from './seedFlow'
import { payingCustomer } from './paymentPush'

export const financeArea = joinAreas(
  {
    seed: seedFlow,
    endpoints: [...flowEndpoints, ...chargeEndpoints],
    outside: [payingCustomer],
  },
  proxyAccountArea,
  quickReceiptsArea,
)
