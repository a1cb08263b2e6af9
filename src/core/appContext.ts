import { shallowReactive } from 'vue'

export interface UserInfo {
  cid: number
  userId: number
  userName: string
  name: string
}

export interface UserConfig {
  cid: number
  userId: number
}

export interface Company {
  id: number
  name: string
}

/** What is known of the signed-in account. All of it is dropped when the session ends. */
export interface AccountContext {
  isSignedIn: boolean
  /** The gesture lock stands between the user and her screens. */
  isLocked: boolean
  isExperience: boolean
  mainUserInfo?: UserInfo
  mainUserConfig?: UserConfig
  mainCompany?: Company
  rights: ReadonlySet<string>
}

/** What holds for this run of the app, whoever is signed in. */
export interface RunContext {
  isReadAndAgree: boolean
}

const signedOut = (): AccountContext => ({
  isSignedIn: false,
  isLocked: false,
  isExperience: false,
  mainUserInfo: undefined,
  mainUserConfig: undefined,
  mainCompany: undefined,
  rights: new Set(),
})

/** Shared by all screens. Members are replaced, not changed. */
export const AppContext = shallowReactive<AccountContext & RunContext>({
  ...signedOut(),
  isReadAndAgree: false,
})

export const RIGHT_REFUSED = '权限不足，请联系贵公司负责人授权'

/** Whether the user holds a right. What names no right is open to everybody. */
export function getUserAccResource(right?: string): boolean {
  return !right || AppContext.rights.has(right)
}

const sessionEndListeners: (() => void)[] = []

/** Whoever keeps something of an account in memory forgets it here. */
export function onSessionEnd(forget: () => void): void {
  sessionEndListeners.push(forget)
}

/** Runs at sign-out and before every sign-in, so that nothing of one account reaches the next. */
export function endSession(): void {
  Object.assign(AppContext, signedOut())
  for (const forget of sessionEndListeners) forget()
}
