import { shallowReactive } from 'vue'
import type { Right } from './constants/rights'

export interface UserInfo {
  id: number
  cid: number
  /** The account with which the user signs in. */
  userName: string
  realName: string
  cellphone: string
  /** The user registered the company. */
  registrantFlag?: boolean
  /** Milliseconds. */
  createTime?: number
}

export interface UserConfig {
  cid: number
  userId: number
  /** The home shortcuts, joined by ",". Null until the user has chosen her own. */
  mobileHomeCfg?: string | null
}

export interface Company {
  id?: number
  comName: string
  logo?: string
  phone?: string
  address?: string
  optimisticLockVersion?: number
  /** Milliseconds. */
  createTime?: number
}

/** The displays that the company's industry settings switch. */
export interface IndustrySwitches {
  showRetailInterface: boolean
  showGoodsSn: boolean
  showPacketNumber: boolean
}

export const industryConfigDefault: Readonly<IndustrySwitches> = {
  showRetailInterface: false,
  showGoodsSn: true,
  showPacketNumber: false,
}

/** What is known of the signed-in account. All of it is dropped when the session ends. */
interface AccountContext {
  isSignedIn: boolean
  /** The gesture lock stands between the user and her screens. */
  isLocked: boolean
  isExperience: boolean
  mainUserInfo?: UserInfo
  mainUserConfig?: UserConfig
  mainCompany?: Company
  rights: ReadonlySet<string>
  /** The user chose the newer layout of the home screen. */
  isShowNewPage: boolean
  /** `RETAIL`, or any other value for wholesale. */
  industryAttributeType?: number | null
  industryId?: number | null
  industryName: string
  /** The company has yet to say what its trade is. */
  isShowIndustryRedBadge: boolean
  industryConfig: Readonly<IndustrySwitches>
  isRetailAttributeType: boolean
  /** What an order without a client calls its buyer. */
  noClientName: string
  /** The state that shows a client, by the user's choice. */
  clientDetailState: 'eventmenu.clientDetail' | 'eventmenu.newClientDetail'
  isScanPayOpen: boolean
  /** The text of the QR code through which clients pay the company. */
  scanPayQRCodeText: string
}

/** The `industryAttributeType` of a retailer, whichever screens she sells on. */
export const RETAIL = 2

/** What holds for this run of the app, whoever is signed in. @public */
export interface RunContext {
  isReadAndAgree: boolean
  /** False once the probe at the start has failed. */
  isNetworkOK: boolean
  /** The carrier can vouch for this phone's number. */
  oneClickLoginFlag: boolean
  /** One app store has the maker turn it off while it reviews the app. */
  isShowSmartSms: boolean
}

const signedOut = (): AccountContext => ({
  isSignedIn: false,
  isLocked: false,
  isExperience: false,
  mainUserInfo: undefined,
  mainUserConfig: undefined,
  mainCompany: undefined,
  rights: new Set(),
  isShowNewPage: false,
  industryAttributeType: undefined,
  industryId: undefined,
  industryName: '其他',
  isShowIndustryRedBadge: false,
  industryConfig: industryConfigDefault,
  isRetailAttributeType: false,
  noClientName: '匿名客户',
  clientDetailState: 'eventmenu.clientDetail',
  isScanPayOpen: false,
  scanPayQRCodeText: '',
})

/** Shared by all screens. Members are replaced, not changed. */
export const AppContext = shallowReactive<AccountContext & RunContext>({
  ...signedOut(),
  isReadAndAgree: false,
  isNetworkOK: true,
  oneClickLoginFlag: false,
  isShowSmartSms: true,
})

export const RIGHT_REFUSED = '权限不足，请联系贵公司负责人授权'

/** Whether the user holds a right. What names no right is open to everybody. */
export function getUserAccResource(right?: Right): boolean {
  return !right || AppContext.rights.has(right)
}

/** Where one of several rights is enough: one that the user holds, or else the first. */
export const anyRight = (...rights: Right[]): Right | undefined =>
  rights.find((right) => getUserAccResource(right)) ?? rights[0]

const sessionEndListeners: (() => void)[] = []

/** Whoever keeps something of an account in memory forgets it here. */
export function onSessionEnd(forget: () => void): void {
  sessionEndListeners.push(forget)
}

let session = Symbol()

/** Tells one sign-in from the next. The user's own record does not: it is replaced when she edits it. */
export const currentSession = () => session

/** Runs at sign-out and before every sign-in, so that nothing of one account reaches the next. */
export function endSession(): void {
  session = Symbol()
  Object.assign(AppContext, signedOut())
  for (const forget of sessionEndListeners) forget()
}
