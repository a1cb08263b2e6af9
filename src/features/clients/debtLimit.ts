import { ServerConfig } from '@/foundation/core/serverConfig'

declare module '@/foundation/core/serverConfig' {
  interface CompanyConfigData {
    /** While it is set, `clientDebtLimit` holds for every client without a limit of her own. */
    clientDebtLimitConfig?: number | ''
    clientDebtLimit?: number | ''
  }
}

/** The limit of every client who has none of her own. */
export function companyDebtLimit(): number | undefined {
  const { clientDebtLimitConfig, clientDebtLimit } = ServerConfig.companyConfigData
  return clientDebtLimitConfig && clientDebtLimit !== '' ? clientDebtLimit : undefined
}
