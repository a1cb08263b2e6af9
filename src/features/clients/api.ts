import type { OpeningDebt } from '@/domain/ledger/types'
import {
  accepted,
  diraServices,
  RequestError,
  StatusCode,
  type Envelope,
  type OptionListPage,
  type SaveTicket,
} from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { dateFormat } from '@/foundation/core/time/dates'
import type { AttachedPicture } from '@/foundation/services/attachments/types'
import { changingClients } from './staleMarks'
import type {
  Client,
  ClientChoice,
  ClientBalance,
  ClientListPage,
  ClientListQuery,
  ClientOption,
  ClientVO,
  CreditPeriodRule,
  SmsTarget,
} from './types'

type Named = Pick<Client, 'id' | 'clientName' | 'cellphone'>

export const toClientChoice = ({ id, clientName, cellphone }: Named): ClientChoice => ({
  val: id,
  text: clientName,
  cellphone,
})

interface ClientReply {
  objClient?: Client | null
  clientAlbumList?: { clientAlbumId: number; imgUrl: string }[]
}

const clientGet = (id: number, pageFrom?: 'clientDetail') =>
  diraServices.post<ClientReply>('/admin/inner/client/clientGet.ac', undefined, {
    params: { pageFrom, id },
  })

function clientOf({ objClient }: ClientReply): Client {
  if (!objClient) throw new RequestError('refused', { message: '客户不存在或已被删除' })
  return withDefaults(objClient)
}

/** Gives nothing when there is no such client. */
export async function findClient(id: number) {
  const { objClient } = await clientGet(id)
  return objClient ? withDefaults(objClient) : undefined
}

export const getClient = async (id: number) => clientOf(await clientGet(id))

/** Her record with the pictures that are attached to it. */
export async function getClientInfo(id: number) {
  const reply = await clientGet(id, 'clientDetail')
  const imgList = (reply.clientAlbumList ?? []).map(
    ({ clientAlbumId, imgUrl }): AttachedPicture => ({ imgId: clientAlbumId, imgUrl }),
  )
  return { client: clientOf(reply), imgList }
}

const withDefaults = (client: Client): Client => ({
  ...client,
  balance: client.balance ?? 0,
  clientPointDiscount: client.clientPointDiscount || 100,
  clientOverdueStatus: client.clientOverdueStatus ?? 0,
  clientTagRelationVOList: client.clientTagRelationVOList ?? [],
})

interface ClientSearch {
  searchKey?: string
  clientItem?: number
  /** Stopped clients are listed too, as a filter wants them. */
  withStopped?: boolean
}

export async function searchClients(page: number, { withStopped, ...search }: ClientSearch = {}) {
  const reply = await diraServices.postEncode<OptionListPage<ClientOption>>(
    '/admin/inner/client/clientSelectJSON.ac',
    { ...search, page, pageSize: 20, showDisable: withStopped ? 0 : 1 },
  )
  return { rows: reply.optionList ?? [], total: reply.totalPage }
}

export const keywordQuery = (keyword: string) => ({
  clientName: keyword,
  cellphone: keyword,
  clientNamePy: keyword,
  serialCardNumber: keyword,
})

export async function clientListQuery(query: ClientListQuery): Promise<ClientListPage> {
  const page = await diraServices.postEncode<ClientListPage>(
    '/admin/inner/client/clientListJSON.ac',
    query,
  )
  const rows = page.rows.map((row) => ({
    ...row,
    lastBusinessTime: Number(row.lastBusinessTime) || undefined,
  }))
  return { ...page, rows }
}

export async function findClientByCard(serialCardNumber: string) {
  const [row] = (await clientListQuery({ page: 1, serialCardNumber })).rows
  return row
}

/** The client of exactly this name, or nothing when it is new. Throws when she may not be used. */
export async function checkAccessByClientName(name: string): Promise<ClientChoice | undefined> {
  const reply = await diraServices.post<Envelope<{ client?: Named | null } | undefined>>(
    '/admin/inner/client/checkAccessByClientName.ac',
    { clientName: encodeURIComponent(name) },
  )
  const client = accepted(reply, '查找客户错误')?.client
  return client ? toClientChoice(client) : undefined
}

/** Her own number does not count as taken. */
export async function clientPhoneIsUnique(cellphone: string, clientId?: number) {
  const reply = await diraServices.post<Envelope<boolean>>(
    '/admin/inner/client/clientPhoneIsUnique.ac',
    undefined,
    { params: { cellphone, clientId } },
  )
  return accepted(reply) === true
}

type SentClient = ClientVO & Partial<Pick<Client, 'score' | 'phoneDesensitizeFlag'>>

/** Numbers that arrived masked are left out, so that no back end takes them for a change. */
const toClientVO = (client: SentClient) =>
  JSON.stringify(
    client.phoneDesensitizeFlag ? { ...client, cellphone: undefined, phone: undefined } : client,
  )

/** Writes the record with her points and, where one is given, her opening debt. */
export async function saveClient(
  client: SentClient,
  { debt, ticket }: { debt?: OpeningDebt; ticket?: SaveTicket } = {},
): Promise<Client> {
  const request = diraServices.postEncode<Envelope & { objClient: Client }>(
    '/admin/inner/client/clientBaseInfoSave.ac',
    {
      clientVO: toClientVO(client),
      score: client.score ?? 0,
      ...debt,
      initDebtTime: debt && dateFormat(debt.initDebtTime, 'yyyy-MM-dd hh:mm:ss.S'),
    },
    { ticket },
  )
  const reply = await changingClients(request)
  accepted(reply, '保存失败！')
  return withDefaults(reply.objClient)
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
  accepted(await changingClients(request), '删除失败！')
}

/** The store that the signed-in user works in; empty when that cannot be told. */
export async function getUserStoreId(id: number | undefined): Promise<number | ''> {
  const reply = await diraServices
    .get<{ storeUser?: { storeId?: number } }>('/admin/pubuser/pubUserGet.ac', {
      params: { id },
      ignoreError: true,
    })
    .catch(() => undefined)
  return reply?.storeUser?.storeId ?? ''
}

export async function getTargetInfo(clientId: number) {
  const reply = await diraServices.fullPathPostEncode<Envelope<SmsTarget | undefined>>(
    `${ServerConfig.cloudServer}/push/mss/target/zel/targetInfoGet.ac`,
    {},
    { params: { clientId }, ignoreError: true },
  )
  return accepted(reply)
}

export async function saveTargetInfo(client: Client, target: SmsTarget): Promise<void> {
  const { id: clientId, clientName, clientItem, phoneDesensitizeFlag } = client
  const cellphone = phoneDesensitizeFlag ? undefined : client.cellphone
  const reply = await diraServices.fullPathHttpPost<Envelope>(
    `${ServerConfig.cloudServer}/push/mss/target/zel/targetInfoSaveOrUpdate.ac`,
    { ...target, clientId, clientName, clientItem, cellphone },
    { ignoreError: true },
  )
  accepted(reply)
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
