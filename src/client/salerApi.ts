/*
 * Fetches the staff list through the caching GET client; a reply without `optionList` gives an
 * empty array.
 */
import { diraServices, HttpActionConstant } from '@/core/http'
import type { Saler } from '@/sale/types'

/** The staff of the user's stores. */
export async function getSalers(): Promise<Saler[]> {
  const reply = await diraServices.httpCacheGet.get<{ optionList?: Saler[] }>(
    HttpActionConstant.COMPANYUSERBYCOMSTORE,
  )
  return reply.optionList ?? []
}
