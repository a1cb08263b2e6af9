import { AppContext } from '@/foundation/core/appContext'
import { diraServices, RequestError, StatusCode, type Envelope } from '@/foundation/core/http'
import { isDevelopment, isEX, ServerConfig } from '@/foundation/core/serverConfig'
import { withSpinner } from '@/foundation/platform'

function publishedLink(): string | undefined {
  const rule = ServerConfig.commonConfig.zsmLinkRule
  return rule?.isZsmLinkRule ? rule.baseZsmUrl : undefined
}

/** The link to a company's micro-shop. */
export function getCidZsmUrl(companyId: number): string {
  return (publishedLink() ?? ServerConfig.brdServer).replace('zelCid', String(companyId))
}

/** The same on the site that belongs to the current server. */
export function getShopAddress(companyId: number): string {
  const site = isEX() ? 'ex' : isDevelopment() ? 'dev' : 'www'
  return getCidZsmUrl(companyId).replace('www', site)
}

/** The shop's link for the clients of one salesperson. */
export function getCidAndSalerIdZsmUrl(shopLink: string, salerId: number): string {
  return publishedLink() === undefined
    ? `${shopLink}&salerId=${salerId}`
    : shopLink.replace('isSalerId', String(salerId))
}

/** A page of the micro-shop's web version. Customers who come by it are credited to the user. */
export function getShopPageUrl(page: string, more: Record<string, string | number> = {}): string {
  const base = ServerConfig.brdServer.replace('/zelCid', '')
  const ids = { cid: AppContext.mainCompany?.id, salerId: AppContext.mainUserConfig?.userId }
  const query = Object.entries({ ...ids, ...more }).map(([name, value]) => `${name}=${value}`)
  return `${base}/static/view#/${page}?${query.join('&')}`
}

export async function getWechatShortUrl(couponIds: number[]): Promise<string> {
  const address = `${ServerConfig.webServer}/admin/coupon/generateWechatShortUrl.ac`
  const reply = await withSpinner(
    diraServices.fullPathHttpPost<Envelope<string>>(address, couponIds),
  )
  if (reply.statusCode === StatusCode.success && reply.object) return reply.object
  throw new RequestError('refused', { message: '获取小程序短链失败，请稍后重试' })
}
