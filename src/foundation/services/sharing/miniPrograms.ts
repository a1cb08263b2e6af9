import { AppContext } from '@/foundation/core/appContext'
import { isOnHost } from '@/foundation/core/domains'
import {
  diraServices,
  isRequestFailure,
  StatusCode,
  type Envelope,
  unlessFailed,
} from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { toastShow, whileHere, withSpinner } from '@/foundation/platform'
import { COVER_STYLE, coverEnding, isNewEnough } from './shareRules'
import { handleOpenMiniProgram } from './wechat'

function askAboutOwn<Payload>(action: string, query: object = {}) {
  return diraServices.fullPathHttpPost<Envelope<Payload>>(
    `${ServerConfig.cloudServer}/push/wxa/deposit/zel/${action}.ac`,
    undefined,
    { params: { cid: AppContext.mainUserConfig?.cid, ...query }, ignoreError: true },
  )
}

type WechatInfo = { wxaAuthInfoVO?: { userName?: string | null } | null } | null

/** Opens a page in the company's own mini program, or in the maker's if it has none. */
export async function shareWechatExclusive(path: string, common = false): Promise<void> {
  const inPublicOne = { path, userName: ServerConfig.publicMiniProgramKey }
  if (common) void handleOpenMiniProgram(inPublicOne)
  try {
    const asked = askAboutOwn<WechatInfo>('getCompanyWxaInfo', { type: 'deposit' })
    const { statusCode, object } = await whileHere(asked)
    const userName = decodeURIComponent(object?.wxaAuthInfoVO?.userName ?? '')
    await handleOpenMiniProgram(
      statusCode === StatusCode.success ? { path, userName } : inPublicOne,
    )
  } catch (error) {
    if (!isRequestFailure(error)) throw error
    toastShow('打开微信小程序失败，请重试')
  }
}

/** WeChat's name for the company's own mini program, or for the one that all companies share. */
export async function getMiniProgramName(type: 'deposit' | 'common'): Promise<string> {
  const reply = await unlessFailed(askAboutOwn<WechatInfo>('getCompanyWxaInfo', { type }))
  if (reply?.statusCode !== StatusCode.success) return ''
  return decodeURIComponent(reply.object?.wxaAuthInfoVO?.userName ?? '')
}

/** The same page, for a share that ends without a word when it cannot open. */
export async function openMiniProgramPage(path: string, version?: string): Promise<void> {
  const naming = getBrdMiniProgramState({ version }).then((isReleased) =>
    getMiniProgramName(isReleased ? 'deposit' : 'common'),
  )
  await handleOpenMiniProgram({ path, userName: await whileHere(naming) })
}

/** As the cloud names it, such as "vzel.2.1.0". Nothing for a company without a mini program. */
export async function getReleasedVersion(): Promise<string | undefined> {
  const { statusCode, object } = await askAboutOwn<string | null>('getCompanyReleaseLastVersion')
  return statusCode === StatusCode.success ? String(object ?? '') : undefined
}

/** Whether the company's own mini program is released, in at least this version. */
export async function getBrdMiniProgramState({ version }: { version?: string } = {}) {
  const reply = await askAboutOwn<string>('getCompanyReleaseLastVersion').catch(() => undefined)
  return reply?.statusCode === StatusCode.success && isNewEnough(reply.object, version)
}

/** Whether the company's own mini program may act for it. */
export async function isMiniProgramAuthorised(): Promise<boolean> {
  const { statusCode, object } = await diraServices.fullPathHttpPost<
    Envelope<{ unauthorized?: number } | null>
  >(`${ServerConfig.cloudServer}/push/wxa/deposit/zel/getAppBySys.ac`, undefined, {
    ignoreError: true,
  })
  return statusCode === StatusCode.success && object?.unauthorized === 0
}

/** The cover of a mini program's card. Nothing when it failed, which has been told. */
export async function getMiniProgramCover(url: string): Promise<string | undefined> {
  if (isOnHost('videoHost', url) || !isOnHost('ownPictureDomain', url)) return url
  const picture = new Image()
  const isLoaded = await new Promise((answer) => {
    picture.onload = () => answer(true)
    picture.onerror = () => answer(false)
    picture.src = url + COVER_STYLE
  })
  if (isLoaded) return url + coverEnding(picture.width, picture.height)
  toastShow('初始化图片失败，网络连接异常或图片链接问题！')
}

export async function unitedGetShortUrl(longUrl: string): Promise<string | undefined> {
  const address = `${ServerConfig.shareServer}/shorten?longUrl=${encodeURIComponent(longUrl)}`
  const reply = await withSpinner(diraServices.fullPathHttpPost<Envelope<string | null>>(address))
  return reply.object ?? undefined
}
