import {
  accepted,
  type CloudResult,
  diraServices,
  type Envelope,
  inEnvelope,
  RequestError,
  type SaveTicket,
  unlessFailed,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { Category, SubCategory, SubMerchant, WechatCard, WechatCardForm } from './wechatTypes'

async function ask<Payload = unknown>(path: string, body?: object | string, ticket?: SaveTicket) {
  const address = `${ServerConfig.cloudServer}/push/zel/${path}`
  const reply = await diraServices.fullPathHttpPost<CloudResult<Payload>>(address, body, { ticket })
  return accepted(inEnvelope(reply))
}

export async function getCategories(): Promise<Category[]> {
  const found = await ask<Category[]>('card/getapplyprotocol.ac')
  if (!found?.length) throw new RequestError('refused', { message: '获取经营类目失败，请重试' })
  return found.map((category) => ({
    primary_category_id: category.primary_category_id ?? undefined,
    category_name: category.category_name ?? '',
    secondary_category: (category.secondary_category ?? []).map((one) =>
      filled<SubCategory>({ category_name: '' }, one),
    ),
  }))
}

/** The shop's own; null for one that has not applied yet. Its deadline arrives in seconds. */
export async function getSubMerchant(): Promise<SubMerchant | null> {
  const found = await ask<{ rows: SubMerchant[] }>('subMerchant/getSubMerchantList.ac', '{}')
  const [row] = found?.rows ?? []
  if (!row) return null
  const { endTime, ...merchant } = filled<SubMerchant>({}, row)
  return endTime === undefined ? merchant : { ...merchant, endTime: Math.round(endTime * 1000) }
}

/** Sends the papers for review; the first time, they make the sub-merchant. */
export function sendSubMerchant(merchant: SubMerchant, ticket: SaveTicket) {
  const { appId, ...rest } = merchant
  return merchant.merchantId
    ? ask('subMerchant/update.ac', rest, ticket)
    : ask('subMerchant/submit.ac', { ...rest, appId }, ticket)
}

/** Null until the card has been sent in. */
export async function getWechatCard(merchantId: number): Promise<WechatCard | null> {
  const path = 'memberCard/getMemberCardList.ac?page=1'
  const [row] = (await ask<{ rows: WechatCard[] }>(path, { merchantId }))?.rows ?? []
  return row ? filled<WechatCard>({}, row) : null
}

/** Once the card exists, its brand, its number of copies and its merchant are fixed. */
export function sendWechatCard(
  card: WechatCard | null,
  memberCard: WechatCardForm,
  ticket: SaveTicket,
) {
  if (!card) return ask('memberCard/submit.ac', { memberCard }, ticket)
  const { sku, brandName, subMerchantInfo, ...baseInfo } = memberCard.baseInfo
  const body = { cardId: card.cardId, memberCard: { ...memberCard, baseInfo } }
  return ask('memberCard/subUpdate.ac', body, ticket)
}

/** Whether the company has a mini program of its own. */
export async function hasOwnMiniProgram(): Promise<boolean> {
  const address = `${ServerConfig.cloudServer}/push/wxa/shop/zel/getCompanyMiniAppId.ac`
  type Reply = Envelope<{ commonAppId: string; depositAppId: string }>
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
