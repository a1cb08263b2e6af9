/*
 * Compares the clients of a period with those of the period before. `report` settles both spans,
 * and `profileOf` counts each in the same way, for the same shop and staff, so the two halves can
 * be set side by side.
 */
import type { ClientProfile, ClientProfileReport } from '@/features/reports/clientAnalysis/types'
import { divide } from '../../books/amounts'
import { type Call, endpoint } from '../../frame/area'
import { momentOf, wallClock } from '../../frame/days'
import { ok } from '../../frame/replies'
import { askedDays, askedStaff } from '../asked'
import { countClients } from './clientCounts'

const UNITS: Record<number, 'day' | 'week' | 'month' | 'year'> = {
  1: 'day',
  2: 'week',
  3: 'month',
  4: 'year',
}

/**
 * A period without consumers gives 0 for the rate and the average instead of dividing by nothing.
 * The rate is a percentage: 3 of 12 give 25.
 */
function profileOf(call: Call, days: { begin: number; end: number }): ClientProfile {
  const storeId = call.input.number('storeId')
  const counted = countClients(call, { ...days, storeId, salerIds: askedStaff(call) })
  const { consumers, reConsumers, trueAmount } = counted
  return {
    consumeClientCount: consumers,
    newClientCount: counted.newClients,
    oldClientCount: counted.earlierClients,
    rePurchaserClientCount: reConsumers,
    rePurchaserRate: consumers ? divide(100 * reConsumers, consumers) : 0,
    averagePrice: consumers ? divide(trueAmount, consumers, 2) : 0,
    saleAmount: trueAmount,
    saleNumber: counted.orderCount,
    saleQuantity: counted.quantity,
  }
}

/** The period before ends where this one begins, and is one unit long, or as long as this one. */
function report(call: Call) {
  const { begin, end = Date.now() } = askedDays(call)
  const unit = UNITS[call.input.number('periodType') ?? 0]
  // A month that begins on 1 March is compared with February from its first day, though that is
  // shorter. Without a known unit the length is mirrored: from day 10 to day 15 goes back to day
  // 5.
  const before = unit ? momentOf(wallClock(begin).subtract(1, unit)) : 2 * begin - end
  return ok<ClientProfileReport>({
    cur: profileOf(call, { begin, end }),
    prev: profileOf(call, { begin: before, end: begin }),
  })
}

export const clientProfileEndpoints = [
  endpoint('/admin/inner/report/sale/queryClientProfileReport.ac', 'clientProfileView', report),
]
