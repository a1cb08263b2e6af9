import { setting } from '@/domain/company/settings'

/** The limit of every client who has none of her own. */
export function companyDebtLimit(): number | undefined {
  return setting('clientDebtLimitConfig') ? setting('clientDebtLimit') : undefined
}
