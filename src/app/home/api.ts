/*
 * Sends the home screen's requests for figures, marketing rows, published documents and the user's
 * own settings. Most calls pass QUIET, so that a failure does not interrupt the user. Where a
 * reply goes through accepted, its status is judged before its content is used; the overviews skip
 * that step and take the object as it comes. Empty replies are turned into undefined or an empty
 * list, so callers need not handle null.
 */
import { markStaffStale } from '@/domain/company/staffApi'
import { AppContext, type UserConfig } from '@/foundation/core/appContext'
import { productSite, readDocument } from '@/foundation/core/commonDataInterface/remoteDocuments'
import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { getDateRange, TODAY, type FigureGroup, type Overview } from './rules/figures'
import type { ActivityIcon, CrowdRow, IndicatorRow, Instruction, MicroMallOverview } from './types'

/** Home asks for these by itself. A failure is shown in its panel or not at all, never over a sale. */
const QUIET = { ignoreError: true }

/** The overviews count whatever their `statusCode`. */
export async function getOverview(group: FigureGroup['name'], timeRangeType: number) {
  // The group's name becomes part of the path, and the range type is sent beside the dates derived
  // from it.
  const reply = await diraServices.post<Envelope<Overview | null>>(
    `/admin/inner/report/overview/${group}.ac`,
    { ...getDateRange(timeRangeType), timeRangeType },
    QUIET,
  )
  return reply.object ?? undefined
}

/**
 * Unlike getOverview, this takes no range: it always asks for today.
 */
export async function getMicroMallOverview(): Promise<MicroMallOverview | undefined> {
  const { object } = await diraServices.post<Envelope<MicroMallOverview>>(
    '/admin/inner/report/overview/microMallOverview.ac',
    getDateRange(TODAY.value),
    QUIET,
  )
  return object ?? undefined
}

/**
 * Both marketing lists share this path and envelope. A null list becomes an empty one, so callers
 * can loop at once.
 */
async function getMarketingRows<Row>(action: string, body?: object) {
  const path = `/admin/inner/client/clientMarketingCenter/${action}.ac`
  return accepted(await diraServices.post<Envelope<Row[] | null>>(path, body, QUIET)) ?? []
}

export const getFocusGroups = () => getMarketingRows<CrowdRow>('emphaticCrowds')

export const getDataIndicator = (searchType: string) =>
  getMarketingRows<IndicatorRow>('dataIndicator', { searchType })

export async function isFirstLogin(): Promise<boolean> {
  // A reply without the flag counts as not being the first login.
  const reply = await diraServices.post<{ firstLogin?: boolean }>('/admin/firstLogin.ac', {}, QUIET)
  return !!reply.firstLogin
}

/**
 * The address is given in full because this call goes to the cloud server.
 */
export const switchOnStockWarningPush = () =>
  diraServices.fullPathHttpPost(
    `${ServerConfig.cloudServer}/push/jpush/zel/updateJpushUserByResource.ac`,
    { resourceEnName: 'goodsStoredView', status: 1 },
    QUIET,
  )

export const getMainInstructionData = () =>
  readDocument<Instruction>(`${productSite()}/download/data/instructionData.json`)

export const getActivityIcon = () =>
  readDocument<ActivityIcon>(`${ServerConfig.cvoServer}/download/data/activityIconConfig.json`)

/** The shortcuts travel in the user's whole record. Answers the stored one. */
export async function saveShortcuts(mobileHomeCfg: string) {
  const path = '/admin/pubuser/saveOrUpdateUserConfig.ac'
  // The other settings are copied along, since the record is sent as a whole; only mobileHomeCfg
  // is replaced.
  const record = { ...AppContext.mainUserConfig, mobileHomeCfg }
  return accepted(await diraServices.post<Envelope<UserConfig | null>>(path, record, QUIET))
}

export async function updateCompanyInfo(
  names: { comName: string; registrantName: string },
  inviteCode: string,
): Promise<void> {
  // The invite code travels as a query parameter beside the body, and is left out entirely when it
  // is empty.
  const params = inviteCode ? { inviteCode } : undefined
  const request = diraServices.post<Envelope>('/updateCompanyInfo.ac', names, { params })
  // The staff data is marked stale whether the request succeeds or fails, as a lost reply does not
  // prove that nothing was changed. Only then is the reply judged, and a refusal thrown.
  accepted(await request.finally(markStaffStale))
}
