import { getUserAccResource } from '@/foundation/core/appContext'
import { setting } from '@/domain/company/settings'
import type { OrderTotals } from '@/domain/documents/rules/totals'
import { getOrderWipeZero } from '@/domain/documents/rules/wipeZero'

export const maySaleDateAhead = () =>
  setting('futureDateOrdersEnabled') && getUserAccResource('changeFutureBusinessTime')

/** The company's automatic wipe-zero of sales and their returns, while it is on. */
export function saleAutoWipeZero() {
  if (!setting('saleAutoWipeZeroEnable')) return undefined
  const rule = {
    rule: setting('saleAutoWipeZeroRule'),
    accuracy: setting('saleAutoWipeZeroAccuracy'),
  }
  return ({ beforeWipeZero }: OrderTotals) => getOrderWipeZero(beforeWipeZero, rule)
}
