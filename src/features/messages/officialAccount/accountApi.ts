import { AppContext } from '@/foundation/core/appContext'
import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'

/** The page of WeChat on which the account's administrator authorises it. */
export async function getAuthorizationPage(): Promise<string> {
  const address = `${ServerConfig.cloudServer}/push/wechat/zel/componentAuthInfo/getAuthUrl.ac`
  return accepted(await diraServices.fullPathHttpPost<Envelope<string | null>>(address)) ?? ''
}

/** The account's code as a picture. It tells the cloud who has invited the new fan. */
export async function getQrCode(): Promise<string> {
  const address = `${ServerConfig.cloudServer}/push/wechat/zel/componentUser/createWechatQrCodeWithUserInfo.ac`
  const params = { cid: AppContext.mainUserConfig?.cid }
  const reply = await diraServices.fullPathHttpPost<Envelope<string | null>>(address, undefined, {
    params,
  })
  const picture = accepted(reply) ?? ''
  return !picture || picture.startsWith('data:') ? picture : `data:image/png;base64,${picture}`
}
