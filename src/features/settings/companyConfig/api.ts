import type { CreditPeriodRule } from '@/features/clients/types'
import type { Company } from '@/foundation/core/appContext'
import { forgetCompanyConfig, getCompanyConfigFn } from '@/foundation/core/commonDataInterface'
import {
  accepted,
  diraServices,
  RequestError,
  type Envelope,
  type SaveTicket,
} from '@/foundation/core/http'
import type { ConfigItem } from '@/foundation/core/serverConfig'

const QUIET = { ignoreError: true }

/** As it is stored at this moment: another device may have changed it since the sign-in. */
export async function getStoredConfig() {
  forgetCompanyConfig()
  const { company, companyConfigList } = await getCompanyConfigFn()
  // From an empty list, a save would write every setting's usual value.
  if (!company || companyConfigList.length === 0) throw new RequestError('badReply')
  return { company, entries: companyConfigList }
}

export type StoredConfig = Awaited<ReturnType<typeof getStoredConfig>>

export function updateCompany(company: Company, ticket: SaveTicket) {
  return diraServices
    .post<Envelope<Company>>('/updateCompany.ac', company, { ...QUIET, ticket })
    .finally(forgetCompanyConfig)
}

/** Answers the list as it is stored. */
export async function saveParameters(company: Company, entries: ConfigItem[]) {
  const reply = await diraServices.postEncode<Envelope<{ companyConfigList: ConfigItem[] }>>(
    '/admin/system/companyConfig/saveCompanyConfig.ac',
    {
      company: JSON.stringify(company),
      companyConfig: JSON.stringify(entries),
    },
  )
  return accepted(reply)?.companyConfigList ?? []
}

const CREDIT_PERIOD = '/admin/inner/client/creditPeriod'

export const getGeneralRule = () =>
  diraServices.post<Envelope<CreditPeriodRule>>(
    `${CREDIT_PERIOD}/getGeneralRule.ac`,
    undefined,
    QUIET,
  )

export const saveGeneralRule = (rule: object) =>
  diraServices.post<Envelope>(`${CREDIT_PERIOD}/saveGeneralRule.ac`, rule, QUIET)

/** Whether some order is partly written off. No answer counts as no. */
export async function existDebtWholesaleOrder(): Promise<boolean> {
  const path = '/admin/inner/sale/existDebtWholesaleOrder.ac'
  const reply = await diraServices
    .post<Envelope<boolean>>(path, undefined, QUIET)
    .catch(() => undefined)
  return reply?.statusCode === 1 && Boolean(reply.object)
}
