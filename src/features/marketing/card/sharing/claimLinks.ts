import { AppContext } from '@/foundation/core/appContext'
import { diraServices, unlessFailed, type Envelope } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import {
  getBrdMiniProgramState,
  unitedGetShortUrl,
} from '@/foundation/services/sharing/miniPrograms'
import { sentPicture } from '@/foundation/services/pictures/addresses'
import { getShopPageUrl } from '@/foundation/services/sharing/shopLinks'

/** The web page on which a customer takes the card. It stays long when it cannot be shortened. */
export async function getClaimUrl(): Promise<string> {
  const address = getShopPageUrl('receiveCard')
  return (await unlessFailed(unitedGetShortUrl(address))) ?? address
}

/** The same page in the mini program, as a code that WeChat scans. Nothing when there is none. */
export async function getClaimCode(): Promise<string | undefined> {
  const { cid, userId } = AppContext.mainUserConfig ?? {}
  const kind = (await getBrdMiniProgramState()) ? 'deposit' : 'common'
  const reply = await unlessFailed(
    diraServices.fullPathHttpPost<Envelope<{ base64: string }>>(
      `${ServerConfig.webCvoServer}/zsm/memberCard/${kind}/${cid}/createWxaQrcodeBase64.ac`,
      undefined,
      { headers: { accSalerIdKey: String(userId) }, ignoreError: true },
    ),
  )
  const base64 = reply?.object?.base64
  return base64 ? sentPicture(base64) : undefined
}
