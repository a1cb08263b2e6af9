import { diraServices, RequestError, unlessFailed, type Envelope } from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import type { SaveTicket } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { Category, SubMerchant, WechatCard, WechatCardForm } from './wechatTypes'

const SUCCESS = 1

interface CloudReply<Payload> {
  resultCode?: number
  resultMessage?: string | null
  resultObject?: Payload | null
}

async function ask<Payload = unknown>(path: string, body?: object | string, ticket?: SaveTicket) {
  const address = `${ServerConfig.cloudServer}/push/zel/${path}`
  const reply = await diraServices.fullPathHttpPost<CloudReply<Payload>>(address, body, { ticket })
  if (reply.resultCode === SUCCESS) return reply.resultObject
  throw new RequestError('refused', { message: reply.resultMessage || '操作失败，请重试' })
}

export async function getCategories(): Promise<Category[]> {
  const found = await ask<Category[]>('card/getapplyprotocol.ac')
  if (!found?.length) throw new RequestError('refused', { message: '获取经营类目失败，请重试' })
  return found.map((category) => ({
    ...category,
    secondary_category: category.secondary_category ?? [],
  }))
}

export const NO_MERCHANT: SubMerchant = {
  ...{ protocolUrl: '', agreementMediaUrl: '', operatorMediaUrl: '', endTime: 0 },
  ...{ depositOriginalId: '', status: '', reason: '', shopLogo: '' },
}

/** The shop's own, if it has applied. Its deadline arrives in seconds. */
export async function getSubMerchant(): Promise<SubMerchant | undefined> {
  const found = await ask<{ rows?: Sent<SubMerchant>[] | null }>(
    'subMerchant/getSubMerchantList.ac',
    '{}',
  )
  const [row] = found?.rows ?? []
  if (!row) return undefined
  const merchant = filled(NO_MERCHANT, row)
  return { ...merchant, endTime: Math.round(merchant.endTime * 1000) }
}

/** Sends the papers for review; the first time, they make the sub-merchant. */
export function sendSubMerchant(merchant: SubMerchant, ticket: SaveTicket) {
  const { appId, ...rest } = merchant
  return merchant.merchantId
    ? ask('subMerchant/update.ac', rest, ticket)
    : ask('subMerchant/submit.ac', { ...rest, appId }, ticket)
}

export async function getWechatCard(merchantId: number): Promise<WechatCard | undefined> {
  const path = 'memberCard/getMemberCardList.ac?page=1'
  const [row] = (await ask<{ rows?: Sent<WechatCard>[] | null }>(path, { merchantId }))?.rows ?? []
  return row && filled({ cardId: '', status: '' }, row)
}

/** Once the card exists, its brand, its number of copies and its merchant are fixed. */
export function sendWechatCard(
  cardId: string | undefined,
  memberCard: WechatCardForm,
  ticket: SaveTicket,
) {
  if (!cardId) return ask('memberCard/submit.ac', { memberCard }, ticket)
  const { sku, brandName, subMerchantInfo, ...baseInfo } = memberCard.baseInfo
  return ask('memberCard/subUpdate.ac', { cardId, memberCard: { ...memberCard, baseInfo } }, ticket)
}

/** Whether the company has a mini program of its own. */
export async function hasOwnMiniProgram(): Promise<boolean> {
  const address = `${ServerConfig.cloudServer}/push/wxa/shop/zel/getCompanyMiniAppId.ac`
  type Reply = Envelope<{ commonAppId?: string | null; depositAppId?: string | null } | null>
  const reply = await unlessFailed(
    diraServices.fullPathHttpPost<Reply>(address, undefined, { ignoreError: true }),
  )
  return !!reply?.object?.depositAppId
}

/** What it answers is not told: the card is read again to see. */
export const updateWxMemberCardStatus = (isOn: boolean) =>
  diraServices.post('/admin/inner/member/card/updateWxMemberCardStatus.ac', undefined, {
    params: { status: Number(isOn) },
  })
