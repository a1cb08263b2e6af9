import { AppContext, endSession } from '@/foundation/core/appContext'
import { getUserConfig } from '@/foundation/core/commonDataInterface'
import { device } from '@/foundation/core/device'
import { RequestError } from '@/foundation/core/http'
import { getFinalPassword } from '@/foundation/core/password'
import { selectServer } from '@/foundation/core/serverConfig'
import { restart, type ScreenParams } from '@/foundation/platform'
import { getDeviceInfo, getDPI } from '@/foundation/plugins/deviceFacts'
import { isGestureLockOn } from './gesture/lockStore'
import { configurationLoaded } from './afterLogin'
import { getIsCompanyRegistrant, postExperienceLogin, postLogin } from './api'
import { userAccResource } from './rights'
import { storageService } from './storageService'
import type { LoginRequest, LoginResult } from './types'
import { dropOrdersOfPreviousUser } from './unsavedOrders'

function describeAndroid(): LoginRequest['deviceInfo'] {
  if (device.platform !== 'android') return undefined
  const [width, height, dpi] = getDPI()
  return { width, height, dpi, device: getDeviceInfo() || 'mobile' }
}

async function logIn(userName: string, digest: string): Promise<LoginResult> {
  endSession()
  selectServer('webServer')
  const final = await getFinalPassword(digest)
  if (final.status === 0) throw new RequestError('failed', { message: final.message })
  const login = await postLogin({
    userName,
    password: final.password,
    deviceInfo: describeAndroid(),
  })
  dropOrdersOfPreviousUser(login.userConfigVO)
  return login
}

/** Home needs the rights, but does not wait for the configuration. */
async function enterHome(login: LoginResult, params: ScreenParams['eventmenu.main']) {
  AppContext.mainUserInfo = login.userVO
  AppContext.mainUserConfig = login.userConfigVO
  const neededByHome = Promise.all([
    getIsCompanyRegistrant(),
    getUserConfig('isShowNewHomePage', { ignoreError: true }),
    userAccResource(),
  ])
  // After a failure it is asked for again by the first screen that needs it.
  configurationLoaded().catch(() => undefined)
  try {
    const [isCompanyRegistrant, layout] = await neededByHome
    Object.assign(AppContext, { isCompanyRegistrant, isShowNewPage: layout === '1' })
    AppContext.isSignedIn = true
    await restart('eventmenu.main', params)
  } catch (error) {
    endSession()
    throw error
  }
}

export const isRefusal = (error: unknown): error is RequestError =>
  error instanceof RequestError && error.kind === 'refused'

/** Signs in by hand, and remembers the account for the next start. */
export async function logining(userName: string, digest: string): Promise<void> {
  const login = await logIn(userName, digest).catch(async (error: unknown) => {
    if (isRefusal(error)) await storageService.setPassword('')
    throw error
  })
  storageService.setAccount(userName)
  await storageService.setPassword(digest)
  await enterHome(login, { firstLogin: login.firstLogin })
}

/** Signs in with the shared demonstration account. The device remembers nothing of it. */
export async function logInToExperience(): Promise<void> {
  endSession()
  selectServer('exServer')
  const login = await postExperienceLogin()
  // Its settings turn the device's lock off, which must not leave a remembered account unguarded.
  if (isGestureLockOn()) await storageService.setPassword('')
  AppContext.isExperience = true
  await enterHome(login, {})
}

/** Where a user without a session is led. */
const goToRegisterOrRegisterOneClick = () => restart('signin')

/** Signs in with the remembered account. Whatever fails, the user can go on by hand. */
export async function startApp(): Promise<void> {
  storageService.setDidTutorial()
  try {
    const [account, digest] = [storageService.getAccount(), await storageService.getPassword()]
    if (account && digest) await enterHome(await logIn(account, digest), { isAutoLogin: true })
  } catch (error) {
    if (!(error instanceof RequestError)) console.error(error)
  }
  if (!AppContext.isSignedIn) await goToRegisterOrRegisterOneClick()
}
