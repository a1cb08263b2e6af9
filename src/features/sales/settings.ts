/*
 * Combines company settings with the user's rights, or with an order's payments, to answer whether
 * a sale may be dated ahead and how its total is rounded.
 */
import { getUserAccResource } from '@/foundation/core/appContext'
import { setting } from '@/domain/company/settings'
import type { CombinedPay } from '@/domain/documents/rules/payments'
import type { Rounding } from '@/domain/documents/rules/wipeZero'
import { companyRounding } from '@/domain/documents/settings'

export const maySaleDateAhead = () =>
  setting('futureDateOrdersEnabled') && getUserAccResource('changeFutureBusinessTime')

/** Less than a buyer has paid already would be owed to her. */
export function saleRounding(payments: readonly CombinedPay[]): Rounding {
  const rounding = companyRounding('sale')
  // One such payment switches rounding off; the other rounding fields stay the company's.
  return { ...rounding, isOn: rounding.isOn && !payments.some(({ mayBePrepaid }) => mayBePrepaid) }
}
