import { AppContext } from '@/foundation/core/appContext'
import {
  accepted,
  diraServices,
  type Envelope,
  givenFields,
  objectOf,
  pageOf,
  type RequestOptions,
  type RowsPage,
  type SaveTicket,
  StatusCode,
  unlessRefused,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { sentPicture } from '@/foundation/services/pictures/addresses'
import { getBrdMiniProgramState } from '@/foundation/services/sharing/miniPrograms'
import type { AccountMenuItem, AutoReply, FanQuery, FanRow, ReplyKind, ShopPage } from './types'

const companyId = () => AppContext.mainUserConfig?.cid

/** Asks the services behind the company's official account. */
export function post<Payload>(path: string, body?: object, options?: RequestOptions) {
  const address = `${ServerConfig.cloudServer}/push/wechat/zel/${path}.ac`
  return diraServices.fullPathHttpPost<Envelope<Payload>>(address, body, options)
}

/** The page of WeChat on which the account's administrator authorises it. */
export const getAuthorizationPage = async () =>
  accepted(await post<string>('componentAuthInfo/getAuthUrl')) ?? ''

/** The account's code as a picture. It tells the cloud who has invited the new fan. */
export async function getQrCode(): Promise<string> {
  const options = { params: { cid: companyId() } }
  const reply = await post<string>(
    'componentUser/createWechatQrCodeWithUserInfo',
    undefined,
    options,
  )
  const picture = accepted(reply)
  return picture ? sentPicture(picture) : ''
}

/** The kinds of notice that are still on offer, or nothing when that cannot be told. */
export async function getVisibleNoticeTypes(): Promise<unknown[] | undefined> {
  const reply = await post<unknown[]>(
    'componentWxaBusinessTemplate/getVisibleHistoryAbandonedNotificationTypes',
    {},
    { ignoreError: true, headers: { 'tz-cid': String(companyId() ?? '') } },
  )
  const isTold = reply.statusCode === StatusCode.success && Array.isArray(reply.object)
  return isTold ? (reply.object ?? undefined) : undefined
}

// Automatic replies

export async function getAutoReplyList(type: ReplyKind, page: number) {
  const path = 'componentAutoReply/getAutoReplyList'
  const sent = objectOf(await post<RowsPage<AutoReply>>(path, { type }, { params: { page } }))
  return pageOf(sent, (row) => filled<AutoReply>({ type, replayContent: '' }, { ...row, type }))
}

export async function saveOrUpdateAutoReply(reply: AutoReply, ticket: SaveTicket) {
  const path = 'componentAutoReply/saveOrUpdateAutoReply'
  return filled<AutoReply>(reply, accepted(await post<AutoReply>(path, reply, { ticket })))
}

/** Gives the cloud's words. */
export async function deleteAutoReply(replyId: number): Promise<string> {
  const options = { params: { replyId } }
  const reply = await post('componentAutoReply/deleteAutoReply', undefined, options)
  accepted(reply)
  return reply.content ?? ''
}

export async function getShopPageList(): Promise<ShopPage[]> {
  const pages = accepted(await post<ShopPage[]>('shopPage/getShopPageList')) ?? []
  return pages.map(({ pageType, pageName, pagePath }) => ({
    pageType: pageType ?? '',
    pageName: pageName || String(pageType ?? ''),
    pagePath: pagePath ?? '',
  }))
}

/** The company's own mini program once it is released, else the maker's. */
export async function getAppId(): Promise<string> {
  if (!(await getBrdMiniProgramState())) return ServerConfig.publicMiniProgramAppId
  type Info = { wxaAuthInfoVO: { authorizerAppid: string } }
  const { statusCode, object } = await diraServices.fullPathHttpPost<Envelope<Info>>(
    `${ServerConfig.cloudServer}/push/wxa/deposit/zel/getCompanyWxaInfo.ac`,
    undefined,
    { params: { cid: companyId(), type: 'deposit' } },
  )
  if (statusCode !== StatusCode.success) return ServerConfig.publicMiniProgramAppId
  return object?.wxaAuthInfoVO?.authorizerAppid ?? ''
}

// The menu

/** The tree marks a place that is still free by an item that is called "+". */
const withoutFreeSlots = (items: AccountMenuItem[]): AccountMenuItem[] =>
  items
    .filter(({ id, name }) => id || name !== '+')
    .map((item) => (item.children ? { ...item, children: withoutFreeSlots(item.children) } : item))

export async function getTreeMenus(): Promise<AccountMenuItem[]> {
  const params = { sys: 'zel', cid: companyId() }
  const reply = await post<AccountMenuItem[]>('componentMenu/getTreeMenus', undefined, { params })
  return withoutFreeSlots(accepted(reply, '获取菜单失败,请重试') ?? [])
}

/** Answers nothing, or why WeChat did not take the menu. */
export async function saveMenus(menu: readonly AccountMenuItem[]): Promise<string | undefined> {
  const reply = await post('componentMenu/saveMenus', [...menu], { params: { sys: 'zel' } })
  return reply.statusCode === StatusCode.success ? undefined : reply.content || '发布失败，请重试'
}

// Fans

/** Most have not told the account what they are called. */
const nameOf = (nickname?: string | null) => nickname || '未授权昵称的粉丝'

/** Their page stands at the top of the reply. */
export async function getUsers(query: FanQuery, page: number) {
  const reply = await diraServices.fullPathHttpPost<RowsPage<FanRow>>(
    `${ServerConfig.cloudServer}/push/wechat/zel/componentUser/getUsers.ac`,
    query,
    { params: { page } },
  )
  return pageOf(unlessRefused(reply), (fan) => ({
    ...filled<FanRow>({ openid: '', nickname: '', clientName: '' }, fan),
    nickname: nameOf(fan.nickname),
  }))
}

/** `operate` 1 links the fan to the client, 2 takes the link away. Gives the cloud's words. */
export async function relateOrUntieUser(link: {
  userId: number
  clientId?: number
  operate: 1 | 2
}): Promise<string> {
  const reply = await diraServices.fullPathPostEncode<Envelope>(
    `${ServerConfig.cloudServer}/push/wechat/zel/componentUser/relateOrUntieUser.ac`,
    givenFields(link),
  )
  accepted(reply)
  return reply.content ?? ''
}

/** The fan to whom the client is linked now. */
export async function getFansRelatedClient(clientId: number) {
  const reply = await diraServices.post<Envelope<{ nickname: string }>>(
    '/admin/inner/client/wechatFans/getFansRelatedClient.ac',
    undefined,
    { params: { clientId, sys: 'zel', cid: companyId() } },
  )
  return reply.object ? { nickname: nameOf(reply.object.nickname) } : undefined
}
