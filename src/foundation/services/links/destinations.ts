/*
 * Leads the user to the maker's web pages and to screens of the app. Each opener builds an address
 * from the servers in `ServerConfig`, or names a screen, and leaves the opening to the link and
 * target functions. Those that follow the published configuration wait for it to load before they
 * read it. Screens that need a right are opened only after `checkRight` agrees. Two things outlast
 * a call: the picture kept in the shared `adviser`, and the device's note that Lumora was seen.
 */
import { AppContext } from '@/foundation/core/appContext'
import { commonConfigLoaded } from '@/foundation/core/commonDataInterface/publishedConfig'
import { device } from '@/foundation/core/device'
import { diraServices, StatusCode, withQuery, type Envelope } from '@/foundation/core/http'
import { remembered } from '@/foundation/core/remembered'
import { setAliLog } from '@/foundation/core/log'
import { isDevelopment, ServerConfig } from '@/foundation/core/serverConfig'
import { isInDays } from '@/foundation/core/time/periods'
import { checkRight, currentState, toastShow, whileHere } from '@/foundation/platform'
import { rightOf, type ScreenName } from '@/foundation/platform/screens'
import { adviser } from '../adviser/adviser'
import { openLink, openLinkInIframe } from './links'
import { targetOfServerLink } from './targetRules'
import { gotoAppFunc, openTarget } from './targets'

const ACTIVITY_PAGE = '/res/business/activity/mobileDailyActivities/activityPage.html'

/**
 * A function, so that the ids are read at each call and follow a change of user. Without a user
 * configuration both are 0.
 */
const whoAsks = () => ({
  userId: AppContext.mainUserConfig?.userId ?? 0,
  cid: AppContext.mainUserConfig?.cid ?? 0,
})

/** Opens a link of the maker's configuration. */
export const openServerLink = (...link: Parameters<typeof targetOfServerLink>) =>
  openTarget(targetOfServerLink(...link))

export async function goBusinessCommunity(): Promise<void> {
  // The entry is read only after this, as a configured link must win over the built-in page below.
  await commonConfigLoaded()
  const { openType, openLink: link, title } = ServerConfig.commonConfig.businessCommunity ?? {}
  if (link) {
    return openServerLink(link, openType ?? 0, title, 'eventmenu.businessCommunity')
  }
  const page = `${ServerConfig.mmsServer}/information/informationMain.ac`
  await openLink(withQuery(page, whoAsks()), true)
}

/** The picture of the code of the user's service group, if she has one. */
export async function getMyGroupCode(): Promise<string | undefined> {
  const reply = await whileHere(
    diraServices.fullPathHttpPost<Envelope<{ qrCode?: string } | null>>(
      `${ServerConfig.cloudServer}/crmf/tzGroup/zel/getMyGroupCode.ac`,
    ),
  )
  // In experience mode a code is ignored even if the server sends one. A missing or empty `qrCode`
  // also counts as none.
  const isHers = reply.statusCode === StatusCode.success && !AppContext.isExperience
  const adviserImg = (isHers && reply.object?.qrCode) || undefined
  // Without a code the picture already held by `adviser` stays as it was.
  if (adviserImg) adviser.adiverUserImg = adviserImg
  return adviserImg
}

/** The help college, which shows that code. */
export async function goHelpChart(): Promise<void> {
  // The code is fetched before the page opens because it travels in the page's address. The call
  // also updates the shared `adviser` picture.
  const query = { useWechatService: 1, ...whoAsks(), adviserImg: await getMyGroupCode() }
  await openLink(withQuery(`${ServerConfig.mmsServer}/m/help/zel/college.html`, query), true)
}

/**
 * Either part, and either time within it, may be missing or null. `isSteadyUser` then takes the
 * user as not steady.
 */
export interface SignInTimes {
  userInfo?: { createTime?: number | null } | null
  userLoginInfoVO?: { lastLoginTime?: number | null } | null
}

/** She registered more than 90 days ago, and was here within the last week. */
async function isSteadyUser(): Promise<boolean> {
  const reply = await diraServices.post<Envelope<SignInTimes | null>>(
    '/admin/pubuser/getUserLoginInfo.ac',
  )
  const registered = reply.object?.userInfo?.createTime
  const signedIn = reply.object?.userLoginInfoVO?.lastLoginTime
  if (reply.statusCode !== StatusCode.success || !registered || !signedIn) return false
  // Someone registered 120 days ago and last here 3 days ago is steady; registered 60 days ago, or
  // last here 10 days ago, she is not.
  return !isInDays(registered, Date.now(), 90) && isInDays(signedIn, Date.now(), 7)
}

/** The entries of the maker's own menu that are switched on. */
const getConfigMenuMethod = () =>
  ServerConfig.commonConfig.mainMenuConfig?.filter(({ isShow }) => isShow) ?? []

export async function openFinService(): Promise<void> {
  // Both requests run side by side, and the menu is read only once both are done.
  const [isSteady] = await whileHere(Promise.all([isSteadyUser(), commonConfigLoaded()]))
  const entry = getConfigMenuMethod().find(({ value }) => value === 'finService')
  if (!entry) return toastShow('该功能即将上线，敬请期待')
  // The flag is sent as a number: `isShowDumiao=1` for a steady user, 0 for others. It begins the
  // query itself, so the entry's `url` must come without one.
  const page = `${entry.url}?isShowDumiao=${Number(isSteady)}`
  // A text pattern replaces only the first `cvo` in the address.
  const url = isDevelopment() ? page.replace('cvo', 'cvo.dev') : page
  await (device.platform === 'ios' ? openLink(url, true) : openLinkInIframe(entry.title ?? '', url))
}

export function goToInvestmentCooperation(): Promise<void> {
  setAliLog(currentState() ?? '', 'investment_cooperation')
  const query = { dc: 1656576227714, name: 'c8233d79a2b44c2c901e4fb0f09d84db' }
  const url = withQuery(ServerConfig.activityServer + ACTIVITY_PAGE, query)
  return openLinkInIframe('Tavrel全国合伙人招募', url)
}

/** Where a company applies for scan-to-pay. */
export function openScanPayPage(): Promise<void> {
  // Without the `?? ''`, `String` would turn an unset variable into the text "undefined".
  const query = { dc: 1650420127635, name: String(import.meta.env.VITE_SCAN_PAY_PAGE ?? '') }
  return openLinkInIframe(
    '开通扫码支付',
    withQuery(ServerConfig.activityServer + ACTIVITY_PAGE, query),
  )
}

/** What the free messages after a sale are good for. */
export function openFreeSmsPage(): Promise<void> {
  const query = { dc: 1650420127635, name: 'f2b7c09a61e84d35a8c4e1d70b96f3a2' }
  const url = withQuery(ServerConfig.activityServer + ACTIVITY_PAGE, query)
  return openLinkInIframe('销售单短信提醒', url)
}

const hasSeenLumora = remembered('isShowMobileMainLumoraPage', { for: 'device', as: ['1', '0'] })

export function goTheLumoraPage(): Promise<void> {
  // This has to come before the page opens, since the current state is then no longer home. Visits
  // from other screens leave the flag alone.
  if (currentState() === 'eventmenu.main') hasSeenLumora.value = true
  const query = { dc: 1637221851531, name: String(import.meta.env.VITE_LUMORA_PAGE ?? '') }
  return openLinkInIframe('Lumora', withQuery(ServerConfig.cdnServer + ACTIVITY_PAGE, query))
}

/**
 * Only writes the log; opening the page is left to `goTheLumoraPage`.
 */
export const lumoraClickHandle = (key: string) => setAliLog(currentState() ?? '', key)

export async function goNoticeSetting(): Promise<void> {
  if (checkRight('noticeEdit')) await gotoAppFunc('eventmenu.noticeSettingList')
}

/** Answers whether the user may set notices, so that the hint which led here can go. */
export async function gotoNoticeMyStaff(): Promise<boolean> {
  // The refusal returns before anything opens, so true is answered only once `gotoAppFunc` has
  // finished.
  if (!checkRight('noticeEdit', { toast: '权限不足，请联系贵公司负责人授权!' })) return false
  await gotoAppFunc('eventmenu.noticeSettingList')
  return true
}

/** Opens a screen of the micro-shop. `place` tells the log from where. */
export async function goBrdShopPage(
  state: ScreenName,
  orderStatus: number | '' = '',
  place = '_index',
): Promise<void> {
  const isAllowed = checkRight(rightOf(state))
  // Refused attempts are logged too, with a mark of their own: for a state `s` and the default
  // place, `brd_s_index` becomes `brd_s_index_noAcc`.
  setAliLog(currentState() ?? '', `brd_${state}${place}${isAllowed ? '' : '_noAcc'}`)
  if (isAllowed) await gotoAppFunc(state, { orderStatus })
}
