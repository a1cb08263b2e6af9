import { getUserAccResource } from '@/foundation/core/appContext'
import { setting } from '@/domain/company/settings'
import type { OrderTotals } from '@/domain/documents/rules/totals'
import { getOrderWipeZero } from '@/domain/documents/rules/wipeZero'

export const maySaleDateAhead = () =>
  setting('futureDateOrdersEnabled') && getUserAccResource('changeFutureBusinessTime')

/** How the company rounds sales and their returns, also while it is not done by itself. */
export function saleWipeZero() {
  const rule = {
    rule: setting('saleAutoWipeZeroRule'),
    accuracy: setting('saleAutoWipeZeroAccuracy'),
  }
  return ({ beforeWipeZero }: OrderTotals) => getOrderWipeZero(beforeWipeZero, rule)
}

export const saleAutoWipeZero = () =>
  setting('saleAutoWipeZeroEnable') ? saleWipeZero() : undefined
