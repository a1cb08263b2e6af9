/*
 * Fetches what the shop home shows beside its order figures: the unsettled amount and the
 * published banner, activity and example shops. The published documents are read through
 * unlessFailed, so a failed read gives undefined instead of an error. The amount is not, and its
 * caller has to deal with a failure.
 */
import { getDmsDocument } from '@/foundation/core/commonDataInterface'
import { diraServices, ifAccepted, unlessFailed, type Envelope } from '@/foundation/core/http'

const QUIET = { ignoreError: true }

/** What buyers have paid online and the shop has not received yet. */
export async function getUnsettledAmount(): Promise<number | undefined> {
  const reply = await diraServices.post<
    Envelope<{ wechatShopAccount: { proxyAmountNotSettled: number } }>
  >('/admin/inner/finance/cash/getWchatShopAccountInfo.ac', undefined, QUIET)
  const account = ifAccepted(reply)?.wechatShopAccount
  // Keeps two cases apart: without an account the result is undefined, while an account without an
  // amount counts as 0.
  return account ? (account.proxyAmountNotSettled ?? 0) : undefined
}

/** An entry that the maker has published. */
export interface PublishedLink {
  link?: string
  title?: string
  isInApp?: boolean
  openInApp?: boolean
}

export interface ShopCase extends PublishedLink {
  imgUrl?: string
}

export const getActivity = () =>
  unlessFailed(
    getDmsDocument<{ endTime?: string; bannerImg?: string; links?: string }>('brdMainActivity'),
  )

export const getBrdBannerData = () => unlessFailed(getDmsDocument<{ tips?: string }>('brdBanner'))

export async function getShopCases(): Promise<ShopCase[]> {
  const published = await unlessFailed(
    getDmsDocument<{ brdShopCasesLists?: ShopCase[] | null }>('common'),
  )
  // A failed read, a missing list and a null list all end as an empty array, so callers can loop
  // over it directly.
  return published?.brdShopCasesLists ?? []
}
