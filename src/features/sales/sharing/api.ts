import { AppContext } from '@/foundation/core/appContext'
import { accepted, diraServices, type Envelope, RequestError } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { ShareLinkReply } from '@/foundation/services/sharing/shareLinks'

/** `ordersSn` and `type`: 1 for a sale, 2 for a return. */
export interface LinkedOrder {
  ordersSn: string
  type: number
}

export type OrderLink = ShareLinkReply & { shareLink: string }

/** The order's web page with what its card says. A refusal is an error with the cloud's words. */
export async function getOrderLink({ ordersSn: sn, type }: LinkedOrder): Promise<OrderLink> {
  const reply = await diraServices.post<Envelope<ShareLinkReply>>(
    '/admin/share/getDocumentationUrl.ac',
    undefined,
    { params: { sn, type } },
  )
  const link = accepted(reply, '分享失败！')
  if (!link?.shareLink) throw new RequestError('refused', { message: '分享失败！' })
  return { ...link, shareLink: link.shareLink }
}

/** WeChat's name for the company's own mini program, or for the public one if it has none. */
export async function getAppBySys(): Promise<string> {
  const { object } = await diraServices.fullPathHttpPost<Envelope<{ userName?: string } | null>>(
    `${ServerConfig.cloudServer}/push/wxa/deposit/zel/getAppBySys.ac`,
    undefined,
    { ignoreError: true },
  )
  return object?.userName || ServerConfig.publicMiniProgramKey
}

/** A mini-program code that opens the order, as the code service gives it. */
export async function getWxQrcodeImgBase64(order: {
  ordersSn: string
  uuid: string
}): Promise<string | undefined> {
  const { userId } = AppContext.mainUserConfig ?? {}
  const reply = await diraServices.fullPathHttpPost<Envelope<{ base64?: string } | null>>(
    `${ServerConfig.cloudServer}/push/wxa/order/zel/createWxaQrcodeBase64.ac`,
    { ...order, userId, type: 1 },
    { ignoreError: true },
  )
  return accepted(reply)?.base64 || undefined
}
