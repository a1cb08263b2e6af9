import { diraServices, HttpActionConstant } from '@/foundation/core/http'
import type { Saler } from './types'

/** The staff of the user's stores; with `isSearchParam`, those by whom she may search. */
export async function getSalers({ isSearchParam = false } = {}): Promise<Saler[]> {
  const reply = await diraServices.httpCacheGet.get<{ optionList?: Saler[] }>(
    isSearchParam
      ? HttpActionConstant.COMPANYUSERBYPARAM
      : HttpActionConstant.COMPANYUSERBYCOMSTORE,
  )
  return reply.optionList ?? []
}
