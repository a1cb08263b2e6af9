import type { OpeningDebt } from '@/domain/ledger/types'
import {
  accepted,
  diraServices,
  RequestError,
  StatusCode,
  type Envelope,
  type SaveTicket,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { preciseBeijingTime } from '@/foundation/core/time/dates'
import type { AttachedPicture } from '@/foundation/services/attachments/types'
import type { AssistantFollow } from './followApi'
import { CreditPeriodMode } from './rules/creditPeriod'
import { changingClients } from './staleMarks'
import type {
  Client,
  ClientChoice,
  ClientBalance,
  ClientReply,
  ClientVO,
  CreditPeriodRule,
  SmsTarget,
} from './types'

export type NamedClient = Pick<Client, 'id' | 'clientName' | 'cellphone' | 'memberId'>

export const toClientChoice = ({
  id,
  clientName,
  cellphone,
  memberId,
}: NamedClient): ClientChoice => ({
  val: id,
  text: clientName,
  cellphone,
  memberId,
})

interface RecordReply {
  objClient?: ClientReply | null
  clientAlbumList?: { clientAlbumId: number; imgUrl: string }[]
  /** Only her detail is told how she follows the shop in WeChat. */
  assistantClientDTO?: AssistantFollow | null
  componentUserDTO?: { componentUserId?: number | string | null } | null
  /** Of her member card, as above. */
  serialCardNumber?: string | null
}

const clientGet = (id: number, pageFrom?: 'clientDetail') =>
  diraServices.post<RecordReply>('/admin/inner/client/clientGet.ac', undefined, {
    params: { pageFrom, id },
  })

function clientOf({ objClient }: RecordReply): Client {
  if (!objClient) throw new RequestError('refused', { message: '客户不存在或已被删除' })
  return toClient(objClient)
}

/** Gives nothing when there is no such client. */
export async function findClient(id: number) {
  const { objClient } = await clientGet(id)
  return objClient ? toClient(objClient) : undefined
}

export const getClient = async (id: number) => clientOf(await clientGet(id))

/** Her record with the pictures that are attached to it. */
export async function getClientInfo(id: number) {
  const reply = await clientGet(id, 'clientDetail')
  const imgList = (reply.clientAlbumList ?? []).map(
    ({ clientAlbumId, imgUrl }): AttachedPicture => ({ imgId: clientAlbumId, imgUrl }),
  )
  return {
    client: clientOf(reply),
    imgList,
    assistant: reply.assistantClientDTO ?? undefined,
    fanId: reply.componentUserDTO?.componentUserId ?? undefined,
    serialCardNumber: reply.serialCardNumber ?? '',
  }
}

/** Members that the app does not know stay in the record, as a save sends it back whole. */
const toClient = (client: ClientReply): Client => ({
  ...client,
  clientName: client.clientName ?? '',
  contacts: client.contacts ?? '',
  cellphone: client.cellphone ?? '',
  phone: client.phone ?? '',
  phoneDesensitizeFlag: !!client.phoneDesensitizeFlag,
  email: client.email ?? '',
  birthday: client.birthday ?? '',
  gender: client.gender ?? 0,
  clientItem: client.clientItem ?? null,
  clientItemName: client.clientItemName ?? '',
  userId: client.userId ?? null,
  storeId: client.storeId ?? '',
  status: client.status ?? 1,
  discount: client.discount || 100,
  showOrder: client.showOrder ?? 100,
  score: client.score ?? 0,
  balance: client.balance ?? 0,
  clientPointDiscount: client.clientPointDiscount || 100,
  clientOverdueStatus: client.clientOverdueStatus ?? 0,
  memberId: client.memberId || undefined,
  clientDebtLimit: client.clientDebtLimit === '' ? null : (client.clientDebtLimit ?? null),
  initDebtAmount: client.initDebtAmount ?? undefined,
  initDebtTime: client.initDebtTime ?? undefined,
  initDebtRemark: client.initDebtRemark ?? undefined,
  creditPeriodMode: client.creditPeriodMode ?? CreditPeriodMode.general,
  creditPeriodDays: client.creditPeriodDays ?? null,
  creditPeriodStartDay: client.creditPeriodStartDay ?? null,
  creditPeriodMonths: client.creditPeriodMonths ?? null,
  creditSettlementMonthType: client.creditSettlementMonthType ?? null,
  creditSettlementDay: client.creditSettlementDay ?? null,
  creditPeriodInfo: client.creditPeriodInfo ? filled({}, client.creditPeriodInfo) : undefined,
  provinceId: client.provinceId ?? '',
  cityId: client.cityId ?? '',
  countyId: client.countyId ?? '',
  address: client.address ?? '',
  addressDetail: client.addressDetail ?? '',
  remark: client.remark ?? '',
  headImg: client.headImg ?? '',
  clientTagRelationVOList: (client.clientTagRelationVOList ?? []).map((tag) =>
    filled({ tagId: 0, name: '' }, tag),
  ),
})

interface HiddenClient {
  client?: Pick<NamedClient, 'clientName' | 'cellphone'> | null
  store?: { storeName?: string | null } | null
}

/** The client of that name, if she belongs to a shop that the user may not see. */
export async function getClientIsOtherSalerOrStore(clientName: string) {
  const reply = await diraServices.post<Envelope<HiddenClient | null>>(
    '/admin/inner/client/getClientIsOtherSalerOrStore.ac',
    { clientName },
  )
  const { client, store } = (reply.statusCode === StatusCode.success && reply.object) || {}
  return client && store ? { ...client, storeName: store.storeName ?? '' } : undefined
}

/** Her own number does not count as taken. */
export async function clientPhoneIsUnique(cellphone: string, clientId?: number) {
  const reply = await diraServices.post<Envelope<boolean>>(
    `/admin/inner/client/clientPhoneIsUnique.ac?&cellphone=${encodeURIComponent(cellphone)}`,
    undefined,
    { params: { clientId } },
  )
  return accepted(reply) === true
}

type SentClient = ClientVO & Partial<Pick<Client, 'score' | 'phoneDesensitizeFlag'>>

/**
 * Numbers that arrived masked are left out, so that no back end takes them for a change. So are
 * the tags of a saved client, which have a request of their own.
 */
const toClientVO = (client: SentClient) =>
  JSON.stringify({
    ...client,
    ...(client.phoneDesensitizeFlag && { cellphone: undefined, phone: undefined }),
    ...(client.id && { clientTagRelationVOList: undefined }),
  })

/** Writes the record with her points and, where one is given, her opening debt. */
export async function saveClient(
  client: SentClient,
  { debt, ticket }: { debt?: OpeningDebt; ticket?: SaveTicket } = {},
): Promise<Client> {
  const request = diraServices.postEncode<Envelope & RecordReply>(
    '/admin/inner/client/clientBaseInfoSave.ac',
    {
      clientVO: toClientVO(client),
      score: client.score ?? 0,
      ...(debt && {
        ...debt,
        initDebtTime: preciseBeijingTime(debt.initDebtTime),
      }),
    },
    { ticket },
  )
  const reply = await changingClients(request)
  accepted(reply, '保存失败！')
  return toClient({ ...client, id: client.id ?? 0, ...reply.objClient })
}

/** Writes the record alone. */
export async function updateClient(client: SentClient & { id: number }): Promise<void> {
  const request = diraServices.postEncode<Envelope>('/admin/inner/client/clientBaseInfoEdit.ac', {
    clientVO: toClientVO(client),
  })
  accepted(await changingClients(request))
}

/** Gives the number of clients created. */
export async function createClients(clients: ClientVO[], ticket: SaveTicket): Promise<number> {
  const request = diraServices.postEncode<Envelope<number>>(
    '/admin/inner/client/clientBaseInfoListSave.ac',
    { clientVOList: JSON.stringify(clients) },
    { ticket },
  )
  return accepted(await changingClients(request))
}

async function batchUpdate(path: string, change: object): Promise<string> {
  const reply = await changingClients(diraServices.post<Envelope>(path, change))
  accepted(reply)
  return reply.content ?? '操作成功'
}

/** Both give what the back end says of it. */
export const batchUpdateClientItem = (clientIdList: number[], clientItemId: number) =>
  batchUpdate('/admin/inner/client/batchUpdateClientItem.ac', { clientIdList, clientItemId })

export const batchUpdateClientShopVisible = (clientIdList: number[], viewShopState: 0 | 1) =>
  batchUpdate('/admin/inner/client/batchUpdateClientShopVisible.ac', {
    clientIdList,
    viewShopState,
  })

/** False when she has business records, which keep her. */
export async function deleteClient(id: number): Promise<boolean> {
  const reply = await diraServices.post<Envelope>(
    '/admin/inner/client/clientDelete.ac',
    undefined,
    {
      params: { id },
    },
  )
  return reply.statusCode === StatusCode.success
}

export async function getGeneralCreditPeriodRule() {
  const reply = await diraServices.post<Envelope<CreditPeriodRule | undefined>>(
    '/admin/inner/client/creditPeriod/getGeneralRule.ac',
  )
  return reply.object
}

export async function deleteClientHeadImg(id: number): Promise<void> {
  const request = diraServices.post<Envelope>('/admin/inner/client/deleteClientHeadImg.ac', { id })
  const { statusCode } = await changingClients(request)
  if (statusCode !== StatusCode.success)
    throw new RequestError('refused', { message: '删除失败！' })
}

interface UserReply {
  storeUser?: { storeId?: number | null } | null
  clientAuthInfo?: { noEditDefaultDiscount?: boolean } | null
}

/** The store that the signed-in user works in, and what she may not do. Empty when unknown. */
export async function getUserTerms(id: number | undefined) {
  const reply = await diraServices
    .get<UserReply>('/admin/pubuser/pubUserGet.ac', { params: { id }, ignoreError: true })
    .catch(() => undefined)
  return {
    storeId: reply?.storeUser?.storeId ?? ('' as const),
    noEditDefaultDiscount: !!reply?.clientAuthInfo?.noEditDefaultDiscount,
  }
}

export async function getTargetInfo(clientId: number) {
  const reply = await diraServices.fullPathPostEncode<Envelope<SmsTarget | undefined>>(
    `${ServerConfig.cloudServer}/push/mss/target/zel/targetInfoGet.ac`,
    {},
    { params: { clientId }, ignoreError: true },
  )
  return accepted(reply)
}

/** False when the back end has refused it. */
export async function saveTargetInfo(client: Client, target: SmsTarget): Promise<boolean> {
  const { id: clientId, clientName, clientItem, phoneDesensitizeFlag } = client
  const cellphone = phoneDesensitizeFlag ? undefined : client.cellphone
  const reply = await diraServices.fullPathHttpPost<Envelope>(
    `${ServerConfig.cloudServer}/push/mss/target/zel/targetInfoSaveOrUpdate.ac`,
    { ...target, clientId, clientName, clientItem, cellphone },
    { ignoreError: true, headers: { 'Content-Type': 'application/json ; charset=utf-8' } },
  )
  return reply.statusCode !== StatusCode.failure
}

export async function getClientBanlance(clientId: number): Promise<ClientBalance> {
  if (clientId <= 0) return { banlance: 0, score: 0 }
  const reply = await diraServices.post<Partial<ClientBalance>>(
    '/admin/inner/finance/banlance/banlanceClientGet.ac',
    undefined,
    { params: { clientId } },
  )
  return { banlance: reply.banlance ?? 0, score: reply.score ?? 0 }
}
