import type { OpeningDebt } from '@/domain/ledger/types'
import {
  accepted,
  diraServices,
  givenFields,
  ifAccepted,
  RequestError,
  StatusCode,
  type Envelope,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { phoneNumber, usableNumber } from '@/foundation/core/text/phoneNumbers'
import { preciseBeijingTime } from '@/foundation/core/time/dates'
import type { AttachedPicture } from '@/foundation/services/attachments/types'
import type { AssistantFollow } from './followApi'
import { changingClients } from './staleMarks'
import type {
  Client,
  ClientChoice,
  ClientBalance,
  ClientReply,
  ClientVO,
  CreditPeriodRule,
  SavedClient,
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
  objClient: ClientReply
  clientAlbumList: { clientAlbumId: number; imgUrl: string }[]
  /** Only her detail is told how she follows the shop in WeChat. */
  assistantClientDTO: AssistantFollow
  componentUserDTO: { componentUserId: number | string }
  /** Of her member card, as above. */
  serialCardNumber: string
}

const clientGet = (id: number, pageFrom?: 'clientDetail') =>
  diraServices.post<RecordReply>('/admin/inner/client/clientGet.ac', undefined, {
    params: { pageFrom, id },
  })

/** Gives nothing when there is no such client. */
export async function findClient(id: number) {
  const { objClient } = await clientGet(id)
  return objClient ? Object.assign(toClient(objClient), { id }) : undefined
}

const GONE = { message: '客户不存在或已被删除' }

export async function getClient(id: number) {
  const client = await findClient(id)
  if (!client) throw new RequestError('refused', GONE)
  return client
}

/** Her record with the pictures that are attached to it. */
export async function getClientInfo(id: number) {
  const reply = await clientGet(id, 'clientDetail')
  if (!reply.objClient) throw new RequestError('refused', GONE)
  return {
    client: { ...toClient(reply.objClient), id },
    imgList: (reply.clientAlbumList ?? []).flatMap(
      ({ clientAlbumId, imgUrl }): AttachedPicture[] =>
        clientAlbumId && imgUrl ? [{ imgId: clientAlbumId, imgUrl }] : [],
    ),
    assistant: reply.assistantClientDTO ?? undefined,
    fanId: reply.componentUserDTO?.componentUserId ?? undefined,
    serialCardNumber: reply.serialCardNumber ?? '',
  }
}

/**
 * A save sends the record back whole. So members that the app does not know stay in it, and what the
 * back end has not told is not made up. A percentage of 0 stands for none.
 */
export function toClient({ clientDebtLimit, ...sent }: ClientReply): SavedClient {
  const blank = { clientName: '', balance: 0, clientPointDiscount: 100 }
  const record = filled<Omit<Client, 'id'>>(blank, sent)
  return Object.assign(record, {
    cellphone: phoneNumber(sent.cellphone, sent.phoneDesensitizeFlag),
    phone: phoneNumber(sent.phone, sent.phoneDesensitizeFlag),
    discount: record.discount === undefined ? undefined : Number(record.discount) || 100,
    clientPointDiscount: record.clientPointDiscount || 100,
    clientDebtLimit: clientDebtLimit === '' ? null : clientDebtLimit,
  })
}

interface HiddenClient {
  client: Pick<NamedClient, 'clientName' | 'cellphone'>
  store: { storeName: string }
}

/** The client of that name, if she belongs to a shop that the user may not see. */
export async function getClientIsOtherSalerOrStore(clientName: string) {
  const reply = await diraServices.post<Envelope<HiddenClient>>(
    '/admin/inner/client/getClientIsOtherSalerOrStore.ac',
    { clientName },
  )
  const { client, store } = ifAccepted(reply) ?? {}
  if (!client || !store) return undefined
  const { clientName: name, cellphone } = client
  return { clientName: name ?? clientName, cellphone, storeName: store.storeName ?? '' }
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

type SentClient = ClientVO & Pick<Client, 'score'>

const usableNumbers = ({ cellphone, phone }: ClientVO) => ({
  cellphone: usableNumber(cellphone),
  phone: usableNumber(phone),
})

/**
 * Numbers that are hidden are left out, so that no back end takes them for a change. So are
 * the tags of a saved client, which have a request of their own.
 */
const toClientVO = (client: SentClient) =>
  JSON.stringify({
    ...client,
    ...usableNumbers(client),
    ...(client.id && { clientTagRelationVOList: undefined, clientTagIds: undefined }),
  })

/**
 * Writes the record with her points and, where one is given, her opening debt. Points that are not
 * known are left as they are.
 */
export async function saveClient(
  client: SentClient,
  { debt, ticket }: { debt?: OpeningDebt; ticket?: SaveTicket } = {},
): Promise<SavedClient> {
  const request = diraServices.postEncode<Envelope & RecordReply>(
    '/admin/inner/client/clientBaseInfoSave.ac',
    givenFields({
      clientVO: toClientVO(client),
      score: client.score,
      ...(debt && { ...debt, initDebtTime: preciseBeijingTime(debt.initDebtTime) }),
    }),
    // An opening debt changes her balance, which is in her record.
    { ticket, entered: debt && { id: client.id, ...debt } },
  )
  const reply = await changingClients(request)
  accepted(reply, '保存失败！')
  const { objClient } = reply
  return {
    ...toClient({ ...client, ...usableNumbers(client), ...objClient }),
    id: objClient?.id ?? client.id,
  }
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
  return accepted(await changingClients(request)) ?? clients.length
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
  const reply = await diraServices.post<Envelope<CreditPeriodRule>>(
    '/admin/inner/client/creditPeriod/getGeneralRule.ac',
  )
  const { object } = unlessRefused(reply)
  return object ? filled<Partial<CreditPeriodRule>>({}, object) : undefined
}

export async function deleteClientHeadImg(id: number): Promise<void> {
  const request = diraServices.post<Envelope>('/admin/inner/client/deleteClientHeadImg.ac', { id })
  const { statusCode } = await changingClients(request)
  if (statusCode !== StatusCode.success)
    throw new RequestError('refused', { message: '删除失败！' })
}

interface UserReply {
  storeUser: { storeId: number }
  clientAuthInfo: { noEditDefaultDiscount: boolean }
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
  const reply = await diraServices.fullPathPostEncode<Envelope<SmsTarget>>(
    `${ServerConfig.cloudServer}/push/mss/target/zel/targetInfoGet.ac`,
    {},
    { params: { clientId }, ignoreError: true },
  )
  const target = accepted(reply)
  return target ? filled<Partial<SmsTarget>>({}, target) : undefined
}

/** False when the back end has refused it. */
export async function saveTargetInfo(client: Client, target: SmsTarget): Promise<boolean> {
  const { id: clientId, clientName, clientItem } = client
  const reply = await diraServices.fullPathHttpPost<Envelope>(
    `${ServerConfig.cloudServer}/push/mss/target/zel/targetInfoSaveOrUpdate.ac`,
    { ...target, clientId, clientName, clientItem, cellphone: usableNumber(client.cellphone) },
    { ignoreError: true, headers: { 'Content-Type': 'application/json ; charset=utf-8' } },
  )
  return reply.statusCode !== StatusCode.failure
}

export async function getClientBanlance(clientId: number): Promise<ClientBalance> {
  if (clientId <= 0) return { banlance: 0, score: 0 }
  const reply = await diraServices.post<ClientBalance>(
    '/admin/inner/finance/banlance/banlanceClientGet.ac',
    undefined,
    { params: { clientId } },
  )
  return { banlance: reply.banlance ?? 0, score: reply.score ?? 0 }
}
