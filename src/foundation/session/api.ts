import type { UserConfig, UserInfo } from '@/foundation/core/appContext'
import {
  accepted,
  diraServices,
  type Envelope,
  failingWith,
  isRequestFailure,
  RequestError,
  type RequestOptions,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { isOn } from '@/foundation/core/numbers/flags'
import { ServerConfig, type ConfigItem } from '@/foundation/core/serverConfig'
import { toastShow } from '@/foundation/platform'
import type { LoginRequest, LoginResult, MerchantCertificate } from './types'

const quietly = { ignoreError: true }

/** Unlike other replies, that of a login says yes with any code but 0. */
function loggedIn(reply: Sent<Envelope<LoginResult>>, fallback: string): LoginResult {
  if (!reply.statusCode) throw new RequestError('refused', { body: reply, message: fallback })
  const { userVO, userConfigVO, firstLogin } = reply.object ?? {}
  // All that this device keeps for her is kept under these two, and both records tell them.
  const id = userVO?.id ?? userConfigVO?.userId
  const cid = userVO?.cid ?? userConfigVO?.cid
  if (!id || !cid) throw new RequestError('badReply')
  const user = { id, cid }
  return {
    userVO: filled<UserInfo>({ ...user, userName: '', realName: '', cellphone: '' }, userVO),
    userConfigVO: filled<UserConfig>({ userId: user.id, cid: user.cid }, userConfigVO),
    firstLogin: firstLogin ?? false,
  }
}

export async function postLogin(login: LoginRequest): Promise<LoginResult> {
  const path = '/admin/login.ac?auto=true'
  return loggedIn(
    await diraServices.post<Envelope<LoginResult>>(path, login, quietly),
    '帐号或密码错误',
  )
}

export async function postExperienceLogin(): Promise<LoginResult> {
  const path = '/admin/expLoginForMobile.ac'
  return loggedIn(
    await diraServices.post<Envelope<LoginResult>>(path, undefined, quietly),
    '体验帐号登录失败',
  )
}

/** Takes the final form. The session tells whose password it is, and the answer is that of a login. */
export async function postNewPassword(newPass: string): Promise<LoginResult> {
  const reply = await diraServices.postEncode<Envelope<LoginResult>>(
    '/resetPass.ac',
    { newPass },
    quietly,
  )
  accepted(reply, '重置密码失败')
  return loggedIn(reply, '重置密码失败')
}

/** The reply counts whatever its `statusCode`. */
export async function getRights(): Promise<string[]> {
  const path = '/admin/pubmenu/userAccResource.ac'
  const { object } = await diraServices.post<Envelope<unknown>>(path, undefined, quietly)
  return Array.isArray(object) ? object : []
}

/** The stored values of the company's settings. A refusal counts as none, unless `isStrict`. */
export async function getCompanyConfigList({ isStrict = false } = {}): Promise<ConfigItem[]> {
  const path = '/admin/system/companyConfig/getCompanyConfigList.ac'
  const asked = diraServices.post<Envelope<ConfigItem[] | null>>(path, undefined, quietly)
  const reply = await asked.catch((error: unknown) => {
    const message = '获取公司配置失败'
    // A strict caller tells of it itself, in these words.
    if (!isStrict && isRequestFailure(error)) toastShow(message)
    return failingWith(message)(error)
  })
  return reply.object ?? (isStrict ? accepted(reply) : undefined) ?? []
}

export async function rebuildRights(): Promise<void> {
  accepted(await diraServices.post<Envelope>('/admin/pubresource/refreshAccRecource.ac'))
}

export async function getIsCompanyRegistrant(): Promise<boolean> {
  const path = '/admin/pubuser/isCompanyRegistrant.ac'
  return Boolean((await diraServices.post<Envelope<unknown>>(path, undefined, quietly)).object)
}

/** Gives nothing for a company that has declared no trade. */
export async function getCertificateJSON(companyName: string) {
  const options: RequestOptions = { ...quietly, params: { companyName } }
  const reply = await diraServices.fullPathHttpPost<Envelope<{ merchantVO: MerchantCertificate }>>(
    `${ServerConfig.cloudServer}/crmf/zel/merchantCertificate/getCertificateJSON.ac`,
    undefined,
    options,
  )
  return reply.object?.merchantVO ?? undefined
}

export async function isBarpayOpen(): Promise<boolean> {
  const path = '/admin/system/companyConfig/getBarpayConfig.ac'
  const reply = await diraServices.post<Envelope<{ isAppOpen?: number }>>(path, undefined, quietly)
  return isOn(accepted(reply)?.isAppOpen) ?? false
}

export async function getReceiptQrCodeText(): Promise<string> {
  const path = '/admin/system/companyConfig/qrcodeReceiptUrlGet.ac'
  return accepted(await diraServices.post<Envelope<string>>(path, {}, quietly)) ?? ''
}

/** The key under which this phone gets its hot updates, if the cloud has issued one to it. */
export async function getCodepushDeploymentKey(uuid: string): Promise<string | undefined> {
  const reply = await diraServices.fullPathHttpGet<Envelope<{ deploymentKey?: string }>>(
    `${ServerConfig.cloudServer}/push/config/zel/getAppPatchVersion.ac`,
    { ...quietly, params: { uuid } },
  )
  return accepted(reply)?.deploymentKey ?? undefined
}
