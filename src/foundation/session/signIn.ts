import { AppContext, endSession } from '@/foundation/core/appContext'
import { getUserConfig, hasNewPrecisions } from '@/foundation/core/commonDataInterface'
import { device } from '@/foundation/core/device'
import { RequestError, isRefused, unlessFailed } from '@/foundation/core/http'
import { getFinalPassword } from '@/foundation/core/password'
import { selectServer } from '@/foundation/core/serverConfig'
import { restart, type ScreenParams } from '@/foundation/platform'
import { getDeviceInfo, getDPI } from '@/foundation/plugins/deviceFacts'
import { configurationLoaded } from './afterLogin'
import { postExperienceLogin, postLogin, postNewPassword } from './api'
import { userAccResource } from './rights'
import { storageService } from './storageService'
import type { LoginRequest, LoginResult } from './types'
import { dropOrdersOfPreviousUser } from './unsavedOrders'

function describeAndroid(): LoginRequest['deviceInfo'] {
  if (device.platform !== 'android') return undefined
  const [width, height, dpi] = getDPI()
  return { width, height, dpi, device: getDeviceInfo() || 'mobile' }
}

/** The form in which requests carry a password. */
export async function finalFormOf(digest: string): Promise<string> {
  const final = await getFinalPassword(digest)
  if (final.status === 0) throw new RequestError('failed', { message: final.message })
  return final.password
}

/** Every way into a real account starts clean: nothing of the last one is left. */
async function startSession(digest: string, send: (password: string) => Promise<LoginResult>) {
  endSession()
  selectServer('webServer')
  const login = await send(await finalFormOf(digest))
  dropOrdersOfPreviousUser(login.userConfigVO)
  return login
}

const sendLogin = (userName: string) => (password: string) =>
  postLogin({ userName, password, deviceInfo: describeAndroid() })

const logIn = (userName: string, digest: string) => startSession(digest, sendLogin(userName))

function remember(userName: string, digest: string) {
  storageService.setAccount(userName)
  return storageService.setPassword(digest)
}

/** Home needs the rights, but does not wait for the configuration. */
async function enterHome(login: LoginResult, params: ScreenParams['eventmenu.main']) {
  AppContext.mainUserInfo = login.userVO
  AppContext.mainUserConfig = login.userConfigVO
  const neededByHome = Promise.all([
    userAccResource(),
    // Which layout she prefers must not keep her out.
    unlessFailed(getUserConfig('isShowNewHomePage', { ignoreError: true })),
  ])
  // After a failure it is asked for again by the first screen that needs it.
  configurationLoaded().catch(() => undefined)
  try {
    const [, layout] = await neededByHome
    AppContext.isShowNewPage = layout === '1'
    AppContext.isSignedIn = true
    await restart('eventmenu.main', params)
  } catch (error) {
    endSession()
    selectServer('webServer')
    throw error
  }
}

/** Signs in by hand, and remembers the account for the next start. */
export async function logining(userName: string, digest: string): Promise<void> {
  const login = await logIn(userName, digest).catch(async (error: unknown) => {
    if (isRefused(error)) await storageService.setPassword('')
    throw error
  })
  await remember(userName, digest)
  await enterHome(login, { firstLogin: login.firstLogin })
}

/** The first sign-in of a new company. `setUp` has its session, and ends before its settings load. */
export async function logInAsRegistered(
  userName: string,
  digest: string,
  setUp: () => Promise<void>,
): Promise<void> {
  const login = await logIn(userName, digest)
  await remember(userName, digest)
  await setUp()
  await enterHome(login, { firstLogin: true, isFromRegister: true })
}

/**
 * For one verified number: gives its account a new password, and signs in to it. The verification
 * counts once, so when only the sign-in has failed, the same password tries that again.
 */
export function passwordReset() {
  let taken: { account: string; digest: string } | undefined

  return async function resetPassword(digest: string): Promise<void> {
    if (taken?.digest === digest) return logining(taken.account, digest)
    const login = await startSession(digest, postNewPassword)
    taken = { account: login.userVO.cellphone, digest }
    await remember(taken.account, digest)
    await enterHome(login, { firstLogin: login.firstLogin })
  }
}

/** Signs in with the shared demonstration account. The device remembers nothing of it. */
export async function logInToExperience(): Promise<void> {
  endSession()
  selectServer('exServer')
  const login = await postExperienceLogin().catch((error: unknown) => {
    // She is still at the door, where a registration must reach the real server.
    selectServer('webServer')
    throw error
  })
  AppContext.isExperience = true
  await enterHome(login, {})
}

/**
 * Gives the user a new session in place of one that has ended, and leaves her screens as they are.
 * It takes the password that the device remembers, or the one that she has `typed`. Answers false
 * where the device has come to remember somebody else, or her screens would go by old precisions.
 */
export async function renewSession(typed?: string): Promise<boolean> {
  const user = AppContext.mainUserInfo
  const account = storageService.getAccount()
  const digest = typed ?? (await storageService.getPassword())
  if (!digest) throw new RequestError('refused', { message: '请重新输入密码' })
  const { userVO } = await sendLogin(account)(await finalFormOf(digest))
  if (typed) await storageService.setPassword(typed)
  return userVO.id === user?.id && userVO.cid === user.cid && !(await hasNewPrecisions())
}

export const registrationState = () =>
  AppContext.oneClickLoginFlag ? 'registerOneClick' : 'register'

/** Where a user without a session is led. */
const goToRegisterOrRegisterOneClick = () => restart(registrationState())

/** Signs in with the remembered account. Whatever fails, the user can go on by hand. */
export async function startApp(): Promise<void> {
  if (!storageService.getDidTutorial()) storageService.setDidTutorial()
  try {
    const [account, digest] = [storageService.getAccount(), await storageService.getPassword()]
    if (account && digest) await enterHome(await logIn(account, digest), { isAutoLogin: true })
  } catch (error) {
    if (!(error instanceof RequestError)) console.error(error)
  }
  if (!AppContext.isSignedIn) await goToRegisterOrRegisterOneClick()
}
