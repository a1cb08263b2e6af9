import { setting } from '@/domain/company/settings'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { type LinePolicy, PLAIN_POLICY } from './rules/policy'

/** What the company sets for the lines of every document. A kind's policy starts from it. */
export const companyPolicy = (): LinePolicy => ({
  ...PLAIN_POLICY,
  pricePrecision: ServerConfig.pricePrecision,
  quantityPrecision: ServerConfig.quantityPrecision,
  limitNum: setting('orderLimitNum'),
})
