import {
  accepted,
  diraServices,
  type Envelope,
  type OptionListPage,
  type RowsPage,
  unlessRefused,
  withoutEmptyFields,
} from '@/foundation/core/http'
import type {
  ClientChoice,
  ClientListRow,
  ClientRowReply,
  ClientListQuery,
  ClientOption,
} from './types'
import { type NamedClient, toClientChoice } from './api'

interface ClientSearch {
  searchKey?: string
  clientItem?: number
  /** Stopped clients are listed too, as a filter wants them. */
  withStopped?: boolean
}

async function readOptions(query: object) {
  const reply = await diraServices.postEncode<OptionListPage<ClientOption>>(
    '/admin/inner/client/clientSelectJSON.ac',
    query,
  )
  return { rows: unlessRefused(reply).optionList ?? [], total: reply.totalPage ?? 0 }
}

export const searchClients = (page: number, { withStopped, ...search }: ClientSearch = {}) =>
  readOptions({ ...search, page, pageSize: 20, showDisable: withStopped ? 0 : 1 })

/** For choosing several, stopped ones too. */
export const searchAllClients = (page: number, { searchKey = '' }: ClientSearch) =>
  readOptions({ page, searchKey: searchKey.trim() })

export const keywordQuery = (keyword: string | undefined) => ({
  clientName: keyword,
  cellphone: keyword,
  clientNamePy: keyword,
  serialCardNumber: keyword,
})

type ListReply = Partial<RowsPage<ClientRowReply>> & { records?: number }

const toListRow = (row: ClientRowReply): ClientListRow => ({
  id: row.id ?? row.clientId ?? 0,
  clientId: row.clientId ?? row.id ?? 0,
  clientName: row.clientName ?? '',
  cellphone: row.cellphone ?? '',
  phone: row.phone ?? '',
  phoneDesensitizeFlag: !!row.phoneDesensitizeFlag,
  serialCardNumber: row.serialCardNumber ?? '',
  headImg: row.headImg ?? '',
  clientItem: row.clientItem ?? null,
  clientTagIds: row.clientTagIds ?? [],
  status: row.status ?? 1,
  balance: row.balance ?? 0,
  viewShopState: row.viewShopState ?? undefined,
  memberId: row.memberId || undefined,
  lastBusinessTime: Number(row.lastBusinessTime) || undefined,
})

/** `records` counts the clients on all pages. */
const toListPage = (page?: ListReply | null) => ({
  rows: (page?.rows ?? []).map(toListRow),
  total: page?.total ?? 0,
  records: page?.records,
})

async function readFullList(form: object) {
  const reply = await diraServices.postEncode<{ objListContainerVO?: ListReply | null }>(
    '/admin/inner/client/clientListJSONExcludeTotalBalance.ac',
    form,
  )
  return toListPage(unlessRefused(reply).objListContainerVO)
}

/** The client list's page. Category and area are sent even when they are empty. */
export const clientListQuery = ({ clientItem, area, ...query }: ClientListQuery) =>
  readFullList({ ...withoutEmptyFields(query), clientItem, area })

/** The same clients for a batch or a look-up, in the back end's own order. */
export async function getClientRows(query: Omit<ClientListQuery, 'sidx' | 'sord'>) {
  const path = '/admin/inner/client/clientListJSON.ac'
  return toListPage(
    unlessRefused(await diraServices.postEncode<ListReply>(path, withoutEmptyFields(query))),
  )
}

/** The active clients as options that also tell what each owes. */
export async function searchActiveClients(page: number, { searchKey, clientItem }: ClientSearch) {
  const form = { page, ...keywordQuery(searchKey), status: 1, clientItem, pageSize: 18 }
  const { rows, total } = await readFullList(form)
  return { rows: rows.map((row): ClientOption => ({ ...row, ...toClientChoice(row) })), total }
}

export const findClientsByCard = async (serialCardNumber: string) =>
  (await getClientRows({ page: 1, serialCardNumber })).rows

/** The client of exactly this name, or nothing when it is new. Throws when she may not be used. */
export async function checkAccessByClientName(name: string): Promise<ClientChoice | undefined> {
  const reply = await diraServices.post<Envelope<{ client?: NamedClient | null } | undefined>>(
    '/admin/inner/client/checkAccessByClientName.ac',
    { clientName: encodeURIComponent(name) },
  )
  const client = accepted(reply, '查找客户错误')?.client
  return client ? toClientChoice(client) : undefined
}

export async function getClientsByClientName(clientName: string): Promise<ClientChoice[]> {
  const reply = await diraServices.postEncode<Envelope<NamedClient[] | null>>(
    '/admin/inner/client/getClientsByClientName.ac',
    { clientName },
  )
  return (accepted(reply) ?? []).map(toClientChoice)
}
