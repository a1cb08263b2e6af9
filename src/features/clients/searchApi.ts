import {
  accepted,
  diraServices,
  type Envelope,
  type FormFields,
  type OptionListPage,
  pageOf,
  type RowsPage,
  unlessRefused,
  withoutEmptyFields,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { phoneNumber } from '@/foundation/core/text/phoneNumbers'
import type {
  ClientChoice,
  ClientListQuery,
  ClientListRow,
  ClientOption,
  ClientRowReply,
} from './types'
import { type NamedClient, toClientChoice } from './api'

interface ClientSearch {
  searchKey?: string
  clientItem?: number
  /** Stopped clients are listed too, as a filter wants them. */
  withStopped?: boolean
}

async function readOptions(query: FormFields) {
  const reply = await diraServices.postEncode<OptionListPage<ClientOption>>(
    '/admin/inner/client/clientSelectJSON.ac',
    query,
  )
  return pageOf(unlessRefused(reply), toOption)
}

/** Nothing for a row without an id: nobody can be chosen by it. One without a member's has no member. */
const toOption = ({ val, text, ...row }: Sent<ClientOption>): ClientOption[] => {
  if (val == null) return []
  const option = filled<ClientOption>({ val, text: text ?? '', memberId: 0 }, row)
  return [{ ...option, cellphone: phoneNumber(row.cellphone) }]
}

export const searchClients = (page: number, search: ClientSearch = {}) =>
  readOptions({
    searchKey: search.searchKey ?? '',
    clientItem: search.clientItem ?? '',
    page,
    pageSize: 20,
    showDisable: search.withStopped ? 0 : 1,
  })

/** For choosing several, stopped ones too. */
export const searchAllClients = (page: number, { searchKey = '' }: ClientSearch) =>
  readOptions({ page, searchKey: searchKey.trim() })

export const keywordQuery = <Keyword extends string | undefined>(keyword: Keyword) => ({
  clientName: keyword,
  cellphone: keyword,
  clientNamePy: keyword,
  serialCardNumber: keyword,
})

type ListReply = RowsPage<ClientRowReply> & { records: number }

const toListRow = (id: number, row: ClientRowReply): ClientListRow => ({
  id,
  clientId: id,
  clientName: row.clientName ?? '',
  cellphone: phoneNumber(row.cellphone ?? '', row.phoneDesensitizeFlag),
  phone: phoneNumber(row.phone ?? '', row.phoneDesensitizeFlag),
  serialCardNumber: row.serialCardNumber ?? '',
  headImg: row.headImg ?? '',
  clientItem: row.clientItem ?? null,
  clientTagIds: row.clientTagIds === null ? [] : row.clientTagIds,
  status: row.status ?? 1,
  balance: row.balance ?? 0,
  viewShopState: row.viewShopState ?? undefined,
  memberId: row.memberId ?? undefined,
  lastBusinessTime: Number(row.lastBusinessTime) || undefined,
})

/** `records` counts the clients on all pages. One without an id could not be told from any other. */
const toListPage = (sent?: Sent<ListReply> | null) => ({
  ...pageOf(sent, (row) => {
    const id = row.clientId ?? row.id
    return id == null ? [] : toListRow(id, row)
  }),
  records: sent?.records ?? undefined,
})

async function readFullList(form: FormFields) {
  const reply = await diraServices.postEncode<{ objListContainerVO: ListReply }>(
    '/admin/inner/client/clientListJSONExcludeTotalBalance.ac',
    form,
  )
  return toListPage(unlessRefused(reply).objListContainerVO)
}

/** The client list's page. Category and area are sent even when they are empty. */
export const clientListQuery = ({ clientItem, area, ...query }: ClientListQuery) =>
  readFullList({
    ...withoutEmptyFields(query),
    clientItem: clientItem ?? '',
    area: area ?? '',
  })

/** The same clients for a batch or a look-up, in the back end's own order. */
export async function getClientRows(query: Omit<ClientListQuery, 'sidx' | 'sord'>) {
  const path = '/admin/inner/client/clientListJSON.ac'
  return toListPage(
    unlessRefused(await diraServices.postEncode<ListReply>(path, withoutEmptyFields(query))),
  )
}

/** The active clients as options that also tell what each owes. */
export async function searchActiveClients(page: number, search: ClientSearch) {
  const { searchKey = '', clientItem = '' } = search
  const form = { page, ...keywordQuery(searchKey), status: 1, clientItem, pageSize: 18 }
  const { rows, total } = await readFullList(form)
  return { rows: rows.map((row): ClientOption => ({ ...row, ...toClientChoice(row) })), total }
}

export const findClientsByCard = async (serialCardNumber: string) =>
  (await getClientRows({ page: 1, serialCardNumber })).rows

/** The client of exactly this name, or nothing when it is new. Throws when she may not be used. */
export async function checkAccessByClientName(name: string): Promise<ClientChoice | undefined> {
  const reply = await diraServices.post<Envelope<{ client: NamedClient }>>(
    '/admin/inner/client/checkAccessByClientName.ac',
    { clientName: encodeURIComponent(name) },
    { ignoreError: true },
  )
  const client = accepted(reply, '查找客户错误')?.client
  return client ? namedClients([client])[0] : undefined
}

const namedClients = (clients: Sent<NamedClient>[]) =>
  clients.flatMap(({ id, clientName, cellphone, memberId }) =>
    id == null
      ? []
      : toClientChoice({
          id,
          clientName: clientName ?? '',
          cellphone: phoneNumber(cellphone),
          memberId: memberId ?? undefined,
        }),
  )

export async function getClientsByClientName(clientName: string): Promise<ClientChoice[]> {
  const reply = await diraServices.postEncode<Envelope<NamedClient[]>>(
    '/admin/inner/client/getClientsByClientName.ac',
    { clientName },
  )
  return namedClients(accepted(reply) ?? [])
}
